/*
 * Answers two Java methods that read raw bytes from a file: its last two integers, or a range
 * given by offset and length. Both go through readRange, which gives the whole range or nothing,
 * and nothing reaches the caller as an empty JavaValue.
 */
#include "engine/files/FileUtils.h"
#include "java/standin/JavaClasses.h"

#include <bit>
#include <cstring>
#include <fstream>

using namespace engine;

namespace java::standin {
namespace {

std::optional<Bytes> readRange(const std::string& path, std::int64_t offset, std::int64_t length) {
    const auto* files = FileUtils::getInstance();
    // A file of 5 bytes gives lastTwoIntegers an offset of -3 and is refused here, before the
    // negative value can reach seekg.
    if (offset < 0 || length < 0 || offset + length > files->fileSize(path))
        return std::nullopt;
    Bytes bytes(length);
    std::ifstream file(files->realPath(files->fullPath(path)), std::ios::binary);
    file.seekg(offset).read(reinterpret_cast<char*>(bytes.data()), length);
    // A failed open, a failed seek and a short read all leave the stream in a failed state, so a
    // partly filled buffer is never returned.
    return file ? std::optional(bytes) : std::nullopt;
}

JavaValue lastTwoIntegers(const Arguments& arguments) {
    // The bytes are copied into the integers as they lie, so the file must hold them in
    // little-endian order: 01 00 00 00 is 1. A big-endian build stops here.
    static_assert(std::endian::native == std::endian::little);
    constexpr std::int64_t kLength = 2 * sizeof(std::int32_t);
    const auto path = arguments[0].as<std::string>();
    const auto bytes = readRange(path, FileUtils::getInstance()->fileSize(path) - kLength, kLength);
    if (!bytes)
        return {};
    JavaValue::Ints numbers(2);
    std::memcpy(numbers.data(), bytes->data(), kLength);
    return numbers;
}

JavaValue loadData(const Arguments& arguments) {
    const auto bytes = readRange(arguments[0].as<std::string>(), arguments[1].as<int>(), arguments[2].as<int>());
    return bytes ? JavaValue(*bytes) : JavaValue();
}

} // namespace

void defineBinaryFileUtils() {
    MethodTable::getInstance()->define("org/vexel/lib/BinaryFileUtils",
                                       {{"getLastTwoIntegers", "(Ljava/lang/String;)[I", lastTwoIntegers},
                                        {"loadData", "(Ljava/lang/String;II)[B", loadData}});
}

} // namespace java::standin

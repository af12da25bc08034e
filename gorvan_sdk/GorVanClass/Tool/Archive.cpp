#include "gorvan_sdk/GorVanClass/Tool/Archive.h"

#include "engine/base/Codecs.h"
#include "engine/base/Log.h"

#include <rapidjson/encodings.h>
#include <rapidjson/stream.h>
#include <zip.h>

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace gorvan::archive {
namespace {

constexpr std::size_t kLongestName = 1023;

using Zip = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Source = std::unique_ptr<zip_source_t, decltype(&zip_source_free)>;

/// UTF-8 without control characters: an archive's directory takes no other.
bool isPlainText(const std::string& name) {
    rapidjson::StringStream characters(name.c_str());
    unsigned character = 0;
    while (characters.Tell() < name.size())
        if (!rapidjson::UTF8<>::Decode(characters, &character) || character < ' ')
            return false;
    return true;
}

/// Whether an entry may have that name, on its way in as on its way out.
bool isEntryName(const std::string& name) {
    const fs::path path(name);
    return !name.empty() && name.size() <= kLongestName && isPlainText(name) && path.is_relative() &&
           std::ranges::count(path, fs::path("..")) == 0 && path.lexically_normal() != ".";
}

struct Error : zip_error_t {
    Error() { zip_error_init(this); }
    ~Error() { zip_error_fini(this); }
};

Source inMemory(std::string_view bytes, Error& error) {
    return {zip_source_buffer_create(bytes.data(), bytes.size(), 0, &error), zip_source_free};
}

/// The archive shares the source with the caller.
Zip open(const Source& source, int flags, Error& error) {
    Zip zip(source ? zip_open_from_source(source.get(), flags, &error) : nullptr, zip_discard);
    if (zip)
        zip_source_keep(source.get());
    return zip;
}

Failure list(zip_t* zip, const Rules& rules, std::vector<zip_stat_t>& entries) {
    const auto count = static_cast<std::uint64_t>(zip_get_num_entries(zip, 0));
    if (count > rules.mostEntries)
        return "it has too many entries";
    std::uint64_t room = rules.mostBytes;
    entries.resize(count);
    for (std::uint64_t index = 0; zip_stat_t & entry : entries) {
        if (zip_stat_index(zip, index++, 0, &entry) != 0)
            return zip_strerror(zip);
        if ((rules.allows && !rules.allows(entry.name)) || !isEntryName(entry.name))
            return "the name " + std::string(entry.name).substr(0, 100) + " is not allowed";
        if (entry.size > room)
            return "it is too large";
        room -= entry.size;
    }
    return std::nullopt;
}

Failure copy(zip_t* zip, const zip_stat_t& entry, const fs::path& target) {
    const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> packed(zip_fopen_index(zip, entry.index, 0), zip_fclose);
    if (!packed)
        return zip_strerror(zip);
    std::ofstream file(target, std::ios::binary);
    std::array<char, 32 * 1024> chunk;
    std::uint64_t copied = 0;
    for (zip_int64_t count; file && (count = zip_fread(packed.get(), chunk.data(), chunk.size())) != 0;) {
        if (count < 0)
            return zip_file_strerror(packed.get());
        if ((copied += count) > entry.size)
            return "an entry is larger than it says";
        file.write(chunk.data(), count);
    }
    file.close();
    return file ? Failure() : "cannot write " + target.string();
}

Failure extract(zip_t* zip, const zip_stat_t& entry, const fs::path& target) {
    std::error_code error;
    if (fs::create_directories(target.parent_path(), error); error)
        return "cannot create " + target.parent_path().string();
    if (!target.has_filename())
        return std::nullopt;
    // Of a length that any file system takes, however long the target's own name is.
    const fs::path unfinished = target.parent_path() / (engine::md5Hex(entry.name) + ".unpacking");
    Failure failure = copy(zip, entry, unfinished);
    if (!failure && (fs::rename(unfinished, target, error), error))
        failure = "cannot replace " + target.string();
    if (failure)
        fs::remove(unfinished, error);
    return failure;
}

Failure unpack(const Source& source, Error& error, const fs::path& folder, const Rules& rules) {
    const Zip zip = open(source, ZIP_RDONLY, error);
    if (!zip)
        return zip_error_strerror(&error);
    if (!rules.password.empty())
        zip_set_default_password(zip.get(), rules.password.c_str());
    std::vector<zip_stat_t> entries;
    if (Failure failure = list(zip.get(), rules, entries))
        return failure;
    if (std::error_code cause; fs::create_directories(folder, cause), cause)
        return "cannot create " + folder.string();
    for (const zip_stat_t& entry : entries)
        if (Failure failure = extract(zip.get(), entry, folder / entry.name))
            return failure;
    return std::nullopt;
}

bool add(zip_t* zip, const std::string& name, const std::string& contents) {
    if (name.ends_with('/'))
        return zip_dir_add(zip, name.c_str(), ZIP_FL_ENC_UTF_8) >= 0;
    zip_source_t* source = zip_source_buffer(zip, contents.data(), contents.size(), 0);
    if (source && zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_UTF_8) >= 0)
        return true;
    zip_source_free(source);
    return false;
}

std::optional<std::string> readBack(const Source& source) {
    zip_stat_t status;
    if (zip_source_stat(source.get(), &status) != 0 || zip_source_open(source.get()) != 0)
        return std::nullopt;
    std::string bytes(status.size, '\0');
    const bool whole = zip_source_read(source.get(), bytes.data(), bytes.size()) == std::ssize(bytes);
    zip_source_close(source.get());
    return whole ? std::optional(std::move(bytes)) : std::nullopt;
}

std::nullopt_t failToPack(const std::string& reason) {
    engine::log::error("Cannot pack an archive: %s", reason.c_str());
    return std::nullopt;
}

} // namespace

bool staysInside(std::string_view name) {
    return isEntryName(std::string(name)) && name.find('\\') == name.npos;
}

Failure unpackFile(const std::string& zipPath, const std::string& folder, const Rules& rules) {
    Error error;
    return unpack({zip_source_file_create(zipPath.c_str(), 0, 0, &error), zip_source_free}, error, folder, rules);
}

Failure unpackBytes(std::string_view zipBytes, const std::string& folder, const Rules& rules) {
    if (zipBytes.empty())
        return "it is empty";
    Error error;
    return unpack(inMemory(zipBytes, error), error, folder, rules);
}

std::optional<std::string> pack(const Entries& entries) {
    // The library writes nothing for an archive without entries, which is only the record that ends one.
    if (entries.empty())
        return "PK\5\6" + std::string(18, '\0');
    Error error;
    const Source source = inMemory({}, error);
    Zip zip = open(source, ZIP_TRUNCATE, error);
    if (!zip)
        return failToPack(zip_error_strerror(&error));
    const auto added = [&](const auto& entry) { return add(zip.get(), entry.first, entry.second); };
    if (!std::ranges::all_of(entries, added) || zip_close(zip.get()) != 0)
        return failToPack(zip_strerror(zip.get()));
    zip.release(); // Closing has freed it.
    return readBack(source);
}

std::optional<Entries> readFolder(const std::string& folder, const std::set<std::string>& fileNames) try {
    Entries entries;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        const std::string name = entry.path().lexically_relative(folder);
        const bool isWanted = fileNames.empty() || fileNames.contains(entry.path().filename());
        if (!entry.is_directory() && !(isWanted && entry.is_regular_file()))
            continue;
        if (!isEntryName(name))
            engine::log::warn("%s stays out of the archive, where its name could not stand", entry.path().c_str());
        else if (entry.is_directory())
            entries[name + '/'];
        else if (std::ifstream file(entry.path(), std::ios::binary); file)
            entries[name].assign(std::istreambuf_iterator(file), {});
        else if (fs::exists(entry.path())) // Otherwise it was its writer's temporary file.
            return failToPack("cannot read " + entry.path().string());
    }
    return entries;
} catch (const std::system_error& error) {
    return failToPack(error.what());
}

std::optional<std::string> packFolder(const std::string& folder, const std::set<std::string>& fileNames) {
    const auto entries = readFolder(folder, fileNames);
    return entries ? pack(*entries) : std::nullopt;
}

} // namespace gorvan::archive

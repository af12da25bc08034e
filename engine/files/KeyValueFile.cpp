/*
 * Keeps each key and value as attributes of an entry element under one settings root. Reading goes
 * over the text twice: entry by entry to collect the values, then as one document to learn whether
 * it held anything else. The result travels in `Contents` to `write`, which puts a copy of a
 * damaged file aside first.
 */
#include "engine/files/KeyValueFile.h"

#include "engine/base/Codecs.h"
#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"

#include <pugixml.hpp>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cerrno>
#include <sstream>

namespace engine::keyValueFile {
namespace {

const char* const kEncodedSuffix = "64";

/// XML cannot carry every byte: a text that is not printable ASCII goes into `<name>64` as base64.
void setText(pugi::xml_node entry, const std::string& name, const std::string& text) {
    // A value of a single line break, for example, is stored as `value64="Cg=="`. An empty text
    // passes the test and stays plain.
    if (std::ranges::all_of(text, [](char c) { return c >= ' ' && c <= '~'; }))
        entry.append_attribute(name.c_str()) = text.c_str();
    else
        entry.append_attribute((name + kEncodedSuffix).c_str()) = base64Encode(text).c_str();
}

std::string getText(pugi::xml_node entry, const std::string& name) {
    if (const auto encoded = entry.attribute((name + kEncodedSuffix).c_str()))
        return std::string(asText(base64Decode(encoded.value())));
    return entry.attribute(name.c_str()).value();
}

std::string checksumOf(std::initializer_list<std::string_view> texts) {
    uLong sum = 0;
    for (const std::string_view text : texts)
        sum = crc32_z(sum, reinterpret_cast<const Bytef*>(text.data()), text.size());
    return format("%08lx", sum);
}

/// Parses each entry by itself, so that damage reaches no further than the entry it lies in. Answers how many were
/// whole.
std::ptrdiff_t readEntries(std::string_view file, Entries& entries) {
    constexpr std::string_view kOpening = "<entry ";
    std::ptrdiff_t wholeCount = 0;
    for (size_t at = file.find(kOpening); at != file.npos; at = file.find(kOpening, at + 1)) {
        // The next "<" begins another tag, since one inside an attribute is written escaped. Where
        // the file breaks off before it, `substr` stops at the end.
        const std::string_view text = file.substr(at, file.find('<', at + 1) - at);
        pugi::xml_document document;
        if (!document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8))
            continue;
        const auto entry = document.first_child();
        const std::string key = getText(entry, "key");
        auto value = std::make_shared<const std::string>(getText(entry, "value"));
        const auto sum = entry.attribute("sum");
        // The sum is taken over the decoded texts, as in `write`. An entry without one counts as
        // whole.
        const bool isWhole = !sum || sum.value() == checksumOf({key, *value});
        // A changed value is mostly still worth having, but a changed key may now be that of another entry.
        if (isWhole || !entries.contains(key))
            entries[key] = std::move(value);
        wholeCount += isWhole;
    }
    return wholeCount;
}

// Compares the root's children with the count of whole entries: three entries, one with a wrong
// sum, give 3 against 2, so false. A root without children gives 0 against 0 and is whole, while
// an empty text has no root and is not.
bool holdsNothingBut(std::string_view file, std::ptrdiff_t entryCount) {
    pugi::xml_document document;
    if (!document.load_buffer(file.data(), file.size()))
        return false;
    const auto root = document.child("settings");
    return root && std::distance(root.begin(), root.end()) == entryCount;
}

// Named after the content, so that `write` creates the name that `read` logged while the file is
// unchanged, and the same damage is copied once.
std::string copyOfDamaged(const std::string& path, const std::string& text) {
    return path + ".damaged-" + checksumOf({text});
}

bool keepDamaged(const std::string& path) {
    const auto* files = FileUtils::getInstance();
    const auto text = readIfPresent(path);
    if (!text)
        return false;
    const std::string copy = copyOfDamaged(path, *text);
    return files->fileExists(copy) || files->writeFile(copy, *text);
}

} // namespace

Contents read(const std::string& path) {
    const auto text = readIfPresent(path);
    if (!text)
        return {.mayBeReplaced = false, .lostValues = true};

    Contents contents;
    contents.lostValues = !holdsNothingBut(*text, readEntries(*text, contents.entries));
    // A missing file arrives here as an empty text too. It leaves nothing to put aside, so
    // `isDamaged` stays false.
    if (text->empty()) {
        log::error("%s is missing or empty; its values are lost", path.c_str());
    } else if (contents.lostValues) {
        contents.isDamaged = true;
        log::error("%s is damaged; %zu values were read from it. The next save keeps it as %s", path.c_str(),
                   contents.entries.size(), copyOfDamaged(path, *text).c_str());
    }
    return contents;
}

bool isWhole(const std::string& path) {
    const std::string text = readIfPresent(path).value_or("");
    Entries entries;
    return holdsNothingBut(text, readEntries(text, entries));
}

std::optional<std::string> readIfPresent(const std::string& path) {
    // Only ENOENT means missing. After any other error the file may well exist, so the read below
    // decides, and its failure must not pass for an empty store.
    if (access(path.c_str(), F_OK) != 0 && errno == ENOENT)
        return "";
    if (const auto text = FileUtils::getInstance()->tryRead(path))
        return std::string(asText(*text));
    log::error("%s cannot be read. It is left as it is, and nothing will be saved in this run", path.c_str());
    return std::nullopt;
}

bool write(const std::string& path, const Contents& contents) {
    // The copy comes first, because `writeFile` replaces the file that still holds the unread
    // part. The flag is not reset here: while it is set, each call copies whatever lies at the
    // path by then.
    if (contents.isDamaged && !keepDamaged(path))
        return false;
    pugi::xml_document document;
    auto root = document.append_child("settings");
    for (const auto& [key, value] : contents.entries) {
        auto entry = root.append_child("entry");
        setText(entry, "key", key);
        setText(entry, "value", *value);
        entry.append_attribute("sum") = checksumOf({key, *value}).c_str();
    }
    std::ostringstream text;
    document.save(text, "  ");
    return FileUtils::getInstance()->writeFile(path, text.str());
}

} // namespace engine::keyValueFile

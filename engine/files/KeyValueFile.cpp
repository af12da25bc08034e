#include "engine/files/KeyValueFile.h"

#include "engine/base/Codecs.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <pugixml.hpp>

#include <algorithm>
#include <sstream>

namespace engine::keyValueFile {
namespace {

const char* const kEncodedSuffix = "64";

/// XML cannot carry every byte: a text that is not printable ASCII goes into `<name>64` as base64.
void setText(pugi::xml_node entry, const std::string& name, const std::string& text) {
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

} // namespace

Entries read(const std::string& path) {
    const auto* files = FileUtils::getInstance();
    if (!files->fileExists(path))
        return {};
    const auto contents = files->readBytes(path);
    pugi::xml_document document;
    const auto parsed = document.load_buffer(contents.data(), contents.size());
    auto root = document.child("settings");
    if (!parsed) {
        log::error("%s is damaged at byte %td (%s); keeping the values before it", path.c_str(), parsed.offset,
                   parsed.description());
        root.remove_child(root.last_child());
    }

    Entries entries;
    for (const auto entry : root.children("entry"))
        entries[getText(entry, "key")] = std::make_shared<const std::string>(getText(entry, "value"));
    return entries;
}

bool write(const std::string& path, const Entries& entries) {
    pugi::xml_document document;
    auto root = document.append_child("settings");
    for (const auto& [key, value] : entries) {
        const auto entry = root.append_child("entry");
        setText(entry, "key", key);
        setText(entry, "value", *value);
    }
    std::ostringstream text;
    document.save(text, "  ");
    return FileUtils::getInstance()->writeFile(path, text.view());
}

} // namespace engine::keyValueFile

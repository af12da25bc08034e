/*
 * Writes a JSON value as an XML property list by walking it recursively, with the text of each
 * child finished before its parent wraps it.
 */
#include "tools/builder/Plist.h"

#include "tools/source/Element.h"

#include <nlohmann/json.hpp>

namespace tools {

namespace {

// The content goes in as it is, so callers escape plain text first.
std::string tagged(const std::string& tag, const std::string& content) {
    return "<" + tag + ">" + content + "</" + tag + ">";
}

std::string toElement(const Json& value) {
    std::string content;
    if (value.is_object()) {
        for (const auto& [key, member] : value.items())
            content += tagged("key", escapeXml(key)) + toElement(member) + "\n";
        return tagged("dict", content);
    }
    if (value.is_array()) {
        for (const Json& item : value)
            content += toElement(item);
        return tagged("array", content);
    }
    // The value is the tag itself: <true/> or <false/>.
    if (value.is_boolean())
        return "<" + value.dump() + "/>";
    // The stored type decides, so 1 becomes an integer and 1.0 a real.
    if (value.is_number())
        return tagged(value.is_number_float() ? "real" : "integer", value.dump());
    // Null has no element of its own here and becomes an empty string.
    return tagged("string", value.is_string() ? escapeXml(value.get<std::string>()) : "");
}

} // namespace

std::string toPlist(const Json& value) {
    return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<plist version=\"1.0\">" + toElement(value) + "</plist>\n";
}

} // namespace tools

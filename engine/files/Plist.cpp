/*
 * Turns the text of an XML property list into a tree of Value objects. parsePlist checks wrapper
 * and root, then toValue picks a conversion by element name; toMap and toList call it again for
 * their children. readPlist does the same for a file.
 */
#include "engine/files/Plist.h"

#include "engine/files/FileUtils.h"

#include <pugixml.hpp>

#include <stdexcept>

namespace engine {
namespace {

// The root has depth 0, so an element at depth 100 still passes and one at 101 throws. This bounds
// the recursion.
constexpr int kMaxDepth = 100;

Value toValue(pugi::xml_node element, int depth);

// Skips comments and text between elements. When no element follows, the result is a null node,
// which ends the loop in toList.
pugi::xml_node elementFrom(pugi::xml_node node) {
    while (node && node.type() != pugi::node_element)
        node = node.next_sibling();
    return node;
}

ValueMap toMap(pugi::xml_node dictionary, int depth) {
    ValueMap map;
    for (const auto key : dictionary.children("key")) {
        const auto element = elementFrom(key.next_sibling());
        // A key directly followed by another key has no value and is left out. When a key occurs
        // twice, the later value stays.
        if (element && std::string_view(element.name()) != "key")
            map[key.text().get()] = toValue(element, depth + 1);
    }
    return map;
}

ValueVector toList(pugi::xml_node array, int depth) {
    ValueVector list;
    for (auto element = elementFrom(array.first_child()); element; element = elementFrom(element.next_sibling()))
        list.push_back(toValue(element, depth + 1));
    return list;
}

Value toValue(pugi::xml_node element, int depth) {
    if (depth > kMaxDepth)
        throw std::length_error("nested too deeply");
    const std::string_view kind = element.name();
    if (kind == "dict")
        return Value(toMap(element, depth));
    if (kind == "array")
        return Value(toList(element, depth));
    if (kind == "integer")
        return Value(element.text().as_int());
    if (kind == "real")
        return Value(element.text().as_double());
    if (kind == "true" || kind == "false")
        return Value(kind == "true");
    return Value(std::string(element.text().get()));
}

} // namespace

Value parsePlist(std::string_view text) {
    pugi::xml_document document;
    // Without parse_ws_pcdata_single, a string that consists of one space would come out empty.
    const auto parsed =
        document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    if (!parsed)
        throw std::invalid_argument(parsed.description() + (" at byte " + std::to_string(parsed.offset)));
    const auto wrapper = document.child("plist");
    const auto root = wrapper ? elementFrom(wrapper.first_child()) : document.document_element();
    // An empty plist element gives a null root, whose name is empty, so it is refused here too.
    const std::string_view kind = root.name();
    if (kind != "dict" && kind != "array")
        throw std::invalid_argument("it holds neither a dictionary nor an array");
    return toValue(root, 0);
}

Value readPlist(const std::string& name) {
    Value plist;
    FileUtils::getInstance()->load(
        name, [&](const std::string&, const Bytes& contents) { plist = parsePlist(asText(contents)); });
    return plist;
}

} // namespace engine

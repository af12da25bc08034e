/*
 * Reads XML into elements that carry their source line, writes elements back as XML, and gives
 * access to attributes with errors that point at the source. The reader parses inside its own copy
 * of the text and works out each line from the address of a name or value. All strings are copied
 * into the elements, so these outlive the reader. Lookups take the first attribute of a name,
 * which suffices because parsing refuses duplicates and set() replaces.
 */
#include "tools/source/Element.h"

#include <pugixml.hpp>

#include <algorithm>

namespace tools {

namespace {

// Bounds the recursion of convert(). The root has depth 0, so an element at depth 200 still passes
// and one at 201 is refused.
constexpr int kDeepestNesting = 200;

/// Parses in place, so that the address of every name tells its line.
class XmlReader {
public:
    explicit XmlReader(const SourceFile& file) : _buffer(file.text), _start(Location::startOf(file.name)) {
        // Line ends must be gathered before parsing, because pugixml overwrites the buffer with
        // terminators and decoded text. Afterwards the pointers are only compared, not read. They
        // point into _buffer, so a copied or moved reader would not have valid ones.
        for (size_t at = _buffer.find('\n'); at != std::string::npos; at = _buffer.find('\n', at + 1))
            _lineEnds.push_back(_buffer.data() + at);
    }

    Element read() {
        pugi::xml_document document;
        // With UTF-8 stated, pugixml needs no conversion and keeps its strings in this buffer; a
        // converted copy would make the addresses useless to locate(). The default flags drop
        // comments and blank-only text.
        const auto result =
            document.load_buffer_inplace(_buffer.data(), _buffer.size(), pugi::parse_default, pugi::encoding_utf8);
        if (!result)
            throw SourceError(locate(_buffer.data() + result.offset), result.description());
        // A missing sibling has an empty name, so the test passes over it.
        if (const pugi::xml_node second = document.document_element().next_sibling(); *second.name())
            throw SourceError(locate(second.name()), "a file has only one root element");
        return convert(document.document_element(), 0);
    }

private:
    Location locate(const char* address) const {
        return _start.atLine(static_cast<int>(std::ranges::lower_bound(_lineEnds, address) - _lineEnds.begin()) + 1);
    }

    Element convert(pugi::xml_node node, int depth) const {
        if (node.type() != pugi::node_element)
            return {.text = node.value(), .where = locate(node.value())};

        Element element{.tag = node.name(), .where = locate(node.name())};
        if (depth > kDeepestNesting)
            throw SourceError(element.where, "elements are nested too deeply");
        for (const pugi::xml_attribute attribute : node.attributes()) {
            // Attributes converted so far are searched before each addition, which keeps names
            // unique within an element.
            if (element.find(attribute.name()))
                throw SourceError(locate(attribute.name()), inQuotes(attribute.name()) + " is given twice");
            element.attributes.push_back({attribute.name(), attribute.value(), locate(attribute.name())});
        }
        for (const pugi::xml_node child : node.children())
            element.children.push_back(convert(child, depth + 1));
        return element;
    }

    std::string _buffer;
    Location _start;
    std::vector<const char*> _lineEnds;
};

void appendXml(const Element& element, std::string& xml) {
    if (element.tag.empty()) {
        xml += escapeXml(element.text);
        return;
    }
    xml += "<" + element.tag;
    for (const Attribute& attribute : element.attributes)
        xml += " " + attribute.name + "=" + inQuotes(escapeXml(attribute.value));
    xml += ">";
    for (const Element& child : element.children)
        appendXml(child, xml);
    xml += "</" + element.tag + ">";
}

} // namespace

// The pointer leads into the attribute vector, so a later set() or take() can invalidate it.
const Attribute* Element::find(std::string_view name) const {
    const auto found = std::ranges::find(attributes, name, &Attribute::name);
    return found == attributes.end() ? nullptr : &*found;
}

// A replaced attribute moves to the end: setting a on an element with a and b leaves b, a.
void Element::set(Attribute attribute) {
    take(attribute.name);
    attributes.push_back(std::move(attribute));
}

std::optional<Attribute> Element::take(std::string_view name) {
    const auto found = std::ranges::find(attributes, name, &Attribute::name);
    if (found == attributes.end())
        return std::nullopt;
    Attribute taken = std::move(*found);
    attributes.erase(found);
    return taken;
}

// An attribute that is present but empty counts as given. The reference lasts only as long as the
// attribute stays in place.
const std::string& Element::required(std::string_view name) const {
    if (const Attribute* attribute = find(name))
        return attribute->value;
    throw SourceError(where, "<" + tag + "> needs " + inQuotes(name));
}

std::string Element::value(std::string_view name, std::string_view fallback) const {
    const Attribute* attribute = find(name);
    return attribute ? attribute->value : std::string(fallback);
}

// The result of toChoice is dropped; what matters is that it refuses a name outside the list, at
// that attribute's location.
void Element::allowOnly(std::string_view names) const {
    for (const Attribute& attribute : attributes)
        located(attribute.where, [&] { toChoice(attribute.name, names); });
}

void Element::requireTag(std::string_view tags) const {
    located(where, [&] { toChoice(tag.empty() ? trim(text) : tag, tags); });
}

Element parseXml(const SourceFile& file) {
    // Comes first because the parser is told that the text is UTF-8 and takes that for granted.
    file.requireUtf8();
    return XmlReader(file).read();
}

std::string toXml(const Element& element) {
    std::string xml;
    appendXml(element, xml);
    return xml;
}

// Goes character by character, so an inserted ampersand isn't escaped again. Apostrophes stay as
// they are, so an escaped attribute value must stand in double quotes.
std::string escapeXml(std::string_view text) {
    std::string escaped;
    for (const char c : text) {
        switch (c) {
        case '&': escaped += "&amp;"; break;
        case '<': escaped += "&lt;"; break;
        case '>': escaped += "&gt;"; break;
        case '"': escaped += "&quot;"; break;
        default: escaped += c;
        }
    }
    return escaped;
}

// A single item gets the default name only if it has none. In the plural form every child must
// bear the item's tag and a name; the result may be empty, and equal names are not refused here.
std::vector<Element> namedItems(Element root, std::string_view item, std::string_view items,
                                const std::string& defaultName) {
    root.requireTag(std::string(item) + " " + std::string(items));
    if (root.tag == item) {
        if (!root.find("name"))
            root.set({"name", defaultName, root.where});
        return {std::move(root)};
    }
    for (const Element& child : root.children) {
        child.requireTag(item);
        child.required("name");
    }
    return std::move(root.children);
}

} // namespace tools

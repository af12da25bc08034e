#pragma once

#include "tools/source/SourceFile.h"
#include "tools/source/Words.h"

namespace tools {

struct Attribute {
    std::string name;
    std::string value;
    Location where;
};

/// An XML element that knows where it was written. A piece of text is an element without a tag.
struct Element {
    std::string tag;
    std::vector<Attribute> attributes;
    std::vector<Element> children;
    std::string text;
    Location where;

    const Attribute* find(std::string_view name) const;
    void set(Attribute attribute);
    std::optional<Attribute> take(std::string_view name);

    const std::string& required(std::string_view name) const;
    std::string value(std::string_view name, std::string_view fallback = "") const;
    double number(std::string_view name, double fallback) const { return read(name, toNumber, fallback); }
    bool flag(std::string_view name, bool fallback) const { return read(name, toFlag, fallback); }

    template <typename T, typename Reader>
    T read(std::string_view name, Reader reader, T fallback) const {
        const Attribute* attribute = find(name);
        return attribute ? located(attribute->where, [&]() -> T { return reader(attribute->value); }) : fallback;
    }

    /// Refuses every attribute that is not among the blank-separated names.
    void allowOnly(std::string_view names) const;

    /// Refuses the element unless it has one of the blank-separated tags.
    void requireTag(std::string_view tags) const;
};

/// The root element of an XML source.
Element parseXml(const SourceFile& file);

std::string toXml(const Element& element);
std::string escapeXml(std::string_view text);

/// What a source holds that is either one `<item>`, named `defaultName` unless it says otherwise, or a `<items>` of
/// named ones.
std::vector<Element> namedItems(Element root, std::string_view item, std::string_view items,
                                const std::string& defaultName);

} // namespace tools

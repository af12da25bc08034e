/*
 * Turns an expanded picture into self-contained SVG text with its width and height. The size
 * shorthand is written out first; then a walk over the elements refuses unknown tags, swaps
 * gradient shorthands in paints for references, and follows ids into the shared elements. What the
 * walk finds gathers in a separate defs element, which joins the picture once the walk is over.
 * Bad values end in an exception.
 */
#include "tools/builder/picture/Svg.h"

#include "tools/source/Rgba.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

namespace tools {

namespace {

// The renderer skips what it does not know, which would hide a misspelt template.
constexpr std::string_view kSvgTags = " svg g defs use symbol switch title desc metadata style image a path rect "
                                      "circle ellipse line polyline polygon text "
                                      "tspan marker pattern clipPath mask linearGradient radialGradient stop filter ";

// The spaces on both sides make this a search for whole names: without them "rec" would be found
// inside "rect". An empty tag passes, as does anything starting with "fe", the prefix of SVG's
// filter primitives.
bool isSvgTag(const std::string& tag) {
    return tag.empty() || tag.starts_with("fe") || kSvgTags.find(" " + tag + " ") != std::string_view::npos;
}

const Element* findId(const Element& element, const std::string& id) {
    if (element.value("id") == id)
        return &element;
    for (const Element& child : element.children) {
        if (const Element* found = findId(child, id))
            return found;
    }
    return nullptr;
}

// Pairs names and numbers by position, so callers must give at least one number for each name.
void setNumbers(Element& element, std::string_view names, const std::vector<double>& numbers) {
    const Words parts = words(names);
    for (size_t i = 0; i < parts.size(); ++i)
        element.set({parts[i], numberText(numbers[i])});
}

/// Stops without an offset are spread evenly between their neighbours that have one.
std::vector<double> offsetsOf(const Words& stops) {
    std::vector<double> offsets(stops.size());
    size_t last = 0;
    for (size_t i = 0; i < stops.size(); ++i) {
        const auto parts = cut(stops[i], ' ');
        // A stop without an offset waits for the next known one, but the last stop never waits, so
        // none stays open. "#f00", "#0f0", "#00f 0.8", "#fff" give 0, 0.4, 0.8 and 1: the first
        // keeps its initial 0, and the second is filled in when the third is read.
        if (!parts && i + 1 < stops.size())
            continue;
        offsets[i] = parts ? toNumber(parts->second) : 1;
        for (size_t between = last + 1; between < i; ++between)
            offsets[between] = std::lerp(offsets[last], offsets[i], static_cast<double>(between - last) / (i - last));
        last = i;
    }
    return offsets;
}

Element toGradient(const Call& call) {
    Element gradient{.tag = call.name + "Gradient"};
    Words stops = call.arguments;
    // Colours start with '#', so a first argument that does not is the angle or the circle.
    const bool hasShape = !stops.empty() && !stops.front().starts_with('#');
    if (call.name == "linear") {
        // The line runs through the middle of the unit box. The default of 90 degrees gives (0.5,
        // 0) to (0.5, 1), from top to bottom; 0 degrees gives (0, 0.5) to (1, 0.5), from left to
        // right.
        const double angle = (hasShape ? toNumber(stops.front()) : 90) * std::numbers::pi / 180;
        const double x = std::cos(angle) / 2;
        const double y = std::sin(angle) / 2;
        setNumbers(gradient, "x1 y1 x2 y2", {0.5 - x, 0.5 - y, 0.5 + x, 0.5 + y});
    } else if (hasShape) {
        setNumbers(gradient, "cx cy r", toNumbers(stops.front(), 3, 3));
    }
    // The flag counts as 0 or 1 here, which leaves nothing but colour stops for the count below.
    stops.erase(stops.begin(), stops.begin() + hasShape);
    if (stops.size() < 2)
        throw BadValue("a gradient needs two colours at least");

    const std::vector<double> offsets = offsetsOf(stops);
    for (size_t i = 0; i < stops.size(); ++i) {
        const std::string color = colorText(toRgba(stops[i].substr(0, stops[i].find(' '))));
        gradient.children.push_back({"stop", {{"offset", numberText(offsets[i])}, {"stop-color", color}}});
    }
    return gradient;
}

/// Collects the definitions that a picture needs beyond its own.
class Definitions {
public:
    Definitions(const Element& picture, const std::vector<const Element*>& shared)
        : _picture(picture), _shared(shared) {}

    void complete(Element& element) {
        if (!isSvgTag(element.tag))
            throw SourceError(element.where, "<" + element.tag + "> is neither SVG nor a template");
        for (Attribute& attribute : element.attributes)
            located(attribute.where, [&] { complete(attribute); });
        for (Element& child : element.children)
            complete(child);
    }

    Element defs() const { return _defs; }

private:
    void complete(Attribute& attribute) {
        std::string& value = attribute.value;
        const bool isPaint = attribute.name == "fill" || attribute.name == "stroke";
        if (isPaint && (value.starts_with("linear(") || value.starts_with("radial("))) {
            // Each gradient is appended at once and nothing is removed, so the count of
            // definitions so far gives every gradient a different id.
            const std::string id = "gradient." + std::to_string(_defs.children.size());
            _defs.children.emplace_back(toGradient(toCall(value))).set({"id", id});
            value = "url(#" + id + ")";
        } else if (attribute.name.ends_with("href") && value.starts_with('#')) {
            need(value.substr(1));
        } else {
            constexpr std::string_view kUrl = "url(#";
            // One value may refer to several ids, so the search resumes behind each match.
            for (size_t at = value.find(kUrl); at != std::string::npos; at = value.find(kUrl, at)) {
                at += kUrl.size();
                need(value.substr(at, value.find(')', at) - at));
            }
        }
    }

    void need(const std::string& id) {
        // The id is noted before its definition is completed, so definitions that refer to each
        // other in a circle end here instead of recursing forever. Ids within the picture win over
        // shared ones.
        if (!_met.insert(id).second || findId(_picture, id))
            return;
        for (const Element* shared : _shared) {
            if (const Element* found = findId(*shared, id)) {
                // The shared element is const and may serve other pictures, so a copy is
                // completed. Its own needs are met first and thus stand before it in the defs.
                Element definition = *found;
                complete(definition);
                _defs.children.push_back(std::move(definition));
                return;
            }
        }
        throw BadValue("nothing has the id " + inQuotes(id));
    }

    const Element& _picture;
    const std::vector<const Element*>& _shared;
    std::set<std::string> _met;
    Element _defs{.tag = "defs"};
};

int toSide(double length) {
    // NaN is refused too, since it is unequal to its own floor; the cast below therefore sees
    // nothing but whole numbers in range.
    if (length < 1 || length > kLongestSide || length != std::floor(length))
        throw BadValue("the sides of a picture are whole numbers from 1 to " + std::to_string(kLongestSide));
    return static_cast<int>(length);
}

void writeOutSize(Element& picture) {
    const auto size = picture.take("size");
    if (!size)
        return;
    // A single number is both front and back and gives a square. "64" becomes width 64, height 64
    // and the viewBox "-32 -32 64 64", which puts the origin in the middle; a viewBox already
    // present is kept.
    const std::vector<double> sides = toNumbers(size->value, 1, 2);
    const double width = sides.front();
    const double height = sides.back();
    setNumbers(picture, "width height", {width, height});
    if (!picture.find("viewBox"))
        picture.set({"viewBox",
                     join({numberText(-width / 2), numberText(-height / 2), numberText(width), numberText(height)})});
}

} // namespace

Svg completeSvg(Element picture, const std::vector<const Element*>& shared) {
    return located(picture.where, [&]() -> Svg {
        // This must come before the sides are read at the end, since it may be what sets them.
        writeOutSize(picture);
        picture.take("name");
        picture.take("trim");
        picture.set({"xmlns", "http://www.w3.org/2000/svg"});
        picture.set({"xmlns:xlink", "http://www.w3.org/1999/xlink"});

        Definitions definitions(picture, shared);
        definitions.complete(picture);
        // Added after the walk, because growing the children during it would disturb the loop that
        // runs over them.
        picture.children.push_back(definitions.defs());
        return {toXml(picture), toSide(toNumber(picture.required("width"))),
                toSide(toNumber(picture.required("height")))};
    });
}

} // namespace tools

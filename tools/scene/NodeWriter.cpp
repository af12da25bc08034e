/*
 * Turns one source element into the identity, properties and tracks of a node message. The source
 * is first read completely into _given and _tracks, then missing base values are added, and only
 * then are properties and tracks written. This lets the properties come out in the order of the
 * class table, whatever order the source has. The collected state is not cleared, so a writer
 * serves one call of write.
 */
#include "tools/scene/NodeWriter.h"

#include <algorithm>

namespace tools {

namespace {

namespace info = NimbrelInfo;
using nimbrel::PropertyType;

// writeIdentity reads these, and readAttribute skips them. One that is missing here would be
// looked up as a property and rejected.
constexpr std::string_view kIdentityAttributes[] = {"class", "fallback", "name", "scriptName", "scriptKey"};

bool isFont(const PropertySpec& spec) {
    return spec.type == PropertyType::FontTTF || spec.type == PropertyType::FntFile;
}

} // namespace

NodeWriter::NodeWriter(const Element& source, const SceneOptions& options, ValueWriter& values, Timelines& timelines)
    : _source(source), _options(options), _values(values), _timelines(timelines),
      _properties(propertiesOfClass(source.tag)) {
    // Text between elements arrives as an element without a tag. It is tested first, since the
    // lookup of an empty tag also fails and would blame an unknown class.
    if (source.tag.empty())
        throw SourceError(source.where, "stray text " + inQuotes(trim(source.text)));
    if (!_properties)
        throw SourceError(source.where, "<" + source.tag + "> is neither a node class nor a template");
}

void NodeWriter::write(info::Node& node) {
    located(_source.where, [&] { writeIdentity(node); });
    for (const Attribute& attribute : _source.attributes)
        located(attribute.where, [&] { readAttribute(attribute); });
    for (const Element& child : _source.children) {
        if (child.tag == "track")
            located(child.where, [&] { readTrackElement(child); });
    }

    // A colour layer is clear until it is told otherwise.
    if (_source.tag == "LayerColor" && given("color") && !given("opacity"))
        give({"opacity", "255", _source.where});
    // Base values come after all attributes, so that a given value wins, and before the writing,
    // because originOf needs a position to be there.
    for (const Track& track : _tracks)
        giveBaseValue(track);

    writeProperties(node);
    for (const Track& track : _tracks)
        located(track.where, [&] { writeTrack(node, track); });
}

void NodeWriter::writeIdentity(info::Node& node) {
    node.set_classname(_values.intern(_source.value("class", _source.tag)));
    // The tag is the fallback only when "class" replaces it: <Sprite class="Hero"> writes Hero
    // with the fallback Sprite, while <Sprite> writes Sprite with an empty fallback.
    node.set_fallbackclassname(_values.intern(_source.value("fallback", _source.find("class") ? _source.tag : "")));
    // Either script attribute stands in for the other when just one is given.
    node.set_trovikname(_values.intern(_source.value("scriptName", _source.value("scriptKey"))));
    node.set_trovikkey(_values.intern(_source.value("scriptKey", _source.value("scriptName"))));
    if (const std::string name = _source.value("name"); !name.empty()) {
        const Binding member = toBinding(name);
        node.set_targettype(static_cast<int>(member.target));
        node.set_membervariablename(_values.intern(member.name));
    }
}

const PropertySpec& NodeWriter::specOf(const std::string& name) const {
    if (const PropertySpec* spec = findProperty(*_properties, name))
        return *spec;
    Words known;
    // The message offers short names where they exist, since those are the usual spelling.
    for (const PropertySpec& spec : *_properties)
        known.push_back(spec.shortName.empty() ? spec.name : spec.shortName);
    throw BadValue("<" + _source.tag + "> has no property " + inQuotes(name) + ", only: " + join(known, ", "));
}

// Needs the full name: a value written as "at" is found under "position".
const Attribute* NodeWriter::given(const std::string& name) const {
    const auto found = _given.find(name);
    return found == _given.end() ? nullptr : &found->second;
}

void NodeWriter::readAttribute(Attribute attribute) {
    if (std::ranges::count(kIdentityAttributes, attribute.name))
        return;
    // A dot makes the attribute a track: "opacity.intro" animates opacity in the timeline "intro",
    // with default easing and no delay.
    if (const auto track = cut(attribute.name, '.')) {
        readTrack(track->first, attribute, track->second, {}, 0);
    } else if (attribute.name == "insets") {
        const Words sides = words(attribute.value);
        if (sides.size() != 1 && sides.size() != 4)
            throw BadValue("insets are one number, or left, top, right and bottom");
        // With one number the index is always 0, so "4" sets all four sides to 4; "1 2 3 4" sets
        // left, top, right and bottom in this order.
        size_t i = 0;
        for (const char* side : {"insetLeft", "insetTop", "insetRight", "insetBottom"})
            give({side, sides[i++ % sides.size()], attribute.where});
    } else {
        give(std::move(attribute));
    }
}

void NodeWriter::give(Attribute attribute) {
    const PropertySpec& spec = specOf(attribute.name);
    if (spec.is(PropertySpec::TrackOnly))
        throw BadValue(inQuotes(spec.name) + " can only be a track");
    // Only a bare name under the short name is completed: font="title" becomes "fonts/title.font".
    // A value with a dot, or one under the full name, stays as written.
    if (isFont(spec) && attribute.name == spec.shortName && attribute.value.find('.') == std::string::npos)
        attribute.value = "fonts/" + attribute.value + ".font";
    // The key is the full name, so "at" and "position" on one node count as the same property.
    if (!_given.emplace(spec.name, std::move(attribute)).second)
        throw BadValue(inQuotes(spec.name) + " is given twice");
}

void NodeWriter::writeProperties(info::Node& node) {
    for (const PropertySpec& spec : *_properties) {
        const Attribute* attribute = given(spec.name);
        // An empty value counts as missing. The message uses the short name, so a Required spec
        // must have one.
        if (_options.strict && spec.is(PropertySpec::Required) && (!attribute || attribute->value.empty()))
            throw SourceError(_source.where, "<" + _source.tag + "> needs " + inQuotes(spec.shortName));
        if (attribute)
            writeProperty(*node.add_properties(), spec, *attribute);
    }
    for (const Element& child : _source.children) {
        if (child.tag != "property")
            continue;
        child.allowOnly("name type value extra");
        const std::string& name = child.required("name");
        // With a type, the property need not be in the class table and its name is written as it
        // stands. Without one, specOf must know it, and a short name is resolved.
        const PropertySpec spec = located(child.where, [&] {
            return child.find("type") ? PropertySpec{name, toPropertyType(child.value("type"))} : specOf(name);
        });
        writeProperty(child.flag("extra", false) ? *node.add_extraproperties() : *node.add_properties(), spec,
                      {name, child.required("value"), child.where});
    }
}

void NodeWriter::writeProperty(info::Property& property, const PropertySpec& spec, const Attribute& given) {
    property.set_name(_values.intern(spec.name));
    property.set_type(static_cast<int>(spec.type));
    *property.mutable_value() = _values.write(spec, given.value, given.where);
}

} // namespace tools

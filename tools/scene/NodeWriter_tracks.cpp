/*
 * Reads tracks from dotted attributes and track elements, and writes them as keyframes grouped by
 * timeline. Both forms end as entries in _tracks, which stay there until write has given each
 * animated property a base value. Key times are kept without the delay, which writeKey adds.
 * Position keys are also checked against, and for "move" shifted by, the node's own position.
 */
#include "tools/scene/NodeWriter.h"

#include <algorithm>

namespace tools {

namespace {

namespace info = NimbrelInfo;
using nimbrel::PropertyType;

// Negative, so it cannot be mistaken for the index of a named timeline.
constexpr int kAutoPlayTimeline = -2;

/// What a node has of these properties when nothing sets them.
const std::map<std::string, std::string> kStartValues = {
    {"scale", "1"},     {"rotation", "0"}, {"rotationX", "0"},  {"rotationY", "0"},
    {"opacity", "255"}, {"color", "#fff"}, {"visible", "true"}, {"enabled", "true"},
};

void setPoint(info::Vec2& vector, PathPoint point) {
    vector.set_x(point[0]);
    vector.set_y(point[1]);
}

// One option is a single parameter, and four are two control points in the order x1, y1, x2, y2.
// With another number of options, just the type is written. The flag holds has no field in the
// message and is left out.
void writeEasing(info::Easing& message, const Easing& easing) {
    message.set_type(static_cast<int>(easing.type));
    if (easing.options.size() == 1)
        message.mutable_opt()->mutable_easing1fopt()->set_param(easing.options[0]);
    if (easing.options.size() == 4) {
        info::Easing4fOpt& controls = *message.mutable_opt()->mutable_easing4fopt();
        controls.set_x1(easing.options[0]);
        controls.set_y1(easing.options[1]);
        controls.set_x2(easing.options[2]);
        controls.set_y2(easing.options[3]);
    }
}

// Returns the group of this timeline and adds it on first use, so a node has one group for each
// timeline that animates it.
info::SequencePropertyMap& tracksIn(info::Node& node, int timeline) {
    for (info::SequencePropertyMap& tracks : *node.mutable_animatedproperties()) {
        if (tracks.sequenceid() == timeline)
            return tracks;
    }
    info::SequencePropertyMap& tracks = *node.add_animatedproperties();
    tracks.set_sequenceid(timeline);
    return tracks;
}

} // namespace

void NodeWriter::readTrackElement(const Element& element) {
    const std::string& timelines = element.required("in");
    const Easing usual = element.read("ease", toEasing, Easing{});
    const double delay = element.number("delay", 0);
    if (delay < 0)
        throw BadValue("a delay cannot be negative");

    // This form names one property and its type, and does not ask the class table. The spec has no
    // flags, so giveBaseValue adds nothing for it.
    if (const Attribute* property = element.find("property")) {
        element.allowOnly("in ease delay property type keys");
        _tracks.push_back({.spec = {property->value, toPropertyType(element.required("type"))},
                           .keys = toKeys(element.required("keys"), usual),
                           .timelines = _timelines.idsOf(timelines),
                           .delay = delay,
                           .where = element.where});
        return;
    }
    // In the short form, each attribute besides these three is a track of its own, and all share
    // the timelines, easing and delay.
    for (const Attribute& attribute : element.attributes) {
        if (attribute.name != "in" && attribute.name != "ease" && attribute.name != "delay")
            located(attribute.where, [&] { readTrack(attribute.name, attribute, timelines, usual, delay); });
    }
}

void NodeWriter::readTrack(const std::string& property, const Attribute& keys, const std::string& timelines,
                           const Easing& usual, double delay) {
    // "move" is not in the class table; it is a position track whose keys are offsets.
    const bool relative = property == "move";
    const PropertySpec& spec = specOf(relative ? "position" : property);
    if (!spec.is(PropertySpec::Animated))
        throw BadValue("timelines cannot animate " + inQuotes(property) + " of <" + _source.tag + ">");
    _tracks.push_back({spec, toKeys(keys.value, usual), _timelines.idsOf(timelines), delay, relative, keys.where});
    // A track's first value holds from the start, but an event must wait for its time.
    std::vector<Key>& read = _tracks.back().keys;
    // The added key lies at -delay, so that it lands on 0 once writeKey adds the delay. With a
    // first key at 0.5 and a delay of 0.2, "none" is written at 0 and the event at 0.7. A first
    // event already at 0 needs no such key.
    if (spec.type == PropertyType::TimelineEvent && read.front().time + delay > 0)
        read.insert(read.begin(), {-delay, "none"});
}

// The player goes back to the node's own value in timelines that leave the property alone, so there must be one.
void NodeWriter::giveBaseValue(const Track& track) {
    const PropertySpec& spec = track.spec;
    if (!spec.is(PropertySpec::Animated) || spec.is(PropertySpec::TrackOnly))
        return;
    const auto start = kStartValues.find(spec.name);
    // A scale track that begins with 0 gives the base value "1" from the table. A "move" gives "0
    // 0", so its offsets start from the origin. An absolute position track has no entry and takes
    // its first key.
    const std::string value = start != kStartValues.end() ? start->second
                              : track.relative            ? "0 0"
                                                          : track.keys.front().value;
    // An attribute or an earlier track that has set the property keeps its value.
    _given.try_emplace(spec.name, Attribute{spec.name, value, track.where});
}

void NodeWriter::writeTrack(info::Node& node, const Track& track) {
    info::SequenceProperty property;
    property.set_name(_values.intern(track.spec.name));
    property.set_type(static_cast<int>(track.spec.type));
    for (size_t i = 0; i < track.keys.size(); ++i)
        writeKey(*property.add_keyframes(), track, i);

    for (const int timeline : track.timelines) {
        // Keys ascend, so the last one marks the end: a last key at 1.5 with a delay of 0.5
        // reaches 2.
        _timelines.reach(timeline, track.keys.back().time + track.delay);
        info::SequencePropertyMap& tracks = tracksIn(node, timeline);
        // Tracks are compared by full name, so "at" and "move" in one timeline collide, as both
        // write position.
        if (std::ranges::count(tracks.properties(), property.name(), &info::SequenceProperty::name))
            throw BadValue(inQuotes(track.spec.name) + " has two tracks in " + inQuotes(_timelines.names()[timeline]));
        *tracks.add_properties() = property;
    }
}

void NodeWriter::writeKey(info::Keyframe& keyframe, const Track& track, size_t index) {
    const Key& key = track.keys[index];
    keyframe.set_time(key.time + track.delay);
    writeEasing(*keyframe.mutable_easing(), key.easing);
    // This also guarantees that the key at index + 1, which the path below leads to, exists.
    if (key.path && (track.spec.type != PropertyType::Position || index + 1 == track.keys.size()))
        throw BadValue("a path leads from one position key to the next");

    if (track.spec.type == PropertyType::Position) {
        // With the node at "100 50", the "move" key "10 0" has the origin 100, 50 and is written
        // as 110, 50. The path is computed between the offsets, and its points are shifted by the
        // same origin.
        const auto [x, y] = originOf(track);
        const PathPoint from = offsetOf(track, key);
        setPoint(*keyframe.mutable_value()->mutable_vec2(), {x + from[0], y + from[1]});
        if (key.path) {
            for (const PathPoint& point : pathPoints(*key.path, from, offsetOf(track, track.keys[index + 1])))
                setPoint(*keyframe.add_equalpoints(), {x + point[0], y + point[1]});
        }
    } else if (track.spec.name == "animation") {
        keyframe.mutable_value()->set_intvalue(embeddedTimeline(key.value));
    } else {
        *keyframe.mutable_value() = _values.write(track.spec, key.value, track.where);
    }
}

PathPoint NodeWriter::originOf(const Track& track) const {
    if (!track.relative)
        return {0, 0};
    // giveBaseValue has already made sure that a relative track finds a position here.
    const info::Position own = toPosition(given("position")->value);
    return {own.x(), own.y()};
}

// A key stores two bare numbers, which the player reads in the units and from the corner of the node's own position.
PathPoint NodeWriter::offsetOf(const Track& track, const Key& key) const {
    const info::Position position = toPosition(key.value);
    if (const Attribute* base = given("position")) {
        const info::Position own = toPosition(base->value);
        // An offset of 0 is the same in any unit, so that axis needs no matching unit. For an
        // absolute key, 0 is a place like any other and its unit is compared.
        const bool idleX = track.relative && position.x() == 0;
        const bool idleY = track.relative && position.y() == 0;
        if ((!idleX && position.xunit() != own.xunit()) || (!idleY && position.yunit() != own.yunit()))
            throw BadValue("the key " + inQuotes(key.value) + " needs the units of the node's own position " +
                           inQuotes(base->value));
    }
    return {position.x(), position.y()};
}

int NodeWriter::embeddedTimeline(const std::string& name) const {
    if (name == "auto")
        return kAutoPlayTimeline;
    const Attribute* file = given("kivFile");
    // Without a way to list the timelines, or without a file on this node, the value must be a
    // number. Otherwise it is a name, and its place in the list of the file is the result: "walk"
    // in "idle walk" gives 1.
    if (!_options.timelinesOf || !file)
        return toInteger(name);
    return toChoice(name, join(_options.timelinesOf(file->value)));
}

} // namespace tools

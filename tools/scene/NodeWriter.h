/*
 * Declares the writer that gathers what one element says about a node and then fills a node
 * message from it. The attributes go to _given and the tracks to _tracks; write runs the steps in
 * their required order. The element, options, value writer and timelines are held by reference and
 * must outlive the writer.
 */
#pragma once

#include "tools/scene/Keys.h"
#include "tools/scene/Timelines.h"

namespace tools {

/// Writes the class, properties and tracks of one node, without its children.
class NodeWriter {
public:
    NodeWriter(const Element& source, const SceneOptions& options, ValueWriter& values, Timelines& timelines);

    void write(NimbrelInfo::Node& node);

private:
    struct Track {
        PropertySpec spec;
        std::vector<Key> keys;
        std::vector<int> timelines;
        // Added to the time of each key when the keys are written.
        double delay = 0;
        // Set for "move", whose keys are offsets from the node's own position.
        bool relative = false;
        Location where;
    };

    void writeIdentity(NimbrelInfo::Node& node);
    void writeProperties(NimbrelInfo::Node& node);
    void writeProperty(NimbrelInfo::Property& property, const PropertySpec& spec, const Attribute& given);
    void readAttribute(Attribute attribute);
    void give(Attribute attribute);
    const PropertySpec& specOf(const std::string& name) const;
    const Attribute* given(const std::string& name) const;

    void readTrackElement(const Element& element);
    void readTrack(const std::string& property, const Attribute& keys, const std::string& timelines,
                   const Easing& usual, double delay);
    void giveBaseValue(const Track& track);
    void writeTrack(NimbrelInfo::Node& node, const Track& track);
    void writeKey(NimbrelInfo::Keyframe& keyframe, const Track& track, size_t index);
    PathPoint originOf(const Track& track) const;
    PathPoint offsetOf(const Track& track, const Key& key) const;
    int embeddedTimeline(const std::string& name) const;

    const Element& _source;
    const SceneOptions& _options;
    ValueWriter& _values;
    Timelines& _timelines;
    // Points into the table of nodeClasses and is not null once the constructor has returned.
    const std::vector<PropertySpec>* _properties;
    std::map<std::string, Attribute> _given; ///< By the properties' full names.
    std::vector<Track> _tracks;
};

} // namespace tools

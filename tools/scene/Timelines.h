#pragma once

#include "tools/scene/ValueWriter.h"

namespace tools {

/// The timelines that a scene declares. Their ids are their order in the source.
class Timelines {
public:
    Timelines(const Element& scene, bool strict);

    /// Whether an element among the nodes is a timeline, or a sound for some of them.
    static bool reads(const Element& element);

    Words names() const;

    /// The ids of the timelines that blank-separated patterns name; each pattern must name one at least.
    std::vector<int> idsOf(const std::string& patterns) const;

    /// Tells of a key: a timeline without a length of its own lasts until its last one.
    void reach(int id, double time);

    /// Writes the timelines with their channels, once all keys are known.
    void write(NimbrelInfo::KivFile& file, ValueWriter& values);

private:
    struct Timeline {
        const Element* source;
        std::string name;
        std::optional<double> length;
        double lastKey = 0;
    };

    void collect(const Element& element);
    std::vector<Element> eventsOf(int id) const;
    int idOf(const std::string& name) const;
    int followerOf(int id) const;
    void writeEvent(const Element& event, NimbrelInfo::Sequences& sequence, ValueWriter& values);

    std::vector<Timeline> _timelines;
    std::vector<const Element*> _sounds; ///< Those that stand outside the timelines and name theirs.
    bool _strict;
};

} // namespace tools

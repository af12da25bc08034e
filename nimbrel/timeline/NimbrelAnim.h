#pragma once

#include "nimbrel/timeline/KIVAnimationManager.h"

namespace nimbrel {

/// The movement in an animation file (".kivanim"), to be run on any node with its path stretched and turned to lead
/// from any start to any end.
class NimbrelAnim : public engine::Ref {
public:
    /// Null, with a line in the log, unless the file has one sequence that animates the position of one node.
    static NimbrelAnim* createFromAnimFile(const std::string& path) { return engine::create<NimbrelAnim>(path); }
    bool init(const std::string& path);

    /// In the space of the moved node's parent; at first the ends of the path in the file.
    void setStartPosition(engine::Vec2 position) { _start = position; }
    void setEndPosition(engine::Vec2 position) { _end = position; }
    float getDuration() const { return _duration; }

    /// A new action for the current start and end. With `turn`, the node faces along curved stretches.
    engine::Action* getAction(bool turn) const;

private:
    using PropKeyframes = KIVSequenceProperty::Keyframes;

    static engine::RefPtr<KIVAnimationManager> _loadAnimFile(const std::string& path);
    static KIVKeyframe* _createKivKeyframe(const engine::Value& value, float time);
    static engine::Vec2 _valueToVec2(const engine::Value& list);
    void _initPropKeyframes(const KIVAnimationManager& player, const engine::Node* node);
    engine::Action* _getStep(const std::string& name, const PropKeyframes& keys, std::size_t index, bool turn) const;
    engine::Vec2 _getControlPoint(engine::Vec2 authored) const;

    engine::Vec2 _start;
    engine::Vec2 _end;
    engine::Vec2 _authoredStart;
    engine::Vec2 _authoredEnd;
    float _duration = 0;
    std::map<std::string, PropKeyframes> _tracks;
};

} // namespace nimbrel

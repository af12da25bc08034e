/*
 * Turns the keyframes of one animated node into actions for other nodes. `init` reads the file
 * once and keeps a list of keyframes per property in `_tracks`, along with the ends of the
 * position track. `getAction` then builds one sequence of steps per property, run side by side,
 * and sends positions through `_getControlPoint`, which maps the authored path onto the current
 * start and end. So both ends must be set before `getAction`; actions handed out earlier do not
 * follow a change.
 */
#include "nimbrel/timeline/NimbrelAnim.h"

#include "engine/action/Actions.h"
#include "engine/base/Log.h"
#include "nimbrel/reader/KIVReader.h"
#include "nimbrel/timeline/BezierEqualPointsAction.h"
#include "nimbrel/timeline/KIVNodePropertyHelper.h"

using namespace engine;

namespace nimbrel {
namespace {

constexpr float kSameTime = 0.000001f;

} // namespace

/// Animation files lose the fractions of their positions and scales.
Vec2 NimbrelAnim::_valueToVec2(const Value& list) {
    return {list[0].asInt(), list[1].asInt()};
}

KIVKeyframe* NimbrelAnim::_createKivKeyframe(const Value& value, float time) {
    auto* keyframe = create<KIVKeyframe>(time, value);
    keyframe->setEasingType(EasingType::Linear);
    return keyframe;
}

/// The file's player, whose nodes last until the end of the frame; null when the file cannot be read.
RefPtr<KIVAnimationManager> NimbrelAnim::_loadAnimFile(const std::string& path) {
    KIVReader reader(NodeLoaderLibrary::newDefaultNodeLoaderLibrary());
    if (!reader.readNodeGraphFromFile(KIVReader::deletePathExtension(path) + ".kivanim"))
        return nullptr;
    return reader.getAnimationManager();
}

bool NimbrelAnim::init(const std::string& path) {
    const RefPtr<KIVAnimationManager> player = _loadAnimFile(path);
    if (!player)
        return false;

    const std::vector<Node*> nodes = player->getAnimatedNodes();
    // A file that fails this leaves `_tracks` empty, so the search for "position" below reports it
    // as well.
    if (player->getSequences().size() == 1 && nodes.size() == 1 && player->getNodeSequences(nodes[0])->size() == 1) {
        _duration = player->getSequences().front()->getDuration();
        _initPropKeyframes(*player, nodes[0]);
    }
    const auto positions = _tracks.find("position");
    if (positions == _tracks.end()) {
        log::assertion(player->getKIVFileName() +
                       " needs exactly one sequence, animating exactly one node, with a position track");
        return false;
    }
    _start = _authoredStart = _valueToVec2(positions->second.front()->getValue());
    _end = _authoredEnd = _valueToVec2(positions->second.back()->getValue());
    return true;
}

void NimbrelAnim::_initPropKeyframes(const KIVAnimationManager& player, const Node* node) {
    for (const auto& [name, property] : player.getNodeSequences(node)->begin()->second) {
        const PropKeyframes& keys = property->getKeyframes();
        if (name == "displayFrame" || keys.empty())
            continue;
        PropKeyframes& track = _tracks[name];
        // A step of no length, from the node's own value, sets the first keyframe's.
        if (keys.front()->getTime() < kSameTime)
            track.emplace_back(_createKivKeyframe(player.getBaseValue(node, name), 0));
        track.insert(track.end(), keys.begin(), keys.end());
        // Holds the last value to the end: with a last keyframe at 1.5 of 2 seconds, a copy at 2
        // adds a step of 0.5 seconds.
        if (std::abs(keys.back()->getTime() - _duration) > kSameTime)
            track.emplace_back(_createKivKeyframe(keys.back()->getValue(), _duration));
    }
}

Action* NimbrelAnim::getAction(bool turn) const {
    std::vector<Action*> tracks;
    for (const auto& [name, keys] : _tracks) {
        std::vector<Action*> steps;
        for (std::size_t i = 0; i + 1 < keys.size(); ++i)
            steps.push_back(_getStep(name, keys, i, turn));
        tracks.push_back(act::sequence(steps));
    }
    return act::spawn(tracks);
}

Action* NimbrelAnim::_getStep(const std::string& name, const PropKeyframes& keys, std::size_t index, bool turn) const {
    const KIVKeyframe& from = *keys[index];
    const KIVKeyframe& to = *keys[index + 1];
    if (name != "position" && name != "scale")
        return KIVNodePropertyHelper::getAction(KIVAnimationManager(), from, to, name, nullptr);

    const float seconds = to.getTime() - from.getTime();
    const Vec2 goal = _valueToVec2(to.getValue());
    std::vector<Vec2> path = from.getEqualPoints();
    for (Vec2& point : path)
        point = _getControlPoint(point);

    // The first position step ends at `_start`, whatever its keyframe says; later ones curve only
    // if the keyframe they leave has points.
    Action* step = name == "scale" ? act::scaleTo(seconds, goal.x, goal.y)
                   : index == 0    ? act::moveTo(seconds, _start)
                   : path.empty()  ? act::moveTo(seconds, _getControlPoint(goal))
                                   : BezierEqualPointsAction::create(seconds, std::move(path), turn);
    return KIVNodePropertyHelper::getEaseAction(step, from);
}

Vec2 NimbrelAnim::_getControlPoint(Vec2 authored) const {
    // Authored ends that coincide give no length to divide by and no direction, so every point
    // falls on `_start`.
    if (_authoredStart == _authoredEnd)
        return _start;
    const Vec2 from = _authoredEnd - _authoredStart;
    const Vec2 to = _end - _start;
    // Scales by the ratio of the lengths and turns by the difference of the angles. For a path
    // authored from (0, 0) to (100, 0) and run from (50, 50) to (50, 250), that is a factor of 2
    // and a quarter turn: (50, 0) becomes an offset of (0, 100) and lands on (50, 150).
    return _start + ((authored - _authoredStart) * (to.length() / from.length())).rotated(to.angle() - from.angle());
}

} // namespace nimbrel

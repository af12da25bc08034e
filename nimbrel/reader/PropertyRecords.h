#pragma once

#include "nimbrel/host/AudioParam.h"
#include "nimbrel/reader/KIVSelectorResolver.h"

#include <map>
#include <string>
#include <vector>

// What the decoders make of structured property values. None of these carries a scene-file message.
namespace nimbrel {

struct BlockData {
    MenuItemHandler handler;
    engine::Ref* target = nullptr;
};

struct BlockControlData {
    ControlHandler handler;
    engine::Ref* target = nullptr;
    int controlEvents = 0;
};

/// A callback that is not resolved yet: only the widget's loader knows which kind of handler to ask for.
struct CallbacksData {
    std::string name;
    engine::Ref* target = nullptr;
};

/// One picture of a widget; an empty name is an empty slot.
struct FramePath {
    std::string name;
    bool isSpriteFrame = false;
};

struct WiseEventData {
    std::string bnkFile;
    std::string eventName;
    std::vector<kivprotocol::AudioParam> params;
    bool playFlag = false;
};

struct MaterialBall {
    std::string materialBallPath;
    std::map<std::string, float> params;
};

/// A moment of a named skeletal or baked animation.
struct AnimationPose {
    std::string name;
    float time = 0;
    bool loop = false;
};

struct Flip {
    bool x = false;
    bool y = false;
};

} // namespace nimbrel

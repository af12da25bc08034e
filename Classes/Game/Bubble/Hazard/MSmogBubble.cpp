/*
 * Pairs a bubble with a cloud that lies on the game's smog layer and not under the bubble.
 * Position and removal therefore have to be passed on to the cloud by hand. The sign of the type
 * tells whether the cloud is open or closed, and bursting or dropping the bubble closes it.
 * Without a game layer there is no cloud, and the bubble works alone.
 */
#include "Classes/Game/Bubble/Hazard/MSmogBubble.h"

#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Tool/CreateBubbleItem.h"

namespace {

constexpr BubbleKind kKind{.item = "SmogBubbleItem",
                           .idle = "open",
                           .joins = Joins::Never,
                           .burst = {"SmogBubbleItem", "dead"},
                           .burstsOnLanding = false};
constexpr int kBigCloud = 1;
constexpr int kSmallCloud = 2;
constexpr float kSinkDistance = 88;

const char* timelineOf(int type) {
    switch (type) {
    case kBigCloud: return "SmogBigOpen";
    case -kBigCloud: return "SmogBigClose";
    case -kSmallCloud: return "SmogSmallClose";
    default: return "SmogSmallOpen";
    }
}

} // namespace

bool MSmogBubble::init(int smogType) {
    _type = smogType;
    _cloud = stage::gameLayer() ? CreateBubbleItem::LoadFromSBXI("SmogEffect") : nullptr;
    if (_cloud)
        stage::gameLayer()->getSmogLayer()->addChild(_cloud);
    return initWithKind(BubbleId::Smog, kKind);
}

MSmogBubble::~MSmogBubble() {
    // The cloud hangs on another layer and would outlive the bubble there.
    if (_cloud)
        _cloud->removeFromParent();
}

float MSmogBubble::onStriked(int) {
    return explode(0);
}

float MSmogBubble::explode(float time) {
    clearCloud();
    return MBubble::explode(time);
}

float MSmogBubble::drop(float time) {
    clearCloud();
    return MBubble::drop(time);
}

void MSmogBubble::dropEffect() {
    collapse(kKind.burst, kSinkDistance);
}

void MSmogBubble::playEnterAnim() {
    MBubble::playEnterAnim();
    // A cloud that starts out closed shows its normal state and does not play the closing again.
    playCloud(_type == -kBigCloud || _type == -kSmallCloud ? "Normal" : timelineOf(_type));
}

void MSmogBubble::clearCloud() {
    // Only an open type is flipped: 1 becomes -1 and plays SmogBigClose. A second call, such as a
    // burst after a drop, finds -1 and cannot open the cloud again.
    if (_type == kBigCloud || _type == kSmallCloud)
        changeState();
}

void MSmogBubble::changeState() {
    _type = -_type;
    playAnim();
}

void MSmogBubble::playAnim() {
    playCloud(timelineOf(_type));
}

void MSmogBubble::playCloud(const char* timeline) {
    if (_cloud)
        _cloud->playAnim(timeline);
}

void MSmogBubble::setPosition(float x, float y) {
    MBubble::setPosition(x, y);
    if (_cloud)
        _cloud->setPosition(x, y);
}

void MSmogBubble::removeFromParent() {
    if (_cloud)
        _cloud->removeFromParent();
    // This comes last because it may let go of the last reference to the bubble, after which
    // _cloud could not be read.
    MBubble::removeFromParent();
}

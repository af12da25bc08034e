/*
 * Carries out the effects that a timeline fires at one moment: frames, texts, switches, sounds,
 * vibration and the start of other animations. The setters test the kind of node by a cast, which
 * also lets a null node pass without effect. The actions call them or an engine service from
 * update(), whose time argument they ignore.
 */
#include "nimbrel/timeline/InstantActions.h"

#include "engine/base/EngineConfig.h"
#include "engine/base/Vibrator.h"
#include "engine/draw/Sprite.h"
#include "engine/render/SpriteFrame.h"
#include "engine/text/Label.h"
#include "engine/ui/Control.h"
#include "nimbrel/host/KivAudio.h"
#include "nimbrel/nodes/KivLabel.h"
#include "nimbrel/reader/KIVReader.h"
#include "runtimes/skeleton/SkeletonNode.h"

using namespace engine;
using kivprotocol::KivAudio;

namespace nimbrel {

void showSpriteFrame(Node* node, SpriteFrame* frame) {
    if (auto* sprite = dynamic_cast<Sprite*>(node); sprite && frame)
        sprite->setSpriteFrame(frame);
}

void setLocalizedText(Node* node, const std::string& key) {
    if (auto* label = dynamic_cast<Label*>(node))
        label->setLocalizationString(key);
    else if (auto* twoLayers = dynamic_cast<KivLabel*>(node))
        twoLayers->setLocalizationString(key);
}

void setControlEnabled(Node* node, bool enabled) {
    if (auto* control = dynamic_cast<Control*>(node))
        control->setEnabled(enabled);
}

void setMaterialEnabled(Node* node, bool enabled) {
    if (auto* sprite = dynamic_cast<Sprite*>(node))
        sprite->setMaterialEnable(enabled);
}

// The node is used unchecked here, so it must not be null.
void handleSkeletonAnimation(skeleton::SkeletonNode* node, const std::string& animation) {
    if (skeleton::isNoName(animation))
        return node->showSetupPose();
    node->clearTrack(0);
    node->setAnimation(0, animation, false);
    // An update by zero time applies the pose at the animation's start; clearing the track
    // afterwards leaves nothing that later updates could advance.
    node->update(0);
    node->clearTrack(0);
}

KIVSetSpriteFrame::KIVSetSpriteFrame(SpriteFrame* frame) : _frame(frame) {}

void KIVSoundEffect::update(float) {
    // Read each time the action fires, so the switch also governs actions that were built before
    // it changed.
    if (EngineConfig::getSBXAudioEnable())
        KivAudio::getInstance()->playAudio(KIVReader::deletePathExtension(_file));
}

void KIVWiseEffect::update(float) {
    if (EngineConfig::getSBXAudioEnable())
        KivAudio::getInstance()->playAudio(_bankFile, _eventName, _flag, _params);
}

void KIVShakeEffect::update(float) {
    Vibrator::getInstance()->vibrate(_first, _second);
}

int KIVAnimation::resolveId(int id, const KIVAnimationManager& player) {
    return id == -1 || id == -2 ? player.getAutoPlaySequenceId() : id;
}

void KIVAnimation::update(float) {
    KIVAnimationManager* player = KIVAnimationManager::fromNode(_target);
    if (!player)
        return;
    // The result is written back, so a copy made after this action has fired starts with the
    // resolved id and not with -1 or -2.
    _sequenceId = resolveId(_sequenceId, *player);
    // Without a sequence to play, the player is still told to refresh, which stops whatever it is
    // running.
    if (_sequenceId == kNoSequence)
        player->refreshStatusOnFirstFream(kNoSequence, 0);
    else
        player->runAnimations(_sequenceId, 0);
}

void KivBakeAnimationInstantAction::update(float) {
    // An empty animation name marks a frame that starts nothing, so what the target plays goes on.
    if (auto* baked = dynamic_cast<BakedAnimationTarget*>(_target); baked && !_frame.animationName.empty())
        baked->playAnimation(_frame.animationName, _frame.loop, 1);
}

} // namespace nimbrel

#pragma once

#include "engine/action/Action.h"
#include "nimbrel/host/AudioParam.h"
#include "nimbrel/timeline/TrackTargets.h"

#include <string>
#include <vector>

namespace engine {
class SpriteFrame;
}

namespace skeleton {
class SkeletonNode;
}

// What timelines do at a single moment. On a node of another kind, each of these does nothing.
namespace nimbrel {

class KIVAnimationManager;

void showSpriteFrame(engine::Node* sprite, engine::SpriteFrame* frame);
void setLocalizedText(engine::Node* label, const std::string& key);
void setControlEnabled(engine::Node* control, bool enabled);
void setMaterialEnabled(engine::Node* sprite, bool enabled);
/// Shows the first pose of an animation without playing it; "" and "Null" give the setup pose.
void handleSkeletonAnimation(skeleton::SkeletonNode* skeleton, const std::string& animation);

/// An instant action that is made from its constructor's arguments and is its own reverse.
template <class Self>
class CopyableInstant : public engine::InstantAction {
public:
    template <class... Args>
    static Self* create(Args&&... args) {
        return engine::autoreleased<Self>(std::forward<Args>(args)...);
    }

    engine::Action* clone() const override { return create(static_cast<const Self&>(*this)); }
    engine::Action* reverse() const override { return clone(); }
};

template <void (*Set)(engine::Node*, bool), bool On>
class SwitchAction : public CopyableInstant<SwitchAction<Set, On>> {
public:
    engine::Action* reverse() const override { return SwitchAction<Set, !On>::create(); }
    void update(float) override { Set(this->getTarget(), On); }
};

class KIVSetSpriteFrame : public CopyableInstant<KIVSetSpriteFrame> {
public:
    explicit KIVSetSpriteFrame(engine::SpriteFrame* frame);
    void update(float) override { showSpriteFrame(_target, _frame); }

private:
    engine::RefPtr<engine::SpriteFrame> _frame;
};

class KIVLabelString : public CopyableInstant<KIVLabelString> {
public:
    static KIVLabelString* actionWithText(std::string text) { return create(std::move(text)); }
    explicit KIVLabelString(std::string text) : _text(std::move(text)) {}
    void update(float) override { setLocalizedText(_target, _text); }

private:
    std::string _text;
};

/// Asks the audio facade for the file's name without its extension, while scene audio is on.
class KIVSoundEffect : public CopyableInstant<KIVSoundEffect> {
public:
    static KIVSoundEffect* actionWithSoundFile(std::string file) { return create(std::move(file)); }
    explicit KIVSoundEffect(std::string file) : _file(std::move(file)) {}
    void update(float) override;

private:
    std::string _file;
};

/// Asks the audio facade for an event of a sound bank, while scene audio is on.
class KIVWiseEffect : public CopyableInstant<KIVWiseEffect> {
public:
    static KIVWiseEffect* actionWithConfig(std::string bankFile, std::string eventName, bool flag,
                                           std::vector<kivprotocol::AudioParam> params) {
        return create(std::move(bankFile), std::move(eventName), flag, std::move(params));
    }
    KIVWiseEffect(std::string bankFile, std::string eventName, bool flag, std::vector<kivprotocol::AudioParam> params)
        : _bankFile(std::move(bankFile)), _eventName(std::move(eventName)), _flag(flag), _params(std::move(params)) {}
    void update(float) override;

private:
    std::string _bankFile;
    std::string _eventName;
    bool _flag;
    std::vector<kivprotocol::AudioParam> _params;
};

class KIVShakeEffect : public CopyableInstant<KIVShakeEffect> {
public:
    KIVShakeEffect(int first, int second) : _first(first), _second(second) {}
    void update(float) override;

private:
    int _first;
    int _second;
};

/// Plays a sequence of the embedded file whose root the target is.
class KIVAnimation : public CopyableInstant<KIVAnimation> {
public:
    /// -1 and -2 stand for the player's auto-play sequence.
    static int resolveId(int id, const KIVAnimationManager& player);

    explicit KIVAnimation(int sequenceId) : _sequenceId(sequenceId) {}
    void update(float) override;

private:
    int _sequenceId;
};

class KivBakeAnimationInstantAction : public CopyableInstant<KivBakeAnimationInstantAction> {
public:
    explicit KivBakeAnimationInstantAction(KivBakeNodeFrame frame) : _frame(std::move(frame)) {}
    void update(float) override;

private:
    KivBakeNodeFrame _frame;
};

using Enable = SwitchAction<setControlEnabled, true>;
using Disable = SwitchAction<setControlEnabled, false>;
using EnableMaterial = SwitchAction<setMaterialEnabled, true>;
using DisableMaterial = SwitchAction<setMaterialEnabled, false>;

} // namespace nimbrel

#pragma once

#include "Classes/Game/PromptBox/DialogSlot.h"

class HeartVideoLayer;
class HertLayer;

/// The owner of the overlays that deal in lives: the quit-level dialog ("hert layer"), which costs one, the heart-video
/// dialog, which grants some, and the flight of the granted hearts.
class HertController : public engine::Ref {
public:
    enum Hert_Click : int { kDefaultClick = 1 };
    /// Where the quit-level dialog opens.
    enum Place { kOnGameScene = 0, kOnUIScene = 1 };

    static HertController* getInstance();

    /// After a retry the map offers the level again.
    void openHertLayer(int place, bool forRetry = false);
    bool isHertLayer() const { return _quitDialog.isOpen(); }
    void closeHertLayerFinished() { _quitDialog.remove(); }

    /// After an interstitial.
    void openHeartVideoLayer();
    bool isHeartVideoLayer() const { return _heartDialog.isOpen(); }
    void closeHeartVideoLayerFinished() { _heartDialog.remove(); }

    /// Grants some hearts, with their flight where it can be shown.
    void addHeartEffectAnim();

    // For callers outside this repository.
    void closeHertLayer();
    void closeHeartVideoLayer(bool grant);
    Hert_Click getHertClickType() const { return _clickType; }
    void sethertClickType(Hert_Click type) { _clickType = type; }

private:
    HertController() = default;

    DialogSlot<HertLayer> _quitDialog;
    DialogSlot<HeartVideoLayer> _heartDialog;
    Hert_Click _clickType = kDefaultClick;
};

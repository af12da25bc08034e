#pragma once

#include "Classes/Game/Guide/GuideLevelListener.h"
#include "Classes/Game/PromptBox/DialogSlot.h"
#include "engine/base/Value.h"

class GuideLevelLayer;

/// Runs the tutorials of "GuideLevel.plist" and remembers which are finished. `MMapData` gives the key of a level's or
/// an item's tutorial.
class GuideLevelController : public engine::Ref {
public:
    static GuideLevelController* getInstence();

    /// A key without a tutorial counts as finished.
    bool isGuideLevelFinished(int key) const;
    void setIsGuideLevelFinished(int key, bool finished);
    /// Empty for a key without one.
    const engine::Value& getTutorial(int key) const;

    void cacheGuideLevelLayer() {}
    /// Replaces a tutorial that is still open.
    void openGuideLevelLayer();
    void closeGuideLevelLayer() { _layer.remove(); }
    void startGuideLayer(int key);
    void nextStep();

    void setGuideLevelListener(GuideLevelListener* listener) { _listener = listener; }
    GuideLevelListener* getGuideLevelListener() const { return _listener; }

    /// Shows the hint of level 0, which lets the player shoot once it is dismissed. True for every other level: there
    /// the caller starts the game's touch handling.
    bool startCustomGuideLevel(int level);

    // For callers outside this repository.
    /// Always false: the layer reads the marker itself.
    bool isEveryTime(int /*key*/) const { return false; }

private:
    GuideLevelController();

    static void addStep1Guide();
    static void onStep1TouchCallBack(engine::Node* hint);
    static void finishCallBack(engine::Node* hint);

    engine::Value _tutorials;
    DialogSlot<GuideLevelLayer> _layer;
    engine::WeakPtr<GuideLevelListener> _listener;
};

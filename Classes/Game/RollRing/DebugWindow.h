#pragma once

#include "Classes/Game/RollRing/RollRingBulletDelegate.h"
#include "engine/scene/Layer.h"
#include "engine/ui/EditBox.h"

#include <deque>

namespace engine {
class DrawNode;
}
class RollRingModule;

/// The developer console: a command line with a history. Its one command, "cring", opens a test bench of the ring mode,
/// where a drag aims and a release clears the first ring that the unseen shot reaches. The game never shows it; to use
/// it, add `getInstance()` to the running scene.
class DebugWindow : public engine::Layer, public engine::EditBoxDelegate, public RollRingBulletDelegate {
public:
    /// Takes the console off its scene. It makes none for that: its text box opens the font of every script.
    static void detach();
    static DebugWindow* create() { return engine::create<DebugWindow>(); }

    /// Reports each piece of the text, empty ones too. The last length reaches one past the end.
    static void splitByChar(const std::string& text, char separator,
                            const std::function<void(size_t start, size_t length)>& onPiece);

    bool init() override;
    void onEnter() override;
    void onKeyPressed(engine::KeyEvent& key) override;
    void editBoxTextChanged(engine::EditBox* box, const std::string& text) override;
    void editBoxReturn(engine::EditBox* box) override;
    void onCMD(const std::string& command, const std::vector<std::string>& arguments);

    // The test bench.
    bool onTouchBegan(engine::Touch* touch) override;
    void onTouchMoved(engine::Touch* touch) override;
    void onTouchEnded(engine::Touch* touch) override;
    void update(float dt) override;
    void onBulletCollition(RingItem* item) override;

    // For callers outside this repository.
    static DebugWindow* getInstance();

private:
    void openBench();
    /// Adds the node in place of the one that `slot` points to.
    template <class T>
    void replace(engine::WeakPtr<T>& slot, T* node, int z);

    engine::EditBox* _commandBox = nullptr;
    /// Oldest first.
    std::deque<std::string> _history;

    RollRingModule* _module = nullptr;
    engine::WeakPtr<engine::Node> _backdrop;
    engine::WeakPtr<engine::Node> _centreMarker;
    engine::WeakPtr<engine::DrawNode> _aimLine;
    engine::Vec2 _shotDirection;
    bool _shotFlying = false;
};

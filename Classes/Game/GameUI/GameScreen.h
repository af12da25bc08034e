#pragma once

#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/SceneFile.h"

#include <string_view>

namespace engine {
class Sprite;
}
class GameItemLayer;
class GameModel;
class SceneOwner;

/// What the pieces of the game screen need besides the kit of all screens.
namespace screen {

/// The current game; never null.
GameModel* game();
/// Null outside a level.
GameItemLayer* itemBar();

// These bear a member that the scene file lacks.
void setFrame(engine::Sprite* sprite, const std::string& frameName);
void addTo(engine::Node* parent, engine::Node* child, int z = 0);

bool isPlaying(const SceneOwner* owner, std::string_view timeline);
/// Plays a timeline and goes on at its end, or at once when the file lacks it. Unlike with `play`, `next` is dropped
/// when the owner plays something else first.
void playThen(SceneOwner* owner, const std::string& timeline, std::function<void()> next);

/// Reads a screen that play cannot go on without. When its file is missing, it comes without members and timelines.
template <class Screen>
Screen* readOrBare(SceneFile file) {
    if (auto* read = file.read<Screen>())
        return read;
    auto* bare = engine::create<Screen>();
    bare->onNodeLoaded(bare, nullptr);
    return bare;
}

/// The interstitial between two levels. `done` runs when it has closed, if `owner` is still on stage by then.
void showLevelInterstitial(engine::Node* owner, std::function<void()> done);
/// Without a network, warns the player and answers false.
bool requireNetwork();

} // namespace screen

#pragma once

#include "engine/base/Geometry.h"

#include <functional>
#include <initializer_list>
#include <string>

namespace engine {
class Label;
class Node;
class Ref;
struct KeyEvent;
class Scene;
} // namespace engine

namespace nimbrel {
class KIVAnimationManager;
}

class MHomeLayer;
class MTopBar;
class QCoreLayer;

/// What all screens do over and over. A scene file may lack any node or timeline, so every function
/// here bears a null node.
namespace screen {

void setVisible(engine::Node* node, bool visible);
void setVisible(std::initializer_list<engine::Node*> nodes, bool visible);
/// Nothing for an object that is no control.
void setEnabled(engine::Ref* control, bool enabled);
void setTitle(engine::Ref* button, const std::string& title);
void setText(engine::Label* label, const std::string& text);
void setNumber(engine::Label* label, int number);
/// Shows the game's text of that id.
void setTextId(engine::Label* label, const std::string& id);
/// The node lives to the end of the frame, for it is often the caller.
void remove(engine::Node* node);
/// Gives the node another parent; its actions and listeners go on.
void moveTo(engine::Node* node, engine::Node* parent, int z = 0);

/// The layer of a scene file that is only played; a blank one when the file cannot be read.
QCoreLayer* effect(const std::string& file);
/// The same for an effect that moves: its particles "quad" stay where they were emitted.
QCoreLayer* trailEffect(const std::string& file);
/// Null for a node that is not the root of a scene file.
nimbrel::KIVAnimationManager* playerOf(engine::Node* root);
/// Whether the scene file whose root the node is has that timeline.
bool hasTimeline(engine::Node* root, const std::string& timeline);
/// Shows the root of a scene file and plays a timeline. `done` runs exactly once: when the timeline ends or another
/// replaces it, and at once when there is no such root or timeline. Whatever waits for it is never left waiting.
void play(engine::Node* root, const std::string& timeline, std::function<void()> done = {});
/// The same, and the root is removed before `done` runs.
void playAndRemove(engine::Node* root, const std::string& timeline, std::function<void()> done = {});
/// Starts the auto-play timeline of one scene file again; false when the node is no file's root.
bool restartAutoPlay(engine::Node* root);
/// The same for every file in the tree, except in the branch `skipped`.
void restartAllAutoPlay(engine::Node* tree, const engine::Node* skipped = nullptr);

/// Whether phones send the key to a game. Those that only a desktop has are for typing, and lead nowhere.
bool isPhoneKey(const engine::KeyEvent& key);
/// What a modal screen does when such a key is released: nothing below hears it, and the screen closes unless covered.
void closeByKey(const engine::Node* modal, engine::KeyEvent& key, const std::function<void()>& close);
/// Has a screen that is no `Dialog` do so.
void closeByKeys(engine::Node* modal, std::function<void()> close);

/// For answers from outside, which may come twice.
std::function<void()> once(std::function<void()> callback);
/// Asks for the interstitial of a page; `next` runs at most once, when it has closed or none is shown.
void showInterstitial(const std::string& page, std::function<void()> next = {});
/// Shows the cloud save's sign-in panel; `next` runs whatever comes of it.
void showSignIn(std::function<void()> next = {});

engine::Size windowSize();
engine::Scene* uiScene();
/// Null outside a level.
engine::Scene* gameScene();
/// The game scene during a level, else the UI scene.
engine::Scene* frontScene();
/// The scene that is about to be shown, else the running one.
engine::Scene* comingScene();
MHomeLayer* home();
MTopBar* topBar();

/// Heart-power type 6: levels start without lives or network, and a new player is told the story.
bool isStoryMode();

} // namespace screen

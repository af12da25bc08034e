/*
 * Sets up tests of the menu screens: plain levels and plain scene files stand in for the built
 * ones, then the running game is driven to the map. Content must be written before the screen that
 * reads it is built, so the put methods belong ahead of the trip to the map. The readers return
 * text even for a missing node, so a failed comparison says what was absent.
 */
#include "tests/support/Classes/MenuGame.h"

#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "engine/text/Label.h"
#include "engine/ui/ControlButton.h"
#include "nimbrel/timeline/KIVAnimationManager.h"
#include "tools/level/LevelCompiler.h"

using namespace engine;

namespace support {

// Launches before writing the levels, because the start-up chooses the level set. Progress is
// stored before the map is built, and unLockLevel counts from 1: for lastLevel 4 it gets 5, while
// setLastEnterLevel gets 4.
MHomeLayer* MenuGame::goToMapAt(int lastLevel) {
    launch();
    levels.repeat(tools::compileLevel("0 0 0 1 1 1 2 2 2 0 0"), kLevels);
    MPlayerData::getInstance()->unLockLevel(lastLevel + 1);
    MPlayerData::getInstance()->setLastEnterLevel(lastLevel);
    MHomeLayer* home = goToMap();
    tick(2);
    return home;
}

void MenuGame::putPlainMap() {
    putScene("PlainButton", R"(<scene>
        <timeline for="name in normal normal2 normal3 change change2 change3" name="{name}" length="5"/>
        <Layer class="QCoreLayer" size="60 60">
          <LabelTTF name="leveNum" text="0"/>
          <Sprite for="i in 1..3" name="star{i}" frame="win_star_down"/>
        </Layer></scene>)");
    // Only three cell files are needed for four map items, as the count 10 occurs twice. Buttons
    // stand 80 apart from y = 50, so the twelfth is at 930, within the 1000 of its cell's step.
    for (const std::string count : {"8", "10", "12"}) {
        putScene("PlainCell" + count, R"(<Node class="MapItemCell" size="640 1100">
            <Node name="mapLevel"><KIVFile for="i in 1..)" +
                                          count + R"(" file="PlainButton" at="320 {i * 80 - 30}"/></Node>
            <Node name="control"/></Node>)");
    }
    putScene("MapItemLayer", R"(<Layer class="MapItemLayer">
        <for i="0..3" count="10 12 10 8"><KIVFile name="sbxMapItem{i + 1}" file="PlainCell{count}" at="0 {i * 1000}"/></for>
        </Layer>)");
}

void MenuGame::putBareScene(const std::string& file, const std::string& rootClass) {
    putScene(file, R"(<Layer size="100% 100%" class=")" + (rootClass.empty() ? file : rootClass) + R"("/>)");
}

// The fresh game model keeps nothing of an earlier game but the level set here. With no stars
// nothing is saved, so an older record stays as it was.
void MenuGame::returnFromLevel(int level, int stars) {
    GameModelController::getInstance()->newGameModel();
    GameModelController::getInstance()->setLevel(level);
    if (stars > 0) {
        MPlayerLevel* record = MPlayerLevel::create();
        record->setStars(stars);
        MPlayerData::getInstance()->savePlayerData(level, record);
    }
    goToTitle()->config();
}

MapItemLayer* MenuGame::map() {
    return screen::home()->getMapItemLayer();
}

void MenuGame::press(Node* screen, const std::string& handler) {
    auto* owner = dynamic_cast<SceneOwner*>(screen);
    ASSERT_TRUE(owner) << "no screen to hear " << handler;
    const auto callback = owner->onResolveKIVControlSelector(screen, handler);
    ASSERT_TRUE(callback) << handler;
    // The handler gets null as its sender.
    callback(nullptr, ControlEvent::TouchUpInside);
}

std::string MenuGame::timelineOf(Node* root) {
    // A null name must not reach std::string, hence the second check.
    const char* name = screen::playerOf(root) ? screen::playerOf(root)->getRunningSequenceName() : nullptr;
    return name ? name : "";
}

std::string MenuGame::textOf(const Node* screen, const std::string& label) {
    const auto* node = screen ? dynamic_cast<Label*>(screen->findDescendant(label)) : nullptr;
    return node ? node->getString() : "(no label " + label + ")";
}

std::string MenuGame::titleOf(const std::string& button) {
    const auto* node = dynamic_cast<ControlButton*>(find(button));
    return node ? node->getTitleForState(ControlState::Normal) : "(no button " + button + ")";
}

std::vector<std::string> MenuGame::events() const {
    std::vector<std::string> names;
    for (const java::Arguments& call : java.calls("onEvent"))
        names.push_back(call.front().as<std::string>());
    return names;
}

} // namespace support

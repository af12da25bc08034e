/*
 * Builds the map home and leads the player from a finished level to the next one. On the return
 * from a level a short delay starts a chain of steps: the pass animation, a sign-in offer, the
 * check for save conflicts and the next level's dialog. Each step hands a callback to whatever it
 * waits for, and a shared step counter decides whether that answer still counts. The entry from
 * the title screen only refreshes and places the map, without this chain.
 */
#include "Classes/Game/Home/MHomeLayer.h"

#include "Classes/CloudSave/SaveProgressModule.h"
#include "Classes/Game/Home/LifeValueNode.h"
#include "Classes/Game/Home/LifeValueNode2.h"
#include "Classes/Game/Home/Map/LevelLook.h"
#include "Classes/Game/Home/Map/MTopBar.h"
#include "Classes/Game/Home/Map/MapItemLayer.h"
#include "Classes/Game/Home/Map/SpiderMoveLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/EvaluateController.h"
#include "Classes/Game/PromptBox/NativeAd/NativeAdEvent.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/GameApplication.h"
#include "Classes/KivInterstitialAd/GorvanMapIconAdLayer.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/action/Actions.h"
#include "engine/files/Settings.h"
#include "engine/input/EventDispatcher.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr float kChainDelay = 0.6f;
constexpr float kFirstChainDelay = 0.8f;
/// How far the map may be pulled past its upper end.
constexpr float kTopOverscroll = 100;
constexpr int kJumpDigits = 8;
constexpr float kJumpDelay = 0.1f;
constexpr float kJumpSeconds = 1;
constexpr const char* kSpiderWalkShownKey = "data_showlevel";

// True for 50, 100, 200 and so on, but not for 150. Zero is ruled out by hand, because it too
// divides by 100.
bool invitesSignIn(int level) {
    return level == 50 || (level > 0 && level % 100 == 0);
}

} // namespace

MHomeLayer::MHomeLayer() {
    bindMember("lyScroll", _mapHolder);
    bindMember("sbxTopBar", _topBar);
    bindMember("editLayer", _jumpBoxHolder);
    bindControl("onSettingClick", [] {});
}

MHomeLayer* MHomeLayer::Layer() {
    auto* home = SceneFile("MHomeLayer")
                     .with<MTopBar>("MTopBar")
                     .with<LifeValueNode>("LifeValueNode")
                     .with<LifeValueNode2>("LifeValueNode2")
                     .with<GorvanMapIconAdLayer>("GorvanMapIconAdLayer")
                     .read<MHomeLayer>();
    if (home)
        home->updateMTopBar();
    return home;
}

void MHomeLayer::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    setKeyboardEnabled(true);
    addMap();
    showJumpBox();
}

void MHomeLayer::onEnter() {
    QCoreLayer::onEnter();
    updateMTopBar();
    screen::restartAllAutoPlay(this, _map);
    showJumpBox();
}

void MHomeLayer::updateMTopBar() {
    if (_topBar)
        _topBar->playEnterAnim();
}

void MHomeLayer::addMap() {
    MapItemLayer* map = MapItemLayer::Layer();
    if (!map)
        return;
    CustomTableView* table = CustomTableView::createWithSBX(map, screen::windowSize(), map);
    table->setDelegate(map);
    table->setContentOffset({0, 0});
    table->setMapMinOffset(0);
    table->setMapMaxOffset(kTopOverscroll);
    // Without its holder the map goes straight into the home, at -1 so that it lies beneath the
    // top bar.
    if (_mapHolder)
        _mapHolder->addChild(table);
    else
        addChild(table, -1);
    _map = map;
}

void MHomeLayer::toLevelLocation(int level, bool animated, float duration) {
    if (_map)
        _map->toLevelLocation(level, animated, duration);
}

void MHomeLayer::showJumpBox() {
    const bool wanted = GameApplication::getIsLevelAllOpen();
    screen::setVisible(_jumpBoxHolder, wanted);
    // The box is built once. Later calls find the child and only switch the holder's visibility.
    if (!wanted || !_jumpBoxHolder || _jumpBoxHolder->getChildrenCount() > 0)
        return;
    const Size size = _jumpBoxHolder->getContentSize();
    EditBox* box = EditBox::create(size, "oooo.png", TextureSource::SpriteFrame);
    box->setPosition(size.center());
    box->setFontColor({255, 255, 255, 255});
    box->setPlaceHolder("关卡:");
    box->setMaxLength(kJumpDigits);
    box->setInputMode(EditBox::InputMode::SingleLine);
    box->setInputFlag(EditBox::InputFlag::CapitalPerWord);
    box->setDelegate(this);
    _jumpBoxHolder->addChild(box);
}

void MHomeLayer::editBoxTextChanged(EditBox*, const std::string& text) {
    _typedLevel = text;
}

void MHomeLayer::editBoxReturn(EditBox*) {
    const auto jump = [this] {
        // Players count levels from 1 and the code from 0: a typed 12 leads to 11, and anything
        // below 1 leads to 0.
        toLevelLocation(existingLevel(std::max(CoreFunc::string2Int(_typedLevel), 1) - 1), true, kJumpSeconds);
    };
    CoreFunc::DelayFunction(jump, this, kJumpDelay);
}

void MHomeLayer::onKeyReleased(KeyEvent& key) {
    MMainUsedScene* scene = TzSceneMng::getInstance()->getUIScene();
    if (screen::isPhoneKey(key) && scene && isVisible() && !EventDispatcher::getInstance()->isBlocked(this))
        scene->returnLoadingLayer("open");
}

void MHomeLayer::playMainLayerEnterAnim() {
    // The title screen may just have opened all levels, or switched to playback.
    showJumpBox();
    updateMTopBar();
    if (_map) {
        _map->revealUnlockedCells();
        _map->refreshPlacedCells();
        // The map opens where the player was last, which may be an old level, while the effects
        // and clouds belong to the newest one.
        _map->toLevelLocation(MPlayerData::getInstance()->getLastEnterLevel(), false, 0);
        _map->updateCurEffectPos(lastLevel());
        _map->updateCloudAnimPos(lastLevel());
        _map->updateCurBtn();
    }
    // A player without any passed level is spared the check. The callback is empty because no
    // chain waits for the answer here.
    if (lastLevel() >= 1)
        SaveProgressModule::getInstance()->checkConflict({});
}

void MHomeLayer::playEnterAnim() {
    saveToCloud();
    if (_map)
        _map->showReturnFromLevel();
    showSpiderWalkOnce();

    MapLevelController* levels = MapLevelController::getInstance();
    // Has to be read before the next line clears it. A return from a started level waits 0.8
    // seconds, any other 0.6.
    const float delay = levels->getIsLevelStart() ? kFirstChainDelay : kChainDelay;
    levels->setIsLevelStart(false);
    // A node of its own, because a timeline stops the actions of the nodes that it animates.
    Node* timer = Node::create();
    addChild(timer);
    const auto startChain = [this] {
        // Every return begins the chain anew, wherever the last one ended.
        _step = kPassLevel;
        _playNextLogic();
    };
    timer->runAction(act::sequence({act::after(delay, startChain), act::removeSelf()}));

    reportNativeAd(NativeAdEvent::Reload, "GameExit");
}

void MHomeLayer::showSpiderWalkOnce() {
    Settings* settings = Settings::getInstance();
    if (GameModelController::getInstance()->getGameLevel() != 0 || !screen::isStoryMode() ||
        settings->getBool(kSpiderWalkShownKey))
        return;
    // Stored before the walk is loaded, so it is not tried again even if loading gives nothing.
    settings->setBool(kSpiderWalkShownKey, true);
    toLevelLocation(0, false, 0);
    if (Node* walk = SpiderMoveLayer::LoadFromSBXI(); walk && screen::uiScene())
        screen::uiScene()->addChild(walk);
}

void MHomeLayer::_playNextLogic() {
    // The counter moves on before the case runs, so inside a case it already names the following
    // step. The callbacks made there rely on this.
    switch (_step++) {
    case kPassLevel:
        // Without a map nobody calls back, and the chain rests here.
        if (_map)
            _map->playPassLevelAnim(nextStep());
        break;
    case kSignIn:
        if (!SaveProgressModule::getInstance()->isLoginGoogle() && invitesSignIn(lastLevel()))
            screen::showSignIn(nextStep());
        else
            _playNextLogic();
        break;
    case kConflictCheck: SaveProgressModule::getInstance()->checkConflict(nextStep()); break;
    case kNextLevel:
        // After the last level there is none to offer.
        if (!EvaluateController::getInstance()->openOnMapIfDue(lastLevel()) && levelExists(lastLevel()))
            MapLevelController::getInstance()->openLevelLayer(lastLevel());
        break;
    default: break;
    }
}

/// An answer that comes twice, or after the player has gone on into another level or back to the title, leads nowhere.
std::function<void()> MHomeLayer::nextStep() {
    // The step is copied when the callback is made. During the pass animation that is 1: the first
    // answer finds 1 and moves the counter to 2, so a second one no longer matches. Starting a
    // level sets the counter to its end value, which turns away late answers in the same way.
    return whileAlive(this, [this, step = _step] {
        if (_step == step && isVisible() && !screen::gameScene())
            _playNextLogic();
    });
}

/// At once, for the player may leave the map before the next level has opened.
void MHomeLayer::saveToCloud() {
    SaveProgressModule* cloud = SaveProgressModule::getInstance();
    // A pass that the map has yet to play counts as progress to save.
    const bool opensLevel = _map && _map->isPassPending();
    // Past the last level no further one can open, so a win there needs its own reason to upload.
    const bool wonLate = !levelExists(lastLevel()) && GameModelController::getInstance()->isGameWin();
    // Signing in is required in every case; one of the three reasons is then enough.
    if (cloud->isLoginGoogle() && (opensLevel || wonLate || cloud->hasLateResults()))
        cloud->upload();
}

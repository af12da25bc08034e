/*
 * Switches between the title screen and the map home, both built once preloading is done. init()
 * records the files, initConfig() builds the screens, and config() brings the home back when the
 * scene is shown again. The home is kept and merely hidden, while the title is removed and made
 * anew, so the home's visibility tells which of the two was in use.
 */
#include "Classes/Scene/MMainUsedScene.h"

#include "Classes/Game/Home/MHomeLayer.h"
#include "Classes/Game/Home/MLevelLayer.h"
#include "Classes/Game/Home/MainLayer.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Loading/LoadingLayer.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Tool/Sound.h"

using namespace engine;

namespace {

constexpr int kTitleZ = 10000;
constexpr const char* kMapMusic = "_main_bgm.mp3";

// Shares kMapMusic with config(), so the track played there is among those preloaded.
constexpr const char* kMusic[] = {"_BGM_island_1.mp3", "_BGM_island_2.mp3", kMapMusic};
constexpr const char* kEffects[] = {
    "cao.mp3",         "guankadakai.mp3", "guankaweidianji.mp3", "kaixiangzi.mp3",   "window_close.mp3",
    "logo.mp3",        "qiqiufei.mp3",    "mainlayer.mp3",       "qiangguang.mp3",   "SFX_instore_In.mp3",
    "shitou.mp3",      "shuaigunzi.mp3",  "sound_ball_129.mp3",  "star_01.mp3",      "star_02.mp3",
    "star_03.mp3",     "tanchu.mp3",      "window_open.mp3",     "jvlongtuwu.mp3",   "kaisuo.mp3",
    "longziluodi.mp3", "pianfu.mp3",      "shimenyidong.mp3",    "tianwaiguang.mp3", "shuangkuai.mp3",
    "tunyan.mp3",      "_ba_bomb.mp3",    "_JM_Win.mp3"};
constexpr const char* kSheets[] = {
    "batch_bubble_1", "batch_other_1", "bubbles",  "sweep", "iland",        "iland2",  "ui", "ui_2",
    "shooter",        "shooter1",      "bubbles1", "ads",   "internalPush", "effects", "pic"};

} // namespace

MMainUsedScene* MMainUsedScene::create() {
    return engine::create<MMainUsedScene>();
}

bool MMainUsedScene::init() {
    for (const char* file : kMusic)
        recordBackgroundMusic(file);
    for (const char* file : kEffects)
        recordEffect(file);
    for (const char* sheet : kSheets)
        recordPlist(sheet);
    return MNorUIScene::init();
}

bool MMainUsedScene::initConfig() {
    if (_loadingLayer)
        _loadingLayer->removeFromParent();
    _loadingLayer = nullptr;
    // The home is built once; a later run keeps the existing one and only makes sure of the title.
    if (!_home) {
        gameCache();
        _home = MHomeLayer::Layer();
        if (_home)
            addChild(_home);
    }
    openLoadingLayer();
    return true;
}

bool MMainUsedScene::config() {
    // False until preloading has finished and initConfig() has made the home.
    if (!_home)
        return false;
    _home->playEnterAnim();
    // A visible home means the player left from the map, so its music and the island of the
    // current level are taken up again. A hidden one means returnLoadingLayer() had put the title
    // in front, which now gives way to the home.
    if (_home->isVisible()) {
        Sound::Shared()->playBackgroundMusic(kMapMusic);
        MapLevelController::getInstance()->beforeOpenIsland(GameModelController::getInstance()->getGameLevel());
    } else {
        _home->setVisible(true);
        closeTitle();
    }
    return true;
}

void MMainUsedScene::cleanup() {
    // Stops this scene's own actions and timers only. The base version is not called, because a
    // cleanup that reaches the children would stop the screens' animations too.
    stopAllActions();
    unscheduleAllCallbacks();
}

void MMainUsedScene::returnLoadingLayer(const char*) {
    if (_home)
        _home->setVisible(false);
    openLoadingLayer();
}

void MMainUsedScene::openHomeLayerConfig() {
    if (_home) {
        _home->setVisible(true);
        _home->playMainLayerEnterAnim();
    }
    closeTitle();
}

void MMainUsedScene::openLoadingLayer() {
    // The pointer is weak, so it empties when the title is destroyed elsewhere, and a new one can
    // be made.
    if (_title)
        return;
    _title = MainLayer::LoadFromSBXI();
    if (_title)
        addChild(_title, kTitleZ);
}

void MMainUsedScene::closeTitle() {
    if (_title)
        _title->removeFromParent();
    _title = nullptr;
}

void MMainUsedScene::gameCache() {
    // The returned layer is dropped on purpose of nothing but its file being read; it is never
    // added to the scene.
    MLevelLayer::Layer();
}

MHomeLayer* MMainUsedScene::getMHomeLayer() const {
    return _home;
}

MainLayer* MMainUsedScene::getMainLayer() const {
    return _title;
}

LoadingLayer* MMainUsedScene::getLoadingLayer() const {
    return _loadingLayer;
}

/*
 * Collects the names a scene needs and loads them behind a progress bar before the scene builds
 * its content. A subclass records its files and startLoading() is called; LaunchProcess then
 * reports back through updateTimerProcess() and onComplete(), which leads to the subclass's
 * initConfig(). The record is a member that LaunchProcess reads through a plain pointer.
 */
#include "Classes/Scene/MBaseScene.h"

#include "Classes/Game/Loading/LoadingLayer.h"
#include "Classes/Scene/LaunchProcess.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/draw/Sprite.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivInterstitialAdLayer.h"

using namespace engine;

MBaseScene::MBaseScene() = default;

MBaseScene::~MBaseScene() = default;

void MBaseScene::recordBackgroundMusic(const std::string& file) {
    // emplace keeps the first entry, so a name recorded twice is loaded and counted once, with its
    // first kind.
    _record.emplace(file, ResourceKind::kMusic);
}

void MBaseScene::recordEffect(const std::string& file) {
    _record.emplace(file, ResourceKind::kEffect);
}

void MBaseScene::recordPlist(const std::string& sheet) {
    _record.emplace(sheet, ResourceKind::kSheet);
}

void MBaseScene::recordTexture(const std::string& file) {
    _record.emplace(file, ResourceKind::kTexture);
}

void MBaseScene::removeAllTexture() {
    for (const auto& [name, kind] : _record) {
        // A sheet is recorded without an extension: "ui" stands for the frames of ui.plist and the
        // texture ui.png. Other names are used as they are.
        const bool isSheet = kind == ResourceKind::kSheet;
        if (isSheet)
            SpriteFrameCache::getInstance()->removeSpriteFramesFromFile(name + ".plist");
        TextureCache::getInstance()->removeTextureForKey(isSheet ? name + ".png" : name);
    }
    _record.clear();
}

void MBaseScene::startLoading() {
    // A second call during a run is ignored; onComplete() clears the pointer and so allows another
    // run.
    if (_preloader)
        return;
    showLoadingScreen();
    _preloader = LaunchProcess::create(this, &_record);
    _preloader->startProcess();
}

void MBaseScene::showLoadingScreen() {
    _loadingLayer = LoadingLayer::LoadFromSBXI();
    // Loading goes on without a screen; updateTimerProcess() then finds no bar and does nothing.
    if (!_loadingLayer)
        return;
    addChild(_loadingLayer);

    _progressBar = engine::create<ProgressTimer>(engine::create<Sprite>("_game_jindu_up_1.png"));
    _progressBar->setType(ProgressTimer::Type::Bar);
    // Midpoint x 0 and a change rate of 1 across and 0 upwards make the bar grow from left to
    // right: 50 percent shows its left half.
    _progressBar->setMidpoint({0, 0});
    _progressBar->setBarChangeRate({1, 0});
    _loadingLayer->addProgressBar(_progressBar);
    _loadingLayer->addProgressBar(engine::create<Sprite>("_game_jindu_down_1.png"));
}

void MBaseScene::updateTimerProcess(const char*, float percent) {
    if (!_progressBar)
        return;
    _progressBar->setVisible(true);
    _progressBar->setPercentage(percent);
}

void MBaseScene::onComplete() {
    // The preloader and the record are cleared first, so initConfig() may record more and call
    // startLoading() again.
    _preloader = nullptr;
    _record.clear();
    initConfig();
}

void MBaseScene::onExit() {
    Scene::onExit();
    if (auto* houseAd = KivInterstitialAdLayer::getInstance())
        houseAd->removeSelf();
}

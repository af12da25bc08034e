#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivAdLayerController.h"

#include "engine/audio/Audio.h"
#include "engine/base/Scheduler.h"
#include "engine/files/FileUtils.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterGorvan.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/AdResources.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanIconAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanTableViewAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/layer/KivInterstitialAdLayer.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"

#include <utility>

using namespace engine;

namespace {

constexpr const char* kOpenTimer = "openInterstitialAdLayer";
constexpr float kOpenDelay = 0.1f;

/// In full, for a bare name might be that of one of the game's own files.
std::vector<std::string> pathsIn(const HouseAdResourceData& resources, AdResources::Slot slot) {
    std::vector<std::string> paths;
    for (const Json& name : resources[slot].asArray())
        paths.push_back(resources[AdResources::kFolder].asString() + '/' + name.asString());
    return paths;
}

void tellGame(void (GorvanDelegate::*report)()) {
    if (GorvanDelegate* game = GorvanSdk::getInstance()->getGorvanDelegate())
        (game->*report)();
}

void holdResumeAdsBack(bool held) {
    ad::AdConditionGameResume::shared()->setHouseAdShowing(held);
}

} // namespace

void KivAdLayerController::openInterstitialAdLayer(GorvanAdType kind, GorvanAd* placement, int adIndex,
                                                   ad::AdAdapterGorvan* unit) {
    // The map's icon can be touched through an ad that lies over it, and that ad's unit must not be forgotten.
    if (_unit && _unit != unit)
        abandon();
    _kind = kind;
    _placement = placement;
    _unit = unit;
    changeInterstitialAdIndexLayer(adIndex);
}

void KivAdLayerController::openCallbackAdLayer(const std::string& position) {
    _position = position;
    GorvanInterstitialAd* placement = GorvanAdController::getInstance()->getGorvanInterstitialAd(position);
    if (placement && !placement->getValidAdResData().isNull())
        openInterstitialAdLayer(GorvanAdType::Interstitial, placement, placement->getCurShowAdIndex(), nullptr);
}

void KivAdLayerController::openIconAdLayer() {
    _position = "mapIcon";
    auto* icons = GorvanIconAdController::getInstance();
    if (GorvanAd* placement = icons->getGorvanAd())
        openInterstitialAdLayer(GorvanAdType::MapIcon, placement, icons->getCurShowAdIndex(), nullptr);
}

void KivAdLayerController::openTableViewAdLayer(int cellIndex) {
    _position = "gameOverTableView";
    GorvanAd* placement = GorvanTableViewAdController::getInstance()->getGorvan();
    if (!placement)
        return;
    if (const auto icons = placement->getIconSbxiPathArray(); cellIndex >= 0 && cellIndex < std::ssize(icons))
        openInterstitialAdLayer(GorvanAdType::GameOverTable, placement, icons[cellIndex].index, nullptr);
}

void KivAdLayerController::changeInterstitialAdIndexLayer(int adIndex) {
    _adIndex = adIndex;
    removeAdRes();
    if (_placement)
        _resources = _placement->getAdResData(adIndex);
    if (_resources.isNull())
        return abandon();
    Scheduler::getInstance()->schedule(
        this, kOpenTimer, [this](float) { open(); }, Timing::once(kOpenDelay));
}

void KivAdLayerController::open() {
    cacheAdRes();
    if (!KivInterstitialAdLayer::Show()) {
        _placement->removeAdRes(_adIndex);
        return abandon();
    }
    kivAnalytics::KivGoogleAnalytics::getInstance()->onInternalAdInterstitialShow(
        _placement->getAdPlacementId(), _placement->getAdPlacementIdByMapIndex(_adIndex), _adIndex);
}

void KivAdLayerController::abandon() {
    if (auto* layer = KivInterstitialAdLayer::getInstance())
        layer->dismiss();
    if (_isShown)
        return closeInterstitial();
    if (ad::AdAdapterGorvan* unit = endOpening()) {
        holdResumeAdsBack(false);
        unit->failShow("Gorvan ad cannot be shown");
    }
}

// Before anybody is told, who may well open the next ad or read files of their own.
ad::AdAdapterGorvan* KivAdLayerController::endOpening() {
    Scheduler::getInstance()->unschedule(this, kOpenTimer);
    removeAdRes();
    _isShown = false;
    return std::exchange(_unit, nullptr);
}

void KivAdLayerController::showInterstitial() {
    _isShown = true;
    if (_placement)
        _placement->showAd(_adIndex);
    if (_unit) {
        _unit->sdkCallbackOnAdShow();
    } else {
        holdResumeAdsBack(true);
        tellGame(&GorvanDelegate::gorvanInterstitialAdOpen);
    }
    ad::AdUtils::shared()->getBannerAdUtils()->_setHide();
}

void KivAdLayerController::clickInterstitial() {
    if (_placement)
        _placement->clickAd(_adIndex);
    if (_unit)
        _unit->sdkCallbackOnAdClicked();
}

void KivAdLayerController::closeInterstitial() {
    if (_placement)
        _placement->closeAd();
    ad::AdUtils::shared()->getBannerAdUtils()->_setShow();
    if (ad::AdAdapterGorvan* unit = endOpening()) {
        unit->sdkCallbackOnAdClosed();
    } else {
        holdResumeAdsBack(false);
        tellGame(&GorvanDelegate::gorvanInterstitialAdClose);
    }
}

void KivAdLayerController::cacheAdRes() {
    FileUtils::getInstance()->addSearchPath(_resources[AdResources::kFolder].asString(), true);
    for (const std::string& sheet : pathsIn(_resources, AdResources::kSheets))
        SpriteFrameCache::getInstance()->addSpriteFramesWithFile(sheet);
    for (const std::string& photo : pathsIn(_resources, AdResources::kPhotos))
        TextureCache::getInstance()->addImage(photo);
    for (const std::string& sound : pathsIn(_resources, AdResources::kSounds))
        Audio::getInstance()->preload(sound);
    for (const std::string& picture : pathsIn(_resources, AdResources::kPictures))
        TextureCache::getInstance()->reloadTexture(picture);
}

void KivAdLayerController::removeAdRes() {
    const HouseAdResourceData resources = std::exchange(_resources, {});
    if (resources.isNull())
        return;
    for (const std::string& sheet : pathsIn(resources, AdResources::kSheets))
        SpriteFrameCache::getInstance()->removeSpriteFramesFromFile(sheet);
    for (const std::string& sound : pathsIn(resources, AdResources::kSounds))
        Audio::getInstance()->uncache(sound);
    for (const auto slot : {AdResources::kPhotos, AdResources::kPictures})
        for (const std::string& picture : pathsIn(resources, slot))
            TextureCache::getInstance()->removeTextureForKey(picture);
    FileUtils::getInstance()->removeSearchPath(resources[AdResources::kFolder].asString());
}

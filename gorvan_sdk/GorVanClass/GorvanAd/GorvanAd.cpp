#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAd.h"

#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/AdResources.h"
#include "gorvan_sdk/GorVanClass/Net/GorvanNet.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <algorithm>
#include <set>
#include <span>

using namespace engine;
using kivAnalytics::KivGoogleAnalytics;

namespace {

constexpr int kLeastMegabytes = 2701;
/// Each costs a download and a stored package name.
constexpr std::size_t kMostOffers = 64;
constexpr int kCopiesOfAnAd = 2;

bool hasGateway() {
    return !GorvanNet::getInstance()->getUrl(NET_ACT::HouseAdList).empty();
}

bool isPending(const HouseAdEntry& ad) {
    return GorvanTool::isPath(ad.resource);
}

/// All of this run. One ad's files serve every placement that offers it.
std::set<const GorvanAd*>& placements() {
    static auto* all = new std::set<const GorvanAd*>;
    return *all;
}

} // namespace

GorvanAd::GorvanAd(std::string placementId) : _placementId(std::move(placementId)) {
    placements().insert(this);
    if (!hasGateway())
        return;
    const Json stored = Json::parse(GorvanFile::getInstance()->getAdDataArrayString(_placementId));
    for (const Json& ad : stored.asArray())
        if (AdResources(ad[2].asString()).isValid())
            _ads.push_back({ad[0].asString(), ad[1].asString(), ad[2].asString()});
}

GorvanAd::~GorvanAd() {
    placements().erase(this);
}

void GorvanAd::setAds(std::vector<HouseAdEntry> ads) {
    Json::Array stored;
    for (const HouseAdEntry& ad : ads)
        stored.emplace_back(Json::Array{ad.productId, ad.adsId, ad.resource});
    GorvanFile::getInstance()->setAdDataArrayString(_placementId, Json(stored).dump(Json::Layout::Spaced));
    const std::lock_guard lock(_adsMutex);
    _ads = std::move(ads);
}

const HouseAdEntry* GorvanAd::entryAt(int index) const {
    return index >= 0 && index < getAdMaxNum() ? &_ads[index] : nullptr;
}

void GorvanAd::requestAdArray(std::string deviceId) {
    _deviceId = std::move(deviceId);
    if (!hasGateway() || GorvanPlatform::getTotalMemory() < kLeastMegabytes)
        return;
    GorvanNet::getInstance()->sendHttp(NET_ACT::HouseAdList,
                                       getRequestAdUrl(_placementId, GorvanPlatform::getScreenOrientation(), _deviceId),
                                       std::bind_front(&GorvanAd::onAdArray, this));
}

void GorvanAd::requestIfDeviceIsKnown() {
    if (std::string deviceId = GorvanFile::getInstance()->getDeviceId(); !deviceId.empty())
        requestAdArray(std::move(deviceId));
}

void GorvanAd::onAdArray(const std::string& reply) {
    if (gorvan::isAcknowledged(reply)) {
        std::string error;
        const std::string data = GorvanTool::getInstance()->decrypt(Json::parse(reply)["data"].asString());
        const Json offers = Json::parse(data, &error);
        const std::vector<HouseAdEntry> formerAds = _ads;
        setAds(error.empty() ? readOffers(offers) : std::vector<HouseAdEntry>());
        if (error.empty())
            removeFilesOf(formerAds);
    }
    startDownloadTask();
}

std::vector<HouseAdEntry> GorvanAd::readOffers(const Json& offers) const {
    std::vector<HouseAdEntry> ads;
    std::string ids;
    for (const Json& offer : std::span(offers.asArray()).first(std::min(offers.asArray().size(), kMostOffers))) {
        HouseAdEntry ad{offer["productId"].asString(), offer["adsId"].asString(), offer["Path"].asString()};
        GorvanFile::getInstance()->addAdPackage(ad.productId);
        const AdResources resources(ad.resource);
        if (GorvanPlatform::isInstalledApp(ad.productId) || !resources.isValid())
            continue;
        if (resources.exists())
            ad.resource = resources.name();
        ids += ',' + ad.adsId;
        ads.insert(ads.end(), kCopiesOfAnAd, ad);
    }
    KivGoogleAnalytics::getInstance()->onGetInternalAdConfig(_placementId, ids);
    return ads;
}

void GorvanAd::removeFilesOf(const std::vector<HouseAdEntry>& formerAds) {
    std::set<std::string> offered;
    for (const GorvanAd* placement : placements())
        for (const HouseAdEntry& ad : placement->_ads)
            offered.insert(AdResources(ad.resource).name());
    for (const HouseAdEntry& ad : formerAds)
        if (const AdResources resources(ad.resource); !offered.contains(resources.name()) && !resources.isOpen())
            resources.remove();
}

void GorvanAd::startDownloadTask() {
    for (int index = 0; index < getAdMaxNum(); ++index) {
        if (resolve(index))
            continue;
        const std::string& url = _ads[index].resource;
        GorvanNet::getInstance()->downloadFile(url, AdResources(url).archivePath(),
                                               std::bind_front(&GorvanAd::onDownload, this, index));
    }
}

void GorvanAd::onDownload(int index, const std::string& result) {
    if (result != GorvanNet::kDownloadSuccess || !entryAt(index) || resolve(index))
        return;
    if (const AdResources resources(_ads[index].resource); resources.unpack()) {
        keepFolderName(index, resources);
        KivGoogleAnalytics::getInstance()->onDownloadInternalAd(_placementId, _ads[index].adsId);
    }
}

std::optional<AdResources> GorvanAd::resolve(int index) {
    const HouseAdEntry* ad = entryAt(index);
    if (!ad)
        return std::nullopt;
    const AdResources resources(ad->resource);
    if (isPending(*ad)) {
        if (!resources.exists())
            return std::nullopt;
        keepFolderName(index, resources);
    }
    return resources;
}

void GorvanAd::keepFolderName(int index, const AdResources& resources) {
    std::vector<HouseAdEntry> ads = _ads;
    ads[index].resource = resources.name();
    setAds(std::move(ads));
}

HouseAdResourceData GorvanAd::getAdResData(int index) {
    const auto resources = resolve(index);
    if (resources && resources->hasLayerFile())
        return resources->list();
    removeAdRes(index);
    return {};
}

IconSbxiPathData GorvanAd::getIconSbxiPath(int index) {
    const auto resources = resolve(index);
    if (resources && resources->hasIcon() && resources->hasLayerFile())
        return {resources->iconSheetPath(), resources->iconFilePath(), index};
    removeAdRes(index);
    return {};
}

void GorvanAd::removeAdRes(int index) {
    if (const auto resources = resolve(index))
        resources->remove();
}

void GorvanAd::updateIconSbxiPathArray() {
    _icons.clear();
    for (int index = 0; index < getAdMaxNum(); ++index) {
        const IconSbxiPathData icon = getIconSbxiPath(index);
        if (icon.index == index && std::ranges::count(_icons, icon.sbxiPath, &IconSbxiPathData::sbxiPath) == 0)
            _icons.push_back(icon);
    }
}

bool GorvanAd::hasAnyLayerFile() const {
    const std::lock_guard lock(_adsMutex);
    return std::ranges::any_of(_ads, [](const HouseAdEntry& ad) { return AdResources(ad.resource).hasLayerFile(); });
}

std::string GorvanAd::getAdPlacementIdByMapIndex(int index) const {
    const HouseAdEntry* ad = entryAt(index);
    return ad ? ad->adsId : "0";
}

std::string GorvanAd::getAdPlacementIdSavedAll() const {
    std::string ids;
    for (const HouseAdEntry& ad : _ads)
        ids += ',' + ad.adsId;
    return ids.empty() ? "0" : ids;
}

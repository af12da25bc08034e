#pragma once

#include "engine/base/Json.h"

#include <mutex>
#include <optional>
#include <string>
#include <vector>

class AdResources;

struct HouseAdEntry {
    /// The package name of the promoted app.
    std::string productId;
    std::string adsId;
    /// The URL of the archive until that is unpacked, and then the name of the folder.
    std::string resource;
};

/// Null, or the array that `AdResources::list` gives.
using HouseAdResourceData = engine::Json;

struct IconSbxiPathData {
    static constexpr int kNoIndex = -1;

    std::string plistPath;
    std::string sbxiPath;
    int index = kNoIndex;
};

/// One slot in which the game promotes our other apps: its list of ads, their downloads, and the reports of shows and
/// clicks. While the gateway's host is not set, it has no ads. A placement lives as long as the process, since replies
/// come back to it.
class GorvanAd {
public:
    explicit GorvanAd(std::string placementId);
    virtual ~GorvanAd();
    GorvanAd(const GorvanAd&) = delete;

    void requestAdArray(std::string deviceId);
    /// The same with the stored device id; nothing without one.
    void requestIfDeviceIsKnown();
    void startDownloadTask();

    // Each looks at the disk anew, and removes a folder that lacks what it needs.
    HouseAdResourceData getAdResData(int index);
    IconSbxiPathData getIconSbxiPath(int index);
    void updateIconSbxiPathArray();
    /// Each icon once.
    std::vector<IconSbxiPathData> getIconSbxiPathArray() const { return _icons; }
    /// For an ad whose files are there and cannot be read: the next list has them fetched anew.
    void removeAdRes(int index);
    /// Changes nothing, and so may be asked on any thread.
    bool hasAnyLayerFile() const;

    void showAd(int index) const;
    /// Also opens the app's page in the store.
    void clickAd(int index) const;
    virtual void closeAd() {}

    /// Every ad counts twice.
    int getAdMaxNum() const { return static_cast<int>(_ads.size()); }
    /// The one after it, round the list.
    int indexAfter(int index) const { return index + 1 < getAdMaxNum() ? index + 1 : 0; }
    const std::string& getAdPlacementId() const { return _placementId; }
    /// The ad's id; "0" outside the list.
    std::string getAdPlacementIdByMapIndex(int index) const;

    // What the gateways are sent.
    static std::string getRequestAdUrl(const std::string& placementId, const std::string& screen,
                                       const std::string& deviceId);
    static std::string getShowAdUrl(const std::string& placementId, const std::string& deviceId,
                                    const std::string& adsId);
    static std::string getClickAdUrl(const std::string& placementId, const std::string& deviceId,
                                     const std::string& adsId);
    static std::string getClickAdUrl_s2s(const std::string& productId, const std::string& placementId,
                                         const std::string& deviceId, const std::string& adsId);

    // For callers outside this repository.
    /// The ids of all, each behind a comma; "0" without any.
    std::string getAdPlacementIdSavedAll() const;

private:
    const HouseAdEntry* entryAt(int index) const;
    void onAdArray(const std::string& reply);
    std::vector<HouseAdEntry> readOffers(const engine::Json& offers) const;
    /// Takes them from the disk, except for those that a placement still offers or that are on screen.
    static void removeFilesOf(const std::vector<HouseAdEntry>& formerAds);
    void onDownload(int index, const std::string& result);
    /// The entry's files once they have a folder, whose name it then keeps in place of the URL.
    std::optional<AdResources> resolve(int index);
    void keepFolderName(int index, const AdResources& resources);
    void setAds(std::vector<HouseAdEntry> ads);

    const std::string _placementId;
    std::string _deviceId;
    std::vector<HouseAdEntry> _ads;
    /// Held to change the list, and to read it off the main thread.
    mutable std::mutex _adsMutex;
    std::vector<IconSbxiPathData> _icons;
};

#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <functional>
#include <optional>

namespace engine {
class Downloader;
struct DownloadTask;
} // namespace engine

namespace ad {

/// What dynamic pricing reads from the folder "dynamic_ad" and keeps across runs. A downloaded file wins over the
/// packaged one. Main thread only.
class StrategyConfigUtils : public gorvan::Singleton<StrategyConfigUtils> {
public:
    /// What the floor model knows of a pool in the user's country.
    struct RCParameters {
        /// The price of a request without a floor.
        float ecpmUnset = 0;
        float ecpmAvg = 1526.0057373046875F;
        int countryIndex = 30;
    };

    StrategyConfigUtils();
    ~StrategyConfigUtils();

    /// Reads the price lists, and the parameters that the configured algorithm needs.
    void initConfigFile();
    /// Forgets the parameters; the algorithms take theirs when they are made.
    void dropConfigCache();
    static std::string getConfigPath(const std::string& name);
    static std::string getModelFileName(AdShowType format, const std::string& poolName);
    bool isAlgoRCAvailable() const;

    // A pool without an entry gets that of "admob".
    /// The price of each layer, ascending.
    const std::vector<float>& getPriceVector(const std::string& poolName) const;
    engine::Json getAlgoDCParas(const std::string& poolName, AdShowType format) const;
    RCParameters getAlgoRCParas(const std::string& poolName, AdShowType format) const;
    /// 0 for an unknown pool or layer.
    float getPrice(const std::string& poolName, int index) const;
    static bool isUserAllowATT();

    /// Of the last complete download, or else of the packaged files.
    static int getModelConfigVersion();
    static void setModelConfigVersion(int version);
    /// Of the models that are loaded.
    static int getModelCurVersion() { return _curModelVersion; }
    static void updateModelCurVersion() { _curModelVersion = getModelConfigVersion(); }

    /// Whether the archive with that checksum has been downloaded; it is unpacked once more.
    bool isDownLoadConfigExisting(const std::string& md5) const;
    /// Gives a running download up, whose callback is then never called. No file changes unless all can.
    void startDownloadRCConfigFile(const std::string& url, const std::string& md5, std::function<void(bool)> done);

    /// Keeps the highest layer that a pass of the format has ever planned.
    void updateMaxFloor(AdShowType format, int floor);

    // A session begins with each run, and after half an hour away.
    static void onPause();
    static void onResume();
    static inline int _sessionNum = 0;
    /// Whether one has begun since the start of the run.
    static inline bool _isNewSession = false;

    // For callers outside this repository.
    int getMaxFloor(AdShowType format) const;

private:
    static bool _isFileExist(const std::string& name);
    static bool _verifyFile(const std::string& path, const std::string& md5);
    static bool _unzipFile(const std::string& zipPath);
    void finishDownload(const engine::DownloadTask& task, bool arrived);

    /// In seconds of the run.
    static inline std::optional<int> _lastPauseTimeStamp;
    static inline int _curModelVersion = 0;

    std::map<std::string, std::vector<float>> _prices;
    engine::Json _dcParameters;
    engine::Json _rcParameters;
    std::map<AdShowType, int> _maxShowTypeOutputFloor;
    std::unique_ptr<engine::Downloader> _downloader;
    std::function<void(bool)> _onDownloaded;
};

} // namespace ad

#pragma once

#include "gorvan_sdk/GorVanClass/AdSource/AdSource.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace adsource {

/// What attribution remembers from run to run. Records come autoreleased and never null: unset when there is none.
class AdSourceData : public gorvan::Singleton<AdSourceData> {
public:
    /// The latest answer of that source.
    AdSource* getSource(AdSourceFromType type) const;
    void saveAdSource(const AdSource* source);
    /// The answer that counts.
    AdSource* getMaxPrioritySource() const;
    void saveMaxPrioritySource(const AdSource* source);

    bool isSourceRequestFinished(AdSourceFromType type) const;
    void setSourceReuestFinished(AdSourceFromType type);
    bool isIgnoreS2SRequestSent() const;
    void onIgnoreS2SRequestSent();
    /// Whether the server has the sources as they are now.
    bool isLogSynched() const;
    void setLogSynched(bool synched);

    // A short trace of the exchanges with the servers; when it is full, lines are dropped.
    void addAndSaveLog(const std::string& line);
    void addAndSaveLog(const std::string& key, const std::string& value);

    // For callers outside this repository.
    std::string getSourceLogString() const;
};

} // namespace adsource

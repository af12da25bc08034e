#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

#include <memory>
#include <set>

namespace ad {

/// One list of bans, by one of the three things that are known of a unit.
class AdStopPreloadMethod {
public:
    virtual ~AdStopPreloadMethod() = default;
    virtual bool isStopPreload(AdShowType format, AdType kind, const std::string& adId) const = 0;
};

class AdBanFixAdIdMethod : public AdStopPreloadMethod {
public:
    explicit AdBanFixAdIdMethod(const engine::Json& adIds);
    bool isStopPreload(AdShowType, AdType, const std::string& adId) const override { return _adIds.contains(adId); }

private:
    std::set<std::string> _adIds;
};

class AdBanFixAdTypeMethod : public AdStopPreloadMethod {
public:
    explicit AdBanFixAdTypeMethod(const engine::Json& names);
    bool isStopPreload(AdShowType, AdType kind, const std::string&) const override { return _kinds.contains(kind); }

private:
    std::set<AdType> _kinds;
};

class AdBanFixAdShowTypeMethod : public AdStopPreloadMethod {
public:
    explicit AdBanFixAdShowTypeMethod(const engine::Json& names);
    bool isStopPreload(AdShowType format, AdType, const std::string&) const override {
        return _formats.contains(format);
    }

private:
    std::set<AdShowType> _formats;
};

/// A rule set's "StopPreload": bans on ad ids, kinds and whole formats.
class AdStopPreloadAction {
public:
    explicit AdStopPreloadAction(const engine::Json& config);

    bool isStopPreload(AdShowType format, AdType kind, const std::string& adId) const;

private:
    std::vector<std::unique_ptr<AdStopPreloadMethod>> _methods;
};

} // namespace ad

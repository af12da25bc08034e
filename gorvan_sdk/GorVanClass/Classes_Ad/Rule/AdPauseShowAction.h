#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <memory>
#include <set>

namespace ad {

/// A way to pause shows. Both of these hold alike on every page.
class AdPauseShowMethod {
public:
    virtual ~AdPauseShowMethod() = default;
    virtual bool isShowPaused(AdShowType format, const std::string& page) const = 0;
};

/// A rest after each interstitial. It never pauses another format, whatever it lists.
class AdPauseShowTypeFixTimeMethod : public AdPauseShowMethod {
public:
    explicit AdPauseShowTypeFixTimeMethod(const engine::Json& config);
    bool isShowPaused(AdShowType format, const std::string& page) const override;

private:
    std::set<AdShowType> _formats;
    std::int64_t _restMilliseconds;
};

/// Pauses its formats for as long as its action is active.
class AdPauseShowTypeNormalMethod : public AdPauseShowMethod {
public:
    explicit AdPauseShowTypeNormalMethod(const engine::Json& config);
    bool isShowPaused(AdShowType format, const std::string&) const override { return _formats.contains(format); }

private:
    std::set<AdShowType> _formats;
};

/// A rule set's "PauseShow". Where it names both methods, the rest wins.
class AdPauseShowAction {
public:
    explicit AdPauseShowAction(const engine::Json& config);

    bool isShowPaused(AdShowType format, const std::string& page) const {
        return _method && _method->isShowPaused(format, page);
    }

private:
    std::unique_ptr<AdPauseShowMethod> _method;
};

} // namespace ad

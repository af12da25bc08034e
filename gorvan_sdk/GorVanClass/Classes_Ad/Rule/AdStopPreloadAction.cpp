#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdStopPreloadAction.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"

namespace ad {

AdStopPreloadAction::AdStopPreloadAction(const engine::Json& config)
    : _formats(ConfigCheck("AdBanFixAdShowTypeMethod").formats(config["adShowType"].asArray(), "ad show type")) {
    for (const engine::Json& adId : config["adId"].asArray())
        _adIds.insert(adId.asString());
    for (const engine::Json& name : config["adType"].asArray())
        if (const auto kind = ConfigCheck("AdBanFixAdTypeMethod").known(findAdType(name.asString()), "ad type"))
            _kinds.insert(*kind);
}

} // namespace ad

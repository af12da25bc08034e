#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdPauseShowAction.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdGlobalData.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"

namespace ad {

AdPauseShowAction::AdPauseShowAction(const engine::Json& config) {
    if (const engine::Json& rest = config["pause_show_type_fix_time"]; rest.isObject()) {
        const ConfigCheck check("AdPauseFixPageMethod");
        _formats = ConfigCheck("AdPauseFixShowTypeMethod").formats(check.list(rest, "showTypes"), "ad show type");
        _restMilliseconds = std::int64_t{check.number(rest, "duration_seconds", "duration").asInt()} * 1000;
    } else if (const engine::Json& pause = config["pause_show_type_normal"]; pause.isObject()) {
        const engine::Json::Array& names = ConfigCheck("AdPauseNormalPageMethod").list(pause, "showTypes");
        _formats = ConfigCheck("AdPauseNormalShowTypeMethod").formats(names, "ad show type");
    }
}

bool AdPauseShowAction::isShowPaused(AdShowType format) const {
    if (!_formats.contains(format))
        return false;
    if (!_restMilliseconds)
        return true;
    const std::int64_t shown = AdGlobalData::getInstance()->getLastInterstitialShowTimeMs();
    return format == AdShowType::Interstitial && shown > 0 &&
           engine::Clock::wallMilliseconds() - shown < *_restMilliseconds;
}

} // namespace ad

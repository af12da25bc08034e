/*
 * Decides whether a format may be shown just now, by one of two methods picked from the config.
 * One compares the time since the last interstitial with a configured rest; the other goes by its
 * list of formats alone. With neither key present no method is held, and nothing is paused.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdPauseShowAction.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdGlobalData.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/ConfigCheck.h"

using engine::Json;

namespace ad {

AdPauseShowTypeFixTimeMethod::AdPauseShowTypeFixTimeMethod(const Json& config) {
    const ConfigCheck check("AdPauseFixPageMethod");
    _formats = ConfigCheck("AdPauseFixShowTypeMethod").formats(check.list(config, "showTypes"), "ad show type");
    // Widened before multiplying: 3,000,000 seconds make 3,000,000,000 milliseconds, more than 32
    // bits hold.
    _restMilliseconds = std::int64_t{check.number(config, "duration_seconds", "duration").asInt()} * 1000;
}

bool AdPauseShowTypeFixTimeMethod::isShowPaused(AdShowType format, const std::string&) const {
    // Without an earlier interstitial the fallback equals the limit, which is not less than
    // itself, so nothing is paused.
    return format == AdShowType::Interstitial && _formats.contains(format) &&
           AdGlobalData::getInstance()->lastInterstitial().millisecondsAgo().value_or(_restMilliseconds) <
               _restMilliseconds;
}

AdPauseShowTypeNormalMethod::AdPauseShowTypeNormalMethod(const Json& config) {
    const ConfigCheck check("AdPauseNormalPageMethod");
    _formats = ConfigCheck("AdPauseNormalShowTypeMethod").formats(check.list(config, "showTypes"), "ad show type");
}

AdPauseShowAction::AdPauseShowAction(const Json& config) {
    if (const Json& rest = config["pause_show_type_fix_time"]; rest.isObject())
        _method = std::make_unique<AdPauseShowTypeFixTimeMethod>(rest);
    else if (const Json& pause = config["pause_show_type_normal"]; pause.isObject())
        _method = std::make_unique<AdPauseShowTypeNormalMethod>(pause);
}

} // namespace ad

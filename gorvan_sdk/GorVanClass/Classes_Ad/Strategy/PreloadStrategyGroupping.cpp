/*
 * Works through a list of keys fixed at the start of the pass. `start` takes the ids from the
 * rules and converts them to keys, a failure moves `_index` to the next key, and a fill or the
 * last failure calls `finish`, which closes the pass and reports it.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/PreloadStrategyGroupping.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdSetPieceAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdUserGroupAction.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"

#include <utility>

using namespace ad;

void PreloadStrategyGroupping::start(float) {
    _report.startTiming();
    AdRule* rules = AdRule::getInstance();
    rules->updateGroup();
    const AdSetPieceResult setPiece = rules->getSetPieceResult(_format);
    _adIds = setPiece.isValid ? setPiece.adIds : rules->getUserGroupAdIdList(_format);
    _plannedKeys = _convertAdIdsToAdKeys(_adIds);
    _index = 0;
    _hasNext = !_plannedKeys.empty();
}

PreloadStrategy::AdKeys PreloadStrategyGroupping::_convertAdIdsToAdKeys(const std::vector<std::string>& adIds) const {
    AdKeys keys;
    // Id 3 gives layer 2; an unreadable id counts as 0, gives -1 and fails `isLayer`.
    for (const std::string& adId : adIds)
        if (const int layer = parseLayer(adId).value_or(0) - 1; isLayer(layer))
            keys.push_back(keyOf(layer));
    return keys;
}

std::string PreloadStrategyGroupping::getCurrentAdKey() {
    const bool isPlanned = _index < _plannedKeys.size();
    QZASSERT(isPlanned, "PreloadStrategyGroupping::getCurrentAdKey index out of range");
    // An empty plan leaves nothing to index, so the key of layer 0 is given.
    return isPlanned ? _plannedKeys[_index] : keyOf(0);
}

void PreloadStrategyGroupping::onAdPreloadFailed(const std::string&) {
    // `_index` stays on the last key when none follows, because `finish` reads the key at
    // `_index`.
    if (_index + 1 < _plannedKeys.size())
        ++_index;
    else
        finish(false);
}

void PreloadStrategyGroupping::finish(bool filled) {
    // Lets one report through per pass. It also keeps an empty plan, for which `_hasNext` is false
    // from the start, away from the indexing below.
    if (!std::exchange(_hasNext, false))
        return;
    auto* shows = GorvanAdStatistics::getInstance();
    const UserGroupConfig* group = AdRule::getInstance()->getUserGroupResult(_format);
    const float realEcpm = AdWorthUtils::getInstance()->getRealEcpmForAdKey(_plannedKeys[_index]);
    const PassReport::Properties properties{
        {"involved_layers", PassReport::joined({_adIds.data(), filled ? _index + 1 : _adIds.size()})},
        {"involved_ad_keys", PassReport::joined({_plannedKeys.data(), _index + 1})},
        {"top_three_max_ecpm", std::to_string(shows->getMaxPriceOfBeginAdShow(_format, 3))},
        {"history_max_ecpm", std::to_string(shows->getHistoryMaxPriceOfAdShow(_format))},
        {"user_group", group ? group->name : "null"},
        {"request_result", PassReport::result(filled)},
        {"active_day", std::to_string(shows->queryAdShowDays())},
        {"last_request_real_ecpm", std::to_string(realEcpm)},
    };
    _report.send("Ad_Request_Analytics_Grouping", _format, _poolName, properties);
}

/*
 * Builds the level and replay reports and posts them to the gateway. report joins the arrays of
 * describeLevel and describePlayer with optional device and record parts, and post adds the
 * package name and wraps the JSON in a body. The marks for what has been sent are set in the reply
 * callback, so a report without an acknowledgement leaves them for a later one. Replays take the
 * same post but pass no callback. Both kinds call getUpladReplayFirstTime, and whichever comes
 * first fixes its day.
 */
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Net/GorvanNet.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GatewayBody.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/PlatformLong.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using engine::Json;

namespace {

constexpr int kLevelAct = 203;
constexpr int kReplayAct = 301;

const gorvan::PlatformLong kReplayFirstDay{"UploadReplayFirstTime"};

// The record is taken by value, because the package name is added to it before it is written out.
void post(NET_ACT route, int act, Json::Object record, GorvanNet::Callback onReply = {}) {
    record["p"] = GorvanPlatform::getPackageName();
    GorvanNet::getInstance()->post(route, gorvan::gatewayBody(act, Json(std::move(record)).dump()), std::move(onReply));
}

std::string compressed(const std::string& text) {
    // Empty text skips compression, so an empty replay goes out as an empty string.
    return text.empty() ? text : GorvanTool::getInstance()->compress(text);
}

Json::Array describeDevice() {
    const auto* user = GorvanUserData::getInstance();
    return {user->getAndroidVersion(), user->getDeviceName(), user->getDeviceResolution(),
            user->getCurrentLanguageCode(), user->getCountryCode()};
}

} // namespace

bool GorvanLevelStatistics::isSampled() {
    return GorvanFile::getInstance()->getLevelStatisticsUserState() >= 1;
}

// The gateway takes the fails, clicks and quits for those of the level before. It goes by the values' places, so a
// place without a value holds a 0.
Json::Array GorvanLevelStatistics::describeLevel(const Event& event, int seconds) const {
    const auto* file = GorvanFile::getInstance();
    const int state = static_cast<int>(event.state);
    // For level 12 the counts below are those of level 11. Fails and quits are capped, so three
    // fails go out as 1. Clicks keep their number, and two of them not yet sent give 2 followed by
    // the flag 1.
    const int before = event.level - 1;
    const int clicks = file->getLevelAdClick(before);
    Json::Array values{event.level,
                       GorvanPlatform::getAppVersion(),
                       event.levelType,
                       state,
                       file->getFirstLevelState(event.levelType, event.level, state) ? 1 : 0,
                       seconds,
                       GorvanTool::getIntervalSecForFirstLaunch(),
                       event.shots,
                       event.score,
                       event.stars,
                       event.skill,
                       event.totalSkill,
                       std::min(file->getLevelFailNum(before), 1),
                       clicks,
                       clicks >= 1 && file->getLevelAdClickSend(before) == 0 ? 1 : 0,
                       0,
                       std::min(file->getLevelQuitNum(before), 1),
                       0,
                       0,
                       0};
    // The 20 values above put the spares at places 21 to 30; one more value above would shift them
    // all.
    values.insert(values.end(), _levelSpares.begin(), _levelSpares.end());
    return values;
}

Json::Array GorvanLevelStatistics::describePlayer(const Event& event) const {
    auto* file = GorvanFile::getInstance();
    Json::Array values{file->getRandomUUID(),
                       file->getMaxLevel(),
                       file->getTotalAdShowNum(),
                       file->getTotalInterstitialAdClickNum(),
                       event.totalSkill,
                       GorvanPlatform::getAppVersion(),
                       GorvanTool::getIntervalSecForFirstLaunch(),
                       0,
                       file->getTotalBannerAdClickNum(),
                       file->getTotalInterstitialAdValidClickNum(),
                       file->getTotalInterstitialAdValidClickNum_admob(),
                       file->getTotalInterstitialAdValidClickNum_facebook(),
                       file->getTotalInterstitialAdClickNum_admob()};
    // After 13 values the six spares take places 14 to 19, and the five below bring the array to
    // 24.
    values.insert(values.end(), _playerSpares.begin(), _playerSpares.end());
    values.insert(values.end(), {getUpladReplayFirstTime(), event.levelType, file->getFirstVersionCode(),
                                 file->getTotalInterstitialAdClickNum_facebook(), 0});
    return values;
}

void GorvanLevelStatistics::report(const Event& event, int seconds) const {
    auto* file = GorvanFile::getInstance();
    Json::Object record{{"f", describeLevel(event, seconds)}, {"g", describePlayer(event)}, {"rl", event.level}};
    // Device data goes along until a report is acknowledged, so several reports can carry it while
    // replies are outstanding.
    if (!file->isDeviceInfoSendFinished_levelStatistics())
        record["h"] = describeDevice();
    if (!event.record.empty() && !file->isSendScreenRecordFinished(event.level))
        record["r"] = compressed(event.record);

    // The reply can come after the event is gone, so the lambda copies three of its fields and
    // holds no reference to it.
    post(NET_ACT::LevelRecord, kLevelAct, std::move(record),
         [file, levelType = event.levelType, level = event.level, state = event.state](const std::string& reply) {
             // Without an acknowledgement nothing is marked. With one for level 12, the click
             // count of level 11 goes back to 0, so the same clicks are not reported again.
             if (!gorvan::isAcknowledged(reply))
                 return;
             file->setFirstLevelState(levelType, level, static_cast<int>(state));
             file->setLevelAdClickSendFinished(level - 1);
             file->setLevelAdClick(level - 1, 0);
             file->setDeviceInfoSendFinish_levelStatistics(true);
         });
}

void GorvanLevelStatistics::statistics_uploadReplay(int first, int second, REPLAY_STATE state,
                                                    const std::string& replay, const std::array<int, 8>& values) {
    if (!isSampled())
        return;
    // The gateway expects the first two values the other way round.
    Json::Array info{getUpladReplayFirstTime(),
                     GorvanFile::getInstance()->getRandomUUID(),
                     GorvanPlatform::getAppVersion(),
                     first,
                     second,
                     static_cast<int>(state),
                     values[1],
                     values[0]};
    // The eight values end up in the order 1, 0, then 2 to 7; the first two are already placed
    // above.
    info.insert(info.end(), values.begin() + 2, values.end());
    post(NET_ACT::Replay, kReplayAct, {{"p_i", std::move(info)}, {"r", compressed(replay)}});
}

std::int64_t GorvanLevelStatistics::getUpladReplayFirstTime() const {
    // A 0 means that no day has been stored yet. Once one is stored, later calls give the same
    // midnight, whatever the day.
    if (kReplayFirstDay.get() == 0)
        kReplayFirstDay.set(static_cast<int>(gorvan::LocalDay::today().firstSecond()));
    return kReplayFirstDay.get();
}

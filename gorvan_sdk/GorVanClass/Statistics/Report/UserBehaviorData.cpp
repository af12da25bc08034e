/*
 * Turns the notes gathered during play into three encrypted records: on the user, on the start of
 * the game and on a play of a level. All pass through `send`, which adds the creation time, the
 * user's id and the package name. They go out only while the feature is on and the level type is
 * the reported one. Sending clears none of the notes, so the reset methods have to be called
 * between levels and shots.
 */
#include "gorvan_sdk/GorVanClass/Statistics/Report/UserBehaviorData.h"

#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Net/GorvanNet.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/NumberList.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using engine::Json;
using gorvan::numberlist::join;

namespace {

constexpr int kLastReportedLevel = 10;

void send(NET_ACT act, int createTime, Json::Object record, GorvanNet::Callback onReply = {}) {
    record.insert({{"createTime", createTime},
                   {"uuid", GorvanFile::getInstance()->getRandomUUID()},
                   {"packname", GorvanPlatform::getPackageName()}});
    GorvanNet::getInstance()->sendHttp(act, GorvanTool::getInstance()->encrypt(Json(record).dump()) + "&test=1",
                                       std::move(onReply));
}

/// 1 for a user who came back on the UTC day after their first; settled by the first report of any later day.
int twoDayLogin() {
    constexpr int kUnsettled = -2;
    auto* file = GorvanFile::getInstance();
    if (file->getIs2DayLoginUser() == kUnsettled) {
        const int day = GorvanTool::getIntervalDayForFirstLaunchUTC();
        // The first day leaves the answer open, so 0 is returned but not stored. A first report on
        // day 1 then stores 1, one on day 5 stores 0, and neither is changed here afterwards.
        if (day <= 0)
            return 0;
        file->setIs2DayLoginUser(day == 1);
    }
    return file->getIs2DayLoginUser();
}

} // namespace

bool UserBehaviorData::isOn() const {
    return GorvanSdk::getInstance()->isUserBehaviorData() && _levelType == kReportedLevelType;
}

void UserBehaviorData::sendUserInfo() {
    if (!isOn())
        return;
    auto* file = GorvanFile::getInstance();
    const auto* user = GorvanUserData::getInstance();
    Json::Object record{
        {"firstVersion", user->getFirstAppVersion()},
        {"usInfo",
         join({getTime(), user->getLoginGameNum(), GorvanTool::getIntervalSecForFirstLaunch(),
               user->getGameTotalTimeSec(), user->getLevelTotalTimeSec(), user->getMaxLevel(), twoDayLogin()})},
    };
    // Goes along with each record until one is acknowledged.
    if (!file->isDeviceInfoSendFinished())
        record["deviceInfo"] = user->getDeviceName() + ',' + user->getDeviceResolution() + ',' +
                               user->getAndroidVersion() + ',' + user->getCurrentLanguageCode() + ',' +
                               user->getCountryCode();
    send(NET_ACT::UserInfo, user->getFirstLaunchSec(), std::move(record), [file](const std::string& reply) {
        // The mark is checked again because the reply to another record may have set it meanwhile.
        if (gorvan::isAcknowledged(reply) && !file->isDeviceInfoSendFinished())
            file->setDeviceInfoSendFinish(true);
    });
}

void UserBehaviorData::sendGameOutInfo(bool arm) {
    const auto* user = GorvanUserData::getInstance();
    // With `arm`, the player's highest level must be 10 or lower. Without it, an earlier armed
    // call must have passed; that flag is not cleared again, so later calls without `arm` report
    // even past level 10.
    if (!isOn() || !(arm ? user->getMaxLevel() <= kLastReportedLevel : _reportsGameOut))
        return;
    _reportsGameOut = true;
    send(NET_ACT::GameOutInfo, user->getCurLoginGameTimeSec(),
         {{"loginId", user->getLoginGameNum()},
          {"loginInfo", join({_start.buttonMilliseconds, _start.clicksBefore, _start.skipPosition,
                              _start.skipMilliseconds, user->getCurPlayGameTimeSec()})}});
}

void UserBehaviorData::sendPlayLevelInfo() {
    const auto* user = GorvanUserData::getInstance();
    // An enter time of -1 also stops the record, since it would become the creation time.
    if (!isOn() || user->getCurLevel() > kLastReportedLevel || user->getCurEnterLevelTimeSec() == -1)
        return;
    const int level = user->getCurLevel();
    const int play = user->getPlayNumForLevel(level);
    // In the level's text the shots come first, closed by their end mark, and the five figures of
    // the level follow.
    send(NET_ACT::PlayLevelInfo, user->getCurEnterLevelTimeSec(),
         {{"lvId", level},
          {"playId", play},
          {"loginId", user->getLoginGameNum()},
          {"lvInfo", getLevelInfoForShootStep(level, play) +
                         join({_level.state, _level.seconds, _level.stars, _level.bubblesShot, _level.bubblesLeft})}});
}

void UserBehaviorData::setStartButtonTimeMsec(int milliseconds) {
    if (_start.buttonMilliseconds == kNotPressed)
        _start.buttonMilliseconds = milliseconds;
}

void UserBehaviorData::addClickNumBeforeStartButton() {
    // Once the first press has replaced the -1, later clicks are no longer counted.
    if (_start.buttonMilliseconds == kNotPressed)
        ++_start.clicksBefore;
}

void UserBehaviorData::setSkipStartAnimPosition(int position) {
    _start.skipPosition = position;
    _start.skipMilliseconds = GorvanTool::getInstance()->getIntervalTimeMsecForStart("ClickSkipAnimTime");
}

void UserBehaviorData::setCurAreaVec2(engine::Vec2 touched) {
    // `resetCurAreaVer2` must run first: it puts the minimum at 10000, so that touches at (300,
    // 500) and (200, 700) bring it down to (200, 500).
    _area.min = {std::min(_area.min.x, touched.x), std::min(_area.min.y, touched.y)};
    _area.max = {std::max(_area.max.x, touched.x), std::max(_area.max.y, touched.y)};
}

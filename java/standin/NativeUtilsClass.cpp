/*
 * Fills the method table with the static methods of one Java class, so that calls to them find an
 * answer. One list holds methods without an answer of their own, which do nothing and give 0,
 * false or null; the other holds those that return a set value or leave a log line. While the
 * second list is built, the time of the last start is read from the given store and replaced with
 * the present time.
 */
#include "engine/base/Clock.h"
#include "java/standin/JavaClasses.h"
#include "java/standin/Store.h"

namespace java::standin {
namespace {

/// The banners, social features and statistics of a phone: heard, and answered with nothing.
std::vector<MethodTable::Row> idleMethods() {
    // Name and signature together identify a method, so the two rows for onEvent_levelState are
    // separate overloads: one takes an int, the other a string.
    return {
        {"ShowMoreApp", "()V"},
        {"submitScore", "(II)V"},
        {"getFriendsByLeaderbord", "(I)V"},
        {"isShowVideoButton", "(Z)V"},
        {"ShowChartBoost", "(Ljava/lang/String;ILjava/lang/String;)V"},
        {"showPopularize", "(F)V"},
        {"isShowBannerAd", "(Z)V"},
        {"onEvent", "(Ljava/lang/String;)V"},
        {"onEvent_levelState", "(IZ)V"},
        {"onEvent_levelState", "(Ljava/lang/String;Z)V"},
        {"statisticsLevelForFirstAndNoUm", "(Ljava/lang/String;)V"},
        {"onEvent_startLevel", "(II)V"},
        {"onEvent_failLevel", "(IIIILjava/lang/String;)V"},
        {"onEvent_finishLevel", "(IIIIIIIILjava/lang/String;)V"},
        {"onEvent_quitLevel", "(IIIILjava/lang/String;)V"},
        {"GetUserIconName", "()Ljava/lang/String;"},
        {"GetUserIconPath", "()Ljava/lang/String;"},
        {"GetUserFriendNameListStr", "()Ljava/lang/String;"},
        {"showVideo", "()Z"},
        {"IsCloseTodayAd", "()Z"},
        {"isHasHeyzapVideoAd", "(Ljava/lang/String;)Z"},
        {"showHeyzapVideoAd", "(Ljava/lang/String;)V"},
        {"SetBannerOffsetForPosition", "(Ljava/lang/String;)V"},
        {"SetBannerOffsetForLastPosition", "()V"},
        {"CloseCurrentDayAd", "()V"},
        {"ShowAdDeclare", "()V"},
        {"ShowFaceBookShare", "()V"},
        {"FaceBookLogIn", "()V"},
        {"FacebookLogout", "()V"},
        {"SendRequestUserFriends", "()V"},
        {"ShowInviteFriends", "()V"},
        {"ShowUpdateVersionDialog", "()V"},
        {"SetIsTempVip", "(Z)V"},
        {"SetCurMaxLevel", "(I)V"},
        {"SetCurLevel", "(I)V"},
        {"callFacebookAdPos", "(IILjava/lang/String;)V"},
        {"IsHaveFaceBookAd", "(Ljava/lang/String;)Z"},
        {"isFacebookNativeAdLoaded", "(Ljava/lang/String;)Z"},
        {"isFacebookNativeRandomAd", "(Ljava/lang/String;)Z"},
        {"getFacebookGameAdContent", "(Ljava/lang/String;)Ljava/lang/String;"},
        {"CallFaceBookRewardAd", "(ILjava/lang/String;)V"},
        {"IsFaceBookRewardAdLoad", "(Ljava/lang/String;)Z"},
        {"getAppTestType", "()I"},
        {"SetIsGameMap", "(Z)V"},
        {"buglyLog", "(Ljava/lang/String;)V"},
    };
}

// Gives the whole days since the previous call and makes now the new starting point. It belongs in
// a start just once, as a second call would measure from the first. A stored 1000000 and a now of
// 1200000 give 200000 / 86400 = 2.
std::int64_t daysSinceLastStart(Store& own) {
    constexpr int kSecondsPerDay = 24 * 60 * 60;
    const std::int64_t now = engine::Clock::now();
    // This read has to come before the set below. With nothing stored it falls back to now, so a
    // first start counts as 0 days.
    const auto lastStart = own.number("lastStart", now);
    own.set("lastStart", now);
    // A clock that was set back gives a negative span, which counts as 0 days.
    return std::max<std::int64_t>(now - lastStart, 0) / kSecondsPerDay;
}

} // namespace

void defineNativeUtils(const Host& host, Store& own) {
    // The arguments of always() are evaluated here, so the day count is taken once and stays the
    // same however often the game asks.
    const std::vector<MethodTable::Row> answered = {
        {"ShowEvaluateGame", "()V", logs("The game asks to be rated")},
        {"ShowAdForPosition", "(Ljava/lang/String;)Z", always(true)},
        {"IsNetwork", "()Z", always(true)},
        {"IsMaxVersion", "()Z", always(true)},
        {"ShowOtherShare", "()V", logs("The game asks to be shared")},
        {"GetCacheDir", "()Ljava/lang/String;", always(host.dataFolder + "/cache")},
        {"getCurIntervalLoginDay", "()I", always(daysSinceLastStart(own))},
    };
    // The answered rows go in second: for a method in both lists, define would replace the idle
    // row with the answered one.
    for (const auto& rows : {idleMethods(), answered})
        MethodTable::getInstance()->define("org/utils/lib/NativeUtils", rows);
}

} // namespace java::standin

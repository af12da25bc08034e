#include "Classes/Tool/NativeUtils.h"

#include "tests/support/engine/LogCapture.h"
#include "tests/support/java/CallEach.h"
#include "tests/support/java/JavaSide.h"

#include <gmock/gmock.h>

using namespace testing;

TEST(NativeUtils, EveryCallButOneFindsItsOwnJavaMethod) {
    const support::JavaSide java;
    const support::LogCapture log;
    support::callEach(
        ShowEvaluateGame, ShowMoreApp, IsMaxVersion, ShowFaceBookShare, ShowOtherShare, ShowUpdateVersionDialog,
        submitScore, getFriendsByLeaderbord, GetUserIconName, GetUserIconPath, GetUserFriendNameListStr, FaceBookLogIn,
        FacebookLogout, SendRequestUserFriends, ShowInviteFriends, IsFacebookLogin, umEvent,
        statisticsLevelForFirstAndNoUm, onEvent_startLevel, onEvent_failLevel, onEvent_finishLevel, onEvent_quit,
        buglyLog, IsNetwork, SetIsTempVip, SetCurMaxLevel, SetCurLevel, GetCacheDir, getAppTestType, SetIsGameMap,
        getCurIntervalLoginDay, getDeviceType, isShowVideoButton, ShowInterstitialAd, ShowChartBoost, showPopularize,
        isShowBannerAd, ShowVideo, IsCloseTodayAd, ShowAdForPosition, isHasHeyzapVideoAd, showHeyzapVideoAd,
        SetBannerOffsetForPosition, SetBannerOffsetForLastPosition, CloseCurrentDayAd, ShowAdDeclare, callFacebookAdPos,
        IsHaveFaceBookAd, isFacebookNativeAdLoaded, isFacebookNativeRandomAd, getFacebookGameAdContent,
        CallFaceBookRewardAd, IsFaceBookRewardAdLoad, setApplovinOverPos, setApplovinQueueId);
    onEvent_levelState(1, true);
    onEvent_levelState("1", true);

    EXPECT_THAT(log.lines(), ElementsAre(HasSubstr("ShowInterstitialAd")));
    const auto called = java.calledMethods();
    EXPECT_THAT(std::set(called.begin(), called.end()), SizeIs(51));
}

TEST(NativeUtils, WithoutTheJavaClassNothingHoldsThePlayerUp) {
    support::JavaSide java;
    const support::LogCapture log;
    java.answer("IsNetwork", false);
    EXPECT_FALSE(IsNetwork());
    java.remove("org/utils/lib/NativeUtils");
    EXPECT_TRUE(IsNetwork() && IsMaxVersion() && ShowAdForPosition("15") && IsFaceBookRewardAdLoad(""));
    EXPECT_FALSE(IsHaveFaceBookAd("GameBackground"));
    EXPECT_EQ(GetCacheDir(), "");
}

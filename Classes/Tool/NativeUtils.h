#pragma once

#include <string>

// The calls into the app's Java utility class. Where the method is missing a call does nothing and answers false, 0 or
// the empty text; IsNetwork, IsMaxVersion, ShowAdForPosition and IsFaceBookRewardAdLoad answer true.

// Rating, sharing and updates.
void ShowEvaluateGame();
void ShowOtherShare();

// Analytics.
void umEvent(const std::string& name);
void statisticsLevelForFirstAndNoUm(const std::string& step);
void onEvent_startLevel(int levelType, int level);

// What the Java side knows, and what it wants to know of the game.
bool IsNetwork();
void SetIsTempVip(bool isVip);
std::string GetCacheDir();
void SetIsGameMap(bool isMap);
int getCurIntervalLoginDay();
int getDeviceType();

// Ads that the Java side shows by itself.
void showPopularize(float value);
bool ShowAdForPosition(const std::string& position);
void SetBannerOffsetForPosition(const std::string& position);
void SetBannerOffsetForLastPosition();
void CloseCurrentDayAd();
void ShowAdDeclare();
void callFacebookAdPos(int event, int index, const std::string& position);
bool IsHaveFaceBookAd(const std::string& position);
bool isFacebookNativeAdLoaded(const std::string& position);
bool isFacebookNativeRandomAd(const std::string& position);
std::string getFacebookGameAdContent(const std::string& position);

// For callers outside this repository.
void ShowMoreApp();
bool IsMaxVersion();
void ShowFaceBookShare();
void ShowUpdateVersionDialog();
void submitScore(int leaderboard, int score);
void getFriendsByLeaderbord(int leaderboard);
std::string GetUserIconName();
std::string GetUserIconPath();
std::string GetUserFriendNameListStr();
void FaceBookLogIn();
void FacebookLogout();
void SendRequestUserFriends();
void ShowInviteFriends();
bool IsFacebookLogin();
void onEvent_levelState(int level, bool won);
void onEvent_levelState(const std::string& level, bool won);
void onEvent_failLevel(int levelType, int level, int value1, int value2, const std::string& detail);
void onEvent_finishLevel(int levelType, int level, int value1, int value2, int value3, int value4, int value5,
                         int value6, const std::string& detail);
void onEvent_quit(int levelType, int level, int value1, int value2, const std::string& detail);
void buglyLog(const std::string& text);
void SetCurMaxLevel(int level);
void SetCurLevel(int level);
int getAppTestType();
void isShowVideoButton(bool show);
void ShowInterstitialAd(int kind, const std::string& position, int index, const std::string& detail);
void ShowChartBoost(const std::string& position, int index, const std::string& detail);
void isShowBannerAd(bool show);
bool ShowVideo();
bool IsCloseTodayAd();
bool isHasHeyzapVideoAd(const std::string& position);
void showHeyzapVideoAd(const std::string& position);
void CallFaceBookRewardAd(int event, const std::string& position);
bool IsFaceBookRewardAdLoad(const std::string& position);
void setApplovinOverPos(const std::string& position);
void setApplovinQueueId(int id);

/*
 * Passes the game's requests for sharing, analytics, accounts and ads on to one Java class and
 * brings its answers back as C++ values. The functions keep no state of their own. Nearly all of
 * them go through the constant `kJava`: `run` where nothing comes back, `ask` where a missing
 * method may read as false, 0 or empty text, and `askOr` where the fallback is spelled out. Method
 * names are strings looked up at run time, so the compiler does not notice when one stops matching
 * the Java side. A few functions return at once without calling Java.
 */
#include "Classes/Tool/NativeUtils.h"

#include "gorvan_sdk/GorVanClass/Platform/JavaClass.h"

namespace {

// JNI form of the class name, with slashes in place of the package's dots. It must match the Java
// class exactly, because every call through `kJava` depends on it.
constexpr gorvan::JavaClass kJava("org/utils/lib/NativeUtils");

} // namespace

void ShowEvaluateGame() {
    kJava.run("ShowEvaluateGame");
}

void ShowMoreApp() {
    kJava.run("ShowMoreApp");
}

bool IsMaxVersion() {
    return kJava.askOr(true, "IsMaxVersion");
}

void ShowFaceBookShare() {
    kJava.run("ShowFaceBookShare");
}

void ShowOtherShare() {
    kJava.run("ShowOtherShare");
}

void ShowUpdateVersionDialog() {
    kJava.run("ShowUpdateVersionDialog");
}

void submitScore(int leaderboard, int score) {
    kJava.run("submitScore", leaderboard, score);
}

void getFriendsByLeaderbord(int leaderboard) {
    kJava.run("getFriendsByLeaderbord", leaderboard);
}

// Empty text can mean a missing method as well as an empty answer, and the caller cannot tell the
// two apart.
std::string GetUserIconName() {
    return kJava.ask<std::string>("GetUserIconName");
}

std::string GetUserIconPath() {
    return kJava.ask<std::string>("GetUserIconPath");
}

std::string GetUserFriendNameListStr() {
    return kJava.ask<std::string>("GetUserFriendNameListStr");
}

void FaceBookLogIn() {
    kJava.run("FaceBookLogIn");
}

void FacebookLogout() {
    kJava.run("FacebookLogout");
}

void SendRequestUserFriends() {
    kJava.run("SendRequestUserFriends");
}

void ShowInviteFriends() {
    kJava.run("ShowInviteFriends");
}

// The Java method is called `onEvent`, so look for that name on the other side.
void umEvent(const std::string& name) {
    kJava.run("onEvent", name);
}

// Both overloads use the same Java name and differ in the type of the first argument:
// `onEvent_levelState(12, true)` sends an int, `onEvent_levelState("12", true)` a text.
void onEvent_levelState(int level, bool won) {
    kJava.run("onEvent_levelState", level, won);
}

void onEvent_levelState(const std::string& level, bool won) {
    kJava.run("onEvent_levelState", level, won);
}

void statisticsLevelForFirstAndNoUm(const std::string& step) {
    kJava.run("statisticsLevelForFirstAndNoUm", step);
}

void onEvent_startLevel(int levelType, int level) {
    kJava.run("onEvent_startLevel", levelType, level);
}

void onEvent_failLevel(int levelType, int level, int value1, int value2, const std::string& detail) {
    kJava.run("onEvent_failLevel", levelType, level, value1, value2, detail);
}

// Java gets nine arguments in this order: type, level, the six values, the detail. The first eight
// are all ints, so two swapped ones still compile.
void onEvent_finishLevel(int levelType, int level, int value1, int value2, int value3, int value4, int value5,
                         int value6, const std::string& detail) {
    kJava.run("onEvent_finishLevel", levelType, level, value1, value2, value3, value4, value5, value6, detail);
}

// Here too the names differ: Java knows this event as `onEvent_quitLevel`.
void onEvent_quit(int levelType, int level, int value1, int value2, const std::string& detail) {
    kJava.run("onEvent_quitLevel", levelType, level, value1, value2, detail);
}

void buglyLog(const std::string& text) {
    kJava.run("buglyLog", text);
}

bool IsNetwork() {
    // With `ask<bool>` a missing method would read as no network; the explicit fallback makes it
    // read as connected.
    return kJava.askOr(true, "IsNetwork");
}

void SetIsTempVip(bool isVip) {
    kJava.run("SetIsTempVip", isVip);
}

void SetCurMaxLevel(int level) {
    kJava.run("SetCurMaxLevel", level);
}

void SetCurLevel(int level) {
    kJava.run("SetCurLevel", level);
}

std::string GetCacheDir() {
    return kJava.ask<std::string>("GetCacheDir");
}

// 0 is both a possible answer and the fallback for a missing method.
int getAppTestType() {
    return kJava.ask<int>("getAppTestType");
}

void SetIsGameMap(bool isMap) {
    kJava.run("SetIsGameMap", isMap);
}

int getCurIntervalLoginDay() {
    return kJava.ask<int>("getCurIntervalLoginDay");
}

void isShowVideoButton(bool show) {
    kJava.run("isShowVideoButton", show);
}

// No method has this signature, so the call ends at its lookup.
void ShowInterstitialAd(int /*kind*/, const std::string& position, int index, const std::string& detail) {
    java::callStaticVoid(kJava.name(), "ShowInterstitialAd", "(Ljava/lang/String;I;Ljava/lang/String;)V", position,
                         index, detail);
}

void ShowChartBoost(const std::string& position, int index, const std::string& detail) {
    kJava.run("ShowChartBoost", position, index, detail);
}

void showPopularize(float value) {
    kJava.run("showPopularize", value);
}

void isShowBannerAd(bool show) {
    kJava.run("isShowBannerAd", show);
}

// The Java name begins with a small letter, and JNI lookups are case-sensitive.
bool ShowVideo() {
    return kJava.ask<bool>("showVideo");
}

bool IsCloseTodayAd() {
    return kJava.ask<bool>("IsCloseTodayAd");
}

bool ShowAdForPosition(const std::string& position) {
    return kJava.askOr(true, "ShowAdForPosition", position);
}

bool isHasHeyzapVideoAd(const std::string& position) {
    return kJava.ask<bool>("isHasHeyzapVideoAd", position);
}

void showHeyzapVideoAd(const std::string& position) {
    kJava.run("showHeyzapVideoAd", position);
}

void SetBannerOffsetForPosition(const std::string& position) {
    kJava.run("SetBannerOffsetForPosition", position);
}

void SetBannerOffsetForLastPosition() {
    kJava.run("SetBannerOffsetForLastPosition");
}

void CloseCurrentDayAd() {
    kJava.run("CloseCurrentDayAd");
}

void ShowAdDeclare() {
    kJava.run("ShowAdDeclare");
}

void callFacebookAdPos(int event, int index, const std::string& position) {
    kJava.run("callFacebookAdPos", event, index, position);
}

bool IsHaveFaceBookAd(const std::string& position) {
    return kJava.ask<bool>("IsHaveFaceBookAd", position);
}

bool isFacebookNativeAdLoaded(const std::string& position) {
    return kJava.ask<bool>("isFacebookNativeAdLoaded", position);
}

bool isFacebookNativeRandomAd(const std::string& position) {
    return kJava.ask<bool>("isFacebookNativeRandomAd", position);
}

std::string getFacebookGameAdContent(const std::string& position) {
    return kJava.ask<std::string>("getFacebookGameAdContent", position);
}

void CallFaceBookRewardAd(int event, const std::string& position) {
    kJava.run("CallFaceBookRewardAd", event, position);
}

// Falls back to true, whereas `IsHaveFaceBookAd` and `isFacebookNativeAdLoaded` fall back to
// false.
bool IsFaceBookRewardAdLoad(const std::string& position) {
    return kJava.askOr(true, "IsFaceBookRewardAdLoad", position);
}

// A fixed answer: `FaceBookLogIn` and `FacebookLogout` do not change it.
bool IsFacebookLogin() {
    return false;
}

int getDeviceType() {
    return 0;
}

void setApplovinOverPos(const std::string&) {}

void setApplovinQueueId(int) {}

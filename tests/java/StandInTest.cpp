/*
 * Checks the simulated Java side of the game: stored values, dialogs, snapshots, file access and
 * vibration. Requests that have an answer do not give it at once but post a call to one of the
 * natives defined here, which notes its arguments in a shared list. answers() runs the posted
 * calls and empties that list, so tests compare whole sequences in order. The clock is fixed,
 * which makes times in the results exact.
 */
#include "engine/base/Clock.h"
#include "engine/base/MainThread.h"
#include "engine/base/Vibrator.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "java/Call.h"
#include "java/Jni.h"
#include "tests/support/java/JavaSide.h"

#include <gmock/gmock.h>

#include <climits>
#include <utility>

using namespace engine;
using namespace java;
using testing::ElementsAre;

namespace {

std::vector<Arguments> heard;

void hear(Arguments arguments) {
    // The natives are expected to be called away from the main thread, so whatever they do in a
    // game has to allow for that.
    EXPECT_FALSE(isMainThread());
    heard.push_back(std::move(arguments));
}

std::vector<Arguments> answers() {
    // Anything already in the list was delivered before the posted functions ran, and so from
    // inside the request itself.
    EXPECT_TRUE(heard.empty()) << "an answer came from inside the call";
    runPostedFunctions();
    return std::exchange(heard, {});
}

JavaValue call(const char* name, const Arguments& arguments = {}) {
    const auto* method = MethodTable::getInstance()->findFirst(name);
    return invoke(method->className.c_str(), name, method->signatureText.c_str(), arguments).value();
}

struct StandIn : testing::Test {
    // Declared before the Java side, so that the clock is already fixed when that is built and
    // takes its install time.
    struct FixedClock {
        FixedClock() { Clock::fix(1'000'000); }
    } clock;
    support::JavaSide java;
};

} // namespace

// This program links no game, so these stand where its natives would.
extern "C" {

JNIEXPORT void Java_common_CallNative_nativeDialogCallBack(JNIEnv*, jclass, jint button) {
    hear({button});
}

JNIEXPORT void Java_common_CallNative_nativeGameServiceLoginStatus(JNIEnv*, jclass, jboolean success, jstring) {
    hear({success != 0});
}

JNIEXPORT void Java_common_CallNative_nativeSaveSnapshotResult(JNIEnv* env, jclass, jboolean success, jstring,
                                                               jlong savedTime, jboolean conflict, jbyteArray data,
                                                               jstring description, jlong progress, jlong modified,
                                                               jlong played) {
    // On a conflict the arguments describe the snapshot that is already stored, so its contents
    // are noted; otherwise the time of saving is enough.
    if (conflict)
        hear({success != 0, *toBytes(env, data), toString(env, description), progress, modified, played});
    else
        hear({success != 0, savedTime});
}

JNIEXPORT void Java_common_CallNative_nativeLoadSnapshotResult(JNIEnv* env, jclass, jboolean success, jstring message,
                                                               jstring, jstring, jlong progress, jlong,
                                                               jbyteArray data) {
    hear({success != 0, toString(env, message), progress, *toBytes(env, data)});
}
}

TEST_F(StandIn, ValuesAndIdentitySurviveARestart) {
    call("setIntForKey", {"count", -12});
    call("setStringForKey", {"text", "34"});
    call("setBoolForKey", {"flag", true});
    const auto id = call("getLocalSharedDeviceId");
    EXPECT_EQ(id.as<std::string>().size(), 36u);
    EXPECT_EQ(call("getCurIntervalLoginDay"), JavaValue(0));

    // Elapsed days are counted and the half is dropped, giving 2. Counting dates would differ:
    // 1,000,000 seconds are 11.57 days and the shift leads to 14.07, so three midnights in UTC
    // have passed.
    Clock::shiftWall(2.5 * 24 * 60 * 60);
    java.restart();
    EXPECT_EQ(call("getStringForKey", {"count"}), JavaValue("-12"));
    EXPECT_EQ(call("getLongForKey", {"text"}), JavaValue(34));
    EXPECT_EQ(call("getBoolForKey", {"flag"}), JavaValue(true));
    EXPECT_EQ(call("getIntForKey", {"never", 9}), JavaValue(9));
    EXPECT_EQ(call("getLocalSharedDeviceId"), id);
    EXPECT_EQ(call("getInstallTime"), JavaValue(1e6));
    EXPECT_EQ(call("getCurIntervalLoginDay"), JavaValue(2));
}

TEST_F(StandIn, CloudSyncFindsTheSettingsFileOutsideTheWritableFolder) {
    const auto* files = FileUtils::getInstance();
    const auto path = call("getUserDefaultFilePath").as<std::string>() + '/' + Settings::kFileName;
    EXPECT_FALSE(path.starts_with(files->getNativeWritablePath()));
    Settings::getInstance()->setInt("level", 3);
    EXPECT_EQ(call("prepareReloadUserDefault"), JavaValue(true));
    // Succeeds only if the file really is at that path. With it gone, the reload below has to
    // forget the level that was set in memory.
    EXPECT_TRUE(files->removeFile(path));
    call("wroteToUserDefaultFileSuccess");
    EXPECT_FALSE(Settings::getInstance()->contains("level"));
}

TEST_F(StandIn, RequestsAreAnsweredLaterAndInOrderButAnAssertionNever) {
    const JavaValue buttons = JavaValue::Strings{"OK"};
    call("showDialog", {"Assertion failed!", "something", buttons});
    // Queued between the two dialogs to show the order. The assertion dialog came first, so an
    // answer to it would stand before the 7.
    callNativeLater("nativeDialogCallBack", {7});
    call("showDialog", {"Hello", "something", buttons});
    EXPECT_THAT(answers(), ElementsAre(Arguments{7}, Arguments{0}));
    EXPECT_EQ(callNative("onSdkAdContinue", {"not exported here"}), std::nullopt);
}

TEST_F(StandIn, SnapshotsNeedALoginAndAStaleSaveIsAConflict) {
    const auto save = [](const char* method, int level, std::int64_t lastSync) {
        call(method, {"Auto", std::to_string(level), level, lastSync, 60'000, Bytes{0, std::uint8_t(level)}});
    };
    // The fixed clock of 1,000,000 seconds, in milliseconds.
    constexpr std::int64_t now = 1'000'000'000;
    // Without a login even a forced save fails and stores nothing, so the load after the login
    // finds no snapshot.
    save("forceSaveSnapshot", 1, 0);
    call("checkGameServiceLoginStatus");
    call("tryGameServiceLogin");
    call("loadDefaultSnapshot", {"Auto"});
    EXPECT_THAT(answers(), ElementsAre(Arguments{false, 0}, Arguments{false}, Arguments{true},
                                       Arguments{false, "no snapshot", 0, Bytes()}));

    // The clock stands still, so this is stored at now. A last sync of now - 1 is older than that
    // and gets level 5 back as a conflict. A last sync of now matches and is saved as now + 1, so
    // that times still grow. The forced save ignores its 0 and becomes now + 2.
    save("saveSnapshot", 5, 0);
    java.restart();
    save("saveSnapshot", 6, now - 1);
    save("saveSnapshot", 7, now);
    save("forceSaveSnapshot", 8, 0);
    call("loadDefaultSnapshot", {"Auto"});
    EXPECT_THAT(answers(),
                ElementsAre(Arguments{true, now}, Arguments{false, Bytes{0, 5}, "5", 5, now, 60'000},
                            Arguments{true, now + 1}, Arguments{true, now + 2}, Arguments{true, "", 8, Bytes{0, 8}}));
}

TEST_F(StandIn, ByteRangesComeOnlyFromInsideTheFile) {
    const auto path = java.dataFolder() + "/bake";
    // The length is given because of the zero bytes. The integers are little-endian and start at
    // offset 2: 1, then 2 + 1 * 256 = 258.
    FileUtils::getInstance()->writeFile(path, std::string("ab\1\0\0\0\2\1\0\0", 10));
    EXPECT_EQ(call("getLastTwoIntegers", {path}), JavaValue(JavaValue::Ints{1, 258}));
    EXPECT_EQ(call("loadData", {path, 1, 2}), JavaValue(Bytes{'b', 1}));
    // A range that leaves the file gives nothing at all, not a shortened piece: 9 + 2 ends one
    // byte past the ten. The last pair would overflow an int if its parts were added.
    for (const auto& [offset, length] : {std::pair(9, 2), {-1, 2}, {2, -1}, {INT_MAX, INT_MAX}})
        EXPECT_EQ(call("loadData", {path, offset, length}), JavaValue(Bytes()));
}

TEST_F(StandIn, TheVibratorReachesJavaOnlyWhileEnabled) {
    auto* vibrator = Vibrator::getInstance();
    vibrator->vibrate(10, 1);
    vibrator->setEnable(true);
    vibrator->vibrate(20, 2);
    vibrator->setEnable(false);
    EXPECT_THAT(java.calls("vibrate"), ElementsAre(Arguments{20, 2}));
}

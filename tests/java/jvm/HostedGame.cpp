// What an app adds to the library to host it on a phone, with a computer in the player's place.

#include "Classes/CloudSave/SaveProgressModule.h"
#include "Package.h"
#include "desktop/player/ComputerPlayer.h"
#include "engine/base/Clock.h"
#include "engine/base/Device.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "engine/scene/Application.h"
#include "java/Jni.h"
#include "tests/support/engine/Stage.h"

using namespace engine;

namespace {

// The step that the desktop helpers below are given to move the game on.
void tick() {
    support::tick();
}

} // namespace

extern "C" {

void vexel_android_app_init(JNIEnv* env);

JNIEXPORT jstring JNICALL Java_HostedGame_launch(JNIEnv* env, jclass, jstring assets) {
    // A fixed time and seed make runs of the game repeatable.
    Clock::fix(support::kSomeNoon);
    Random::fixSeed(1);
    auto* files = FileUtils::getInstance();
    const std::string folder = files->makeTemporaryFolder();
    files->setPackageFolder(java::toString(env, assets));
    // Folders, settings and package name are set before the game starts below, so its files go
    // into a fresh temporary folder.
    files->setNativeWritablePath(folder + "/files");
    Settings::getInstance()->open(folder + "/preferences");
    Device::current().packageName = app::kPackageName;

    vexel_android_app_init(env);
    Application::getInstance()->applicationDidFinishLaunching();
    Application::getInstance()->applicationDidBecomeActive();
    // Tells the Java side where the settings ended up, as the folder's name differs from run to
    // run.
    return java::newString(env, Settings::getInstance()->folder());
}

JNIEXPORT void JNICALL Java_HostedGame_signInToCloudSave(JNIEnv*, jclass) {
    SaveProgressModule::getInstance()->loginGoogle();
    // The answer to the login arrives later, so the game runs on for a second before control
    // returns to Java.
    desktop::tickFor(tick, 1);
}

JNIEXPORT void JNICALL Java_HostedGame_leave(JNIEnv*, jclass) {
    Application::getInstance()->applicationDidEnterBackground();
}

JNIEXPORT void JNICALL Java_HostedGame_comeBack(JNIEnv*, jclass) {
    // Entering the foreground comes before becoming active, whereas the launch needs just the
    // latter.
    Application::getInstance()->applicationWillEnterForeground();
    Application::getInstance()->applicationDidBecomeActive();
}

JNIEXPORT jboolean JNICALL Java_HostedGame_winsLevel(JNIEnv*, jclass, jint number) {
    desktop::enterLevel(tick, number);
    // Plays with a fixed seed of 1. The result is taken first, and the wait then leaves the game
    // with its closing dialog up when Java goes on.
    desktop::ComputerPlayer player(tick, desktop::ComputerPlayer::Style::Careful, 1);
    const bool won = player.playToEnd();
    player.waitForDialog();
    return won;
}

} // extern "C"

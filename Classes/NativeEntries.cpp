// What the Java side calls in the game: the start entry, and the native methods of org.utils.lib.NativeUtils.

#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/PromptBox/AdPromptController.h"
#include "Classes/GameApplication.h"
#include "Classes/VqPlantformController.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "java/Jni.h"

using namespace engine;

namespace {

/// Calls a singleton's member on the main thread, wherever Java calls from.
template <class Service, class... Parameters, class... Args>
void deliver(void (Service::*member)(Parameters...), Args... args) {
    // The lambda copies the member pointer and the arguments, so it does not depend on the JNI
    // call's stack if it runs after that call has returned. getInstance() sits inside it, so the
    // singleton too is looked up on the main thread. Parameters and Args are separate packs, so an
    // argument may differ in type from the member's parameter and is converted at the call. A
    // count of 3 from nativeAdPromptCount ends as
    // AdPromptController::getInstance()->adPromptCount(3).
    runOnMainThread([=] { (Service::getInstance()->*member)(args...); });
}

} // namespace

extern "C" {

// The name lacks the Java_ prefix, so the virtual machine does not bind this function to a Java
// method by name as it does the others.
JNIEXPORT void JNICALL vexel_android_app_init(JNIEnv*) {
    log::write(log::Level::Debug, "main", "vexel_android_app_init");
    new GameApplication; // The engine keeps it as the current application.
}

// onBackKeyPressed is called without an object, so it goes to the main thread directly and not
// through deliver, which would look up an instance.
JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_onBackKeyPressed(JNIEnv*, jclass) {
    runOnMainThread(GameApplication::onBackKeyPressed);
}

// The symbol spells package, class and method: this one is nativeShowAdPrompt of
// org.utils.lib.NativeUtils. Renaming either side alone breaks the binding, and the Java call then
// throws UnsatisfiedLinkError.
JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeShowAdPrompt(JNIEnv*, jclass) {
    deliver(&AdPromptController::open);
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeAdPromptCount(JNIEnv*, jclass, jint count) {
    deliver(&AdPromptController::adPromptCount, count);
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeMaxAdPromptNum(JNIEnv*, jclass, jint count) {
    deliver(&AdPromptController::maxAdPromptNum, count);
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeSetBtnCloseOffset(JNIEnv*, jclass, jint offset) {
    deliver(&MMapData::setBtnCloseOffset, offset);
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeSetGameLevelType(JNIEnv*, jclass, jint type) {
    deliver(&MapLevelController::setGameLevelType, type);
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeSetHertPowerType(JNIEnv*, jclass, jint type) {
    deliver(&VqPlantformController::setHertPowerType, type);
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeSetUnLockMapAnimType(JNIEnv*, jclass, jint type) {
    deliver(&VqPlantformController::setUnLockMapAnimType, type);
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeSetFbGameOverCount(JNIEnv*, jclass, jint count) {
    deliver(&VqPlantformController::setFbGameOverCount, count);
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeSetShootFeedBack(JNIEnv*, jclass, jint feedBack) {
    deliver(&VqPlantformController::setShootFeedBack, feedBack);
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeSetAdPosGameLaunchFinished(JNIEnv* env, jclass,
                                                                                       jstring text) {
    // The text is converted before deliver is entered, still on the calling thread. It has to be:
    // a JNIEnv is valid only on its own thread, and the jstring is a local reference that ends
    // when this method returns. Just the converted text travels to the main thread.
    deliver(&VqPlantformController::onAdGameLaunchCallBack, java::toString(env, text));
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeOnLoadingBackAds(JNIEnv*, jclass) {
    deliver(&VqPlantformController::onEnterForegroundAds);
}

JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeOnVideoFinishCallBack(JNIEnv* env, jclass, jstring text) {
    // Here too neither env nor the jstring may be captured for the main thread, so the conversion
    // stays in the argument list.
    deliver(&VqPlantformController::onVideoFinishCallBack, java::toString(env, text));
}

// The Java side reports these too; the game has no use for them.
JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_downloadFinished(JNIEnv*, jclass) {}
// An empty body still has to exist, since Java gets an UnsatisfiedLinkError when it calls a native
// method that has no symbol.
JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeOnShareSuccess(JNIEnv*, jclass) {}
JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeOnLoginSuccess(JNIEnv*, jclass) {}
JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeOnUserFriendNumCallback(JNIEnv*, jclass) {}
JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeOnUserIconChange(JNIEnv*, jclass) {}
// The string is left unread, so nothing needs converting or delivering.
JNIEXPORT void JNICALL Java_org_utils_lib_NativeUtils_nativeSetAdMobGameLaunchFinished(JNIEnv*, jclass, jstring) {}

} // extern "C"

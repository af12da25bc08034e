// The native methods of the Java class common.CallNative. They are entered on Java threads: whatever touches the SDK's
// or the game's state hops to the main thread.

#include "engine/base/MainThread.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "gorvan_sdk/GorVanClass/Config/KivGoogleRemoteConfig.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanIconAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanTableViewAdController.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "java/Jni.h"

using namespace engine;

extern "C" {

JNIEXPORT jboolean JNICALL Java_common_CallNative_nativeIsGorvanHasDeviceId(JNIEnv*, jclass) {
    // From the store itself: the cached copy belongs to the main thread.
    return !GorvanPlatform::getStringForKey(GorvanFile::kDeviceIdKey).empty();
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeGorvanRequestInterstitialAdMapCallback(JNIEnv* env, jclass,
                                                                                           jstring deviceId) {
    // The Java string is copied into a std::string before the hop, since a `jstring` argument is
    // valid only during this native call and `env` only on this thread. The lambda then owns the
    // id and hands the same one to the three ad controllers in turn.
    runOnMainThread([id = java::toString(env, deviceId)] {
        GorvanAdController::getInstance()->firstRequestAdMap(id);
        GorvanIconAdController::getInstance()->firstRequestAd(id);
        GorvanTableViewAdController::getInstance()->firstRequestAd(id);
    });
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeGorvanInterstitialAdCallback(JNIEnv* env, jclass,
                                                                                 jstring position) {
    runOnMainThread([position = java::toString(env, position)] {
        // The delegate is looked up when the lambda runs, not when Java calls, so a change in
        // between counts. Without a delegate the notice is dropped.
        if (GorvanDelegate* delegate = GorvanSdk::getInstance()->getGorvanDelegate())
            delegate->gorvanInterstitialAdCallback(position);
    });
}

JNIEXPORT jboolean JNICALL Java_common_CallNative_nativeIsHasGorvanInterstitialAd(JNIEnv* env, jclass,
                                                                                  jstring position) {
    return GorvanAdController::getInstance()->isHasAd(java::toString(env, position));
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeSendMessage2Cpp(JNIEnv* env, jclass, jstring name,
                                                                    jstring payload) {
    // `mutable` lets the event carry a non-const pointer to the payload. The string belongs to the
    // lambda and goes with it, so a listener has to copy what it wants to keep after the dispatch.
    postToMainThread([name = java::toString(env, name), payload = java::toString(env, payload)]() mutable {
        // Without a view the message is dropped, not kept for later.
        if (Director::getInstance()->getView())
            EventDispatcher::getInstance()->dispatchCustomEvent(name, &payload);
    });
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeRemoteConfigFetchComplete(JNIEnv*, jclass) {
    // Nothing is passed along from Java; the singleton is looked up inside the lambda, and so on
    // the main thread.
    postToMainThread([] { kivgoogle::KivGoogleRemoteConfig::getInstance()->callbackWithFetchActiveFinished(); });
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeDialogCallBack(JNIEnv*, jclass, jint button) {
    // The number goes on as Java gave it, on the thread that Java calls from: this method does not
    // hop by itself.
    GorvanPlatform::getInstance()->dialogCallback(button);
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeSaveSnapshotResult(JNIEnv* env, jclass, jboolean success,
                                                                       jstring message, jlong savedTime,
                                                                       jboolean onConflict, jobject conflictData,
                                                                       jstring conflictDescription, jlong conflictValue,
                                                                       jlong lastModified, jlong playedTime) {
    // The Java object is read here, while its reference is still valid. There may be no bytes to
    // show for it, so `bytes` has to be tested before it is dereferenced.
    const auto bytes = java::toBytes(env, conflictData);
    // Success needs both Java's word and readable bytes: a reported success without them is passed
    // on as a failure with empty conflict data. The bytes are copied into a string of the result's
    // own, so it does not depend on the local buffer.
    GorvanPlatform::getInstance()->saveSnapshotCallback({
        .success = success && bytes,
        .message = java::toString(env, message),
        .savedTime = savedTime,
        .onConflict = onConflict != JNI_FALSE,
        .onConflictData = std::string(bytes ? asText(*bytes) : ""),
        .onConflictDescription = java::toString(env, conflictDescription),
        .onConflictValue = conflictValue,
        .onConflictLastModified = lastModified,
        .onConflictPlayedTime = playedTime,
    });
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeLoadSnapshotResult(JNIEnv* env, jclass, jboolean success,
                                                                       jstring message, jstring snapshotName,
                                                                       jstring detail, jlong progress, jlong savedTime,
                                                                       jobject data) {
    const auto bytes = java::toBytes(env, data);
    // As with saving, a success without readable data is passed on as a failure. The message, name
    // and times are filled in either way, so the receiver can still tell which snapshot the answer
    // concerns.
    GorvanPlatform::getInstance()->loadSnapshotCallback({
        .success = success && bytes,
        .message = java::toString(env, message),
        .snapshotName = java::toString(env, snapshotName),
        .detail = java::toString(env, detail),
        .progress = progress,
        .savedTime = savedTime,
        .data = std::string(bytes ? asText(*bytes) : ""),
    });
}

JNIEXPORT void JNICALL Java_common_CallNative_nativeGameServiceLoginStatus(JNIEnv* env, jclass, jboolean success,
                                                                           jstring message) {
    // Built before the hop, because reading the message needs `env` on the Java thread. The lambda
    // takes a copy, as this local may be gone by the time it runs.
    const GorvanSDK::ThirdPartyLogInResult result{success != JNI_FALSE, java::toString(env, message)};
    postToMainThread([result] { GorvanPlatform::getInstance()->gameServiceLoginCallback(result); });
}

} // extern "C"

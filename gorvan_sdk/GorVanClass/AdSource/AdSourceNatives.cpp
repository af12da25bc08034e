// The native methods of the Java class com.facebook.appevents.b.AdSourceUtils. They are entered on Java threads, and
// only copy their arguments there.

#include "engine/base/MainThread.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "java/Jni.h"

using adsource::AdSourceUtils;

namespace {

// Queues a call of the given method with the given texts. The lambda captures by value, so it owns
// its strings after the native method has returned and its locals are gone. The instance is
// fetched inside the lambda, which means on the main thread.
template <class... Texts>
void post(auto method, const Texts&... texts) {
    engine::postToMainThread([=] { (AdSourceUtils::getInstance()->*method)(texts...); });
}

} // namespace

extern "C" {

// Java finds this function by its exported name, which spells out package, class and method, so
// renaming either side breaks the link. The jstring is valid only during the call and must become
// a C++ string before the job is queued.
JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_receiveGoogleReferrerApi(JNIEnv* env, jclass,
                                                                                            jstring referrer) {
    post(&AdSourceUtils::platformCallback_onGoogleReferrerApiGot, java::toString(env, referrer));
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_receiveGoogleReferrerBroadcast(JNIEnv* env, jclass,
                                                                                                  jstring referrer) {
    post(&AdSourceUtils::platformCallback_onGoogleReferrerBroadcastGot, java::toString(env, referrer));
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_receiveFacebookApi(JNIEnv* env, jclass,
                                                                                      jstring deeplink) {
    post(&AdSourceUtils::platformCallback_onFacebookApiGot, java::toString(env, deeplink));
}

// Both texts travel in one job, so the receiver gets the campaign id and its sub-channel together.
JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_receiveFacebookContentProvider(JNIEnv* env, jclass,
                                                                                                  jstring campaignId,
                                                                                                  jstring subChannel) {
    post(&AdSourceUtils::platformCallback_onFacebookContentProvider, java::toString(env, campaignId),
         java::toString(env, subChannel));
}

// Unlike its neighbours, this one calls a static function directly, so the callback starts on the
// calling Java thread and must not assume the main thread. The value is narrowed from double to
// float to fit the record's price.
JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_receiveAdjustAdSource(
    JNIEnv* env, jclass, jstring network, jstring campaign, jstring creative, jdouble value) {
    AdSourceUtils::platformCallback_adJustCallBack(java::toString(env, network), java::toString(env, campaign),
                                                   java::toString(env, creative), static_cast<float>(value));
}

// There are no texts to copy, but the call still goes through post so that callS2SApi runs on the
// main thread.
JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_nativeCallS2S(JNIEnv*, jclass) {
    post(&AdSourceUtils::callS2SApi);
}

JNIEXPORT void JNICALL Java_com_facebook_appevents_b_AdSourceUtils_nativeSendLog(JNIEnv*, jclass) {
    post(&AdSourceUtils::sendLogs);
}

} // extern "C"

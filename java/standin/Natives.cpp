/*
 * Calls the library's exported JNI functions from C++ as a virtual machine would. A list built on
 * first use ties each Java name to its class, its signature and a caller compiled for just those
 * parameter types. A call looks up the name, finds the exported symbol with dlsym, converts the
 * arguments to jvalues and lets the typed caller pass them on. The delayed form goes through the
 * main thread's queue and then does the same on a thread of its own.
 */
#include "java/standin/Natives.h"

#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "java/Jni.h"

#include <dlfcn.h>

#include <cstring>
#include <thread>

namespace java {
namespace {

// One native function and the means to call it. Declarations::add makes signature and call from
// the same type list, so the values converted by the one fit what the other reads.
struct Native {
    std::string className;
    std::string name;
    Signature signature;
    jvalue (*call)(void* entry, JNIEnv* env, const jvalue* arguments);

    // The exported name by the JNI rule: "common/CallNative" and "nativeDialogCallBack" give
    // "Java_common_CallNative_nativeDialogCallBack". JNI would write an underscore inside a name
    // as "_1"; the names declared below have none, so replacing the slashes is enough.
    std::string symbol() const {
        auto text = "Java_" + className + '_' + name;
        std::ranges::replace(text, '/', '_');
        return text;
    }
};

// Maps a C++ JNI type to the Type used in signatures. What has no specialization below reads as
// Void, so a new parameter type needs its own line here.
template <class T>
constexpr Type typeOf = Type::Void;
template <>
constexpr Type typeOf<jboolean> = Type::Boolean;
template <>
constexpr Type typeOf<jint> = Type::Int;
template <>
constexpr Type typeOf<jlong> = Type::Long;
template <>
constexpr Type typeOf<jfloat> = Type::Float;
template <>
constexpr Type typeOf<jdouble> = Type::Double;
template <>
constexpr Type typeOf<jstring> = Type::String;
template <>
constexpr Type typeOf<jbyteArray> = Type::ByteArray;

// Reads one argument and moves the caller's pointer on by a whole jvalue. The members of that
// union share their first byte, so copying sizeof(T) bytes yields the member of type T.
template <class T>
T take(const jvalue*& arguments) {
    T value;
    std::memcpy(&value, arguments++, sizeof value);
    return value;
}

// Calls entry as a static native with result R and parameters Args, and packs the result into a
// jvalue.
template <class R, class... Args>
jvalue callAs(void* entry, JNIEnv* env, [[maybe_unused]] const jvalue* arguments) {
    // The symbol carries no type, so neither compiler nor linker notices when R and Args differ
    // from the exported function. The declarations below have to match it exactly.
    const auto function = reinterpret_cast<R (*)(JNIEnv*, jclass, Args...)>(entry);
    // The braces matter: they fix evaluation from left to right, so each take() gets the argument
    // of its own position. In a plain call the order would be open. The class handle is passed as
    // null.
    const std::tuple<JNIEnv*, jclass, Args...> values{env, nullptr, take<Args>(arguments)...};
    // Zeroed in full first, because a jboolean result fills one byte and a void result none.
    jvalue result{.j = 0};
    if constexpr (std::is_void_v<R>) {
        std::apply(function, values);
    } else {
        const R value = std::apply(function, values);
        std::memcpy(&result, &value, sizeof value);
    }
    return result;
}

/// The natives that one Java class declares.
struct Declarations {
    std::vector<Native>& natives;
    const char* className;

    // Adds functions that share one type list: add<void, jint> gives the parameters {Int}, the
    // result Void and the caller callAs<void, jint>.
    template <class R, class... Args>
    void add(std::initializer_list<const char*> names) const {
        for (const char* name : names)
            natives.push_back({className, name, {{typeOf<Args>...}, typeOf<R>}, callAs<R, Args...>});
    }
};

void declareGameNatives(const Declarations& game) {
    game.add<void>({"onBackKeyPressed", "downloadFinished", "nativeShowAdPrompt", "nativeOnShareSuccess",
                    "nativeOnLoginSuccess", "nativeOnUserFriendNumCallback", "nativeOnUserIconChange",
                    "nativeOnLoadingBackAds"});
    game.add<void, jint>({"nativeAdPromptCount", "nativeMaxAdPromptNum", "nativeSetBtnCloseOffset",
                          "nativeSetGameLevelType", "nativeSetHertPowerType", "nativeSetUnLockMapAnimType",
                          "nativeSetFbGameOverCount", "nativeSetShootFeedBack"});
    game.add<void, jstring>(
        {"nativeSetAdPosGameLaunchFinished", "nativeSetAdMobGameLaunchFinished", "nativeOnVideoFinishCallBack"});
}

void declareSdkNatives(const Declarations& sdk) {
    sdk.add<jboolean>({"nativeIsGorvanHasDeviceId"});
    sdk.add<jboolean, jstring>({"nativeIsHasGorvanInterstitialAd"});
    sdk.add<void>({"nativeRemoteConfigFetchComplete"});
    sdk.add<void, jint>({"nativeDialogCallBack"});
    sdk.add<void, jstring>({"nativeGorvanRequestInterstitialAdMapCallback", "nativeGorvanInterstitialAdCallback"});
    sdk.add<void, jstring, jstring>({"nativeSendMessage2Cpp"});
    sdk.add<void, jboolean, jstring>({"nativeGameServiceLoginStatus"});
    sdk.add<void, jboolean, jstring, jlong, jboolean, jbyteArray, jstring, jlong, jlong, jlong>(
        {"nativeSaveSnapshotResult"});
    sdk.add<void, jboolean, jstring, jstring, jstring, jlong, jlong, jbyteArray>({"nativeLoadSnapshotResult"});
}

void declareAdNatives(const Declarations& ads) {
    ads.add<void>({"nativeOnPauseGameByAd", "nativeUpdateGDPRConsent"});
    ads.add<void, jstring>({"nativeOnAdStartLoading", "nativeOnAdLoaded", "nativeOnChangeLoadedState2Failed",
                            "onSdkAdContinue", "nativeOnAdShow", "nativeOnAdClicked", "nativeOnAdClosed",
                            "nativeOnVideoAdRewardGot", "nativeOnGotQueryInfoFailed"});
    ads.add<void, jstring, jfloat>(
        {"nativeOnAdmobPaidEvent", "nativeCallbackOnPriceReady", "nativeCallbackOnGotRealEcpm"});
    ads.add<void, jstring, jstring>({"nativeCallbackOnPriceError", "nativeCallbackOnGotEncryptCPM",
                                     "nativeCallbackOnNetworkInfo", "nativeOnGotQueryInfo"});
    ads.add<void, jstring, jboolean, jstring>({"nativeOnAdLoadError"});
}

void declareAdSourceNatives(const Declarations& sources) {
    sources.add<void>({"nativeCallS2S", "nativeSendLog"});
    sources.add<void, jstring>({"receiveGoogleReferrerApi", "receiveGoogleReferrerBroadcast", "receiveFacebookApi"});
    sources.add<void, jstring, jstring>({"receiveFacebookContentProvider"});
    sources.add<void, jstring, jstring, jstring, jdouble>({"receiveAdjustAdSource"});
}

// Searches by method name alone, so names have to be unique across the classes; of two equal ones
// the first declared is found.
const Native* findNative(const std::string& name) {
    // The list is complete before anyone sees it, does not change afterwards and is not destroyed,
    // so pointers into it stay valid on any thread, even during exit.
    static const auto* natives = [] {
        auto* all = new std::vector<Native>;
        declareGameNatives({*all, "org/utils/lib/NativeUtils"});
        declareSdkNatives({*all, "common/CallNative"});
        declareAdNatives({*all, "com/facebook/appevents/a/AdJniHelper"});
        declareAdSourceNatives({*all, "com/facebook/appevents/b/AdSourceUtils"});
        Declarations{*all, "com/facebook/appevents/a/adapter/MAX/AdAdapterMax"}.add<jstring>({"getAppLovinPoolAdIds"});
        return all;
    }();
    const auto found = std::ranges::find(*natives, name, &Native::name);
    return found == natives->end() ? nullptr : &*found;
}

} // namespace

const Signature* nativeSignature(const std::string& name) {
    const auto* native = findNative(name);
    return native ? &native->signature : nullptr;
}

std::optional<JavaValue> callNative(const std::string& name, const Arguments& arguments) {
    const auto* native = findNative(name);
    // RTLD_DEFAULT searches what the process has loaded. An undeclared name skips the search and
    // ends in the same log line as a missing symbol.
    void* entry = native ? dlsym(RTLD_DEFAULT, native->symbol().c_str()) : nullptr;
    JNIEnv* env = environment();
    if (!entry || !env) {
        engine::log::error("Java cannot reach the native %s", name.c_str());
        return std::nullopt;
    }
    // The handles for arguments and result belong to this frame, so the result has to become a C++
    // value before the function returns.
    const LocalFrame frame(env);
    const auto values = native->signature.toJniArguments(env, arguments);
    if (!values) {
        engine::log::error("The native %s cannot take the arguments given", name.c_str());
        return std::nullopt;
    }
    return fromJni(env, native->signature.result, native->call(entry, env, values->data()));
}

// The frame waits for the thread, so answers land at the same point of every run.
void callNativeLater(const std::string& name, const Arguments& arguments) {
    // The outer lambda copies name and arguments, since the caller's may be gone by the next
    // frame. The inner one can refer to those copies because join keeps them alive. The main
    // thread stands still meanwhile, so a native that waited for it would not return.
    engine::postToMainThread([=] { std::thread([&] { callNative(name, arguments); }).join(); });
}

} // namespace java

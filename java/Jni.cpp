#include "java/Jni.h"

#include "engine/base/Vibrator.h"
#include "java/Call.h"
#include "java/Signature.h"
#include "java/Utf16.h"

#include <atomic>

namespace java {
namespace {

constexpr jint kJniVersion = JNI_VERSION_1_6;

std::atomic<JavaVM*> virtualMachine = nullptr;
/// Null where no virtual machine has loaded the library.
std::atomic<jobject> appClassLoader = nullptr;

/// A thread that we attached must be detached before it ends.
struct Attachment {
    JavaVM* machine = nullptr;

    ~Attachment() {
        if (machine)
            machine->DetachCurrentThread();
    }
};

void connectVibrator() {
    static constexpr const char* kJavaClass = "org/vexel/lib/Vibrator";
    engine::Vibrator::getInstance()->setMotor({
        [](int duration, int strength) { callStaticVoid(kJavaClass, "vibrate", "(II)V", duration, strength); },
        [](const std::string& name) { callStaticVoid(kJavaClass, "vibratePredfined", "(Ljava/lang/String;)V", name); },
    });
}

void keepClassLoaderOf(JNIEnv* env, const char* appClass) {
    const LocalFrame frame(env);
    jobject loader = nullptr;
    if (const jclass found = env->FindClass(appClass)) {
        const jmethodID getter =
            env->GetMethodID(env->GetObjectClass(found), "getClassLoader", "()Ljava/lang/ClassLoader;");
        loader = env->CallObjectMethod(found, getter);
    }
    if (env->ExceptionCheck())
        return env->ExceptionClear();
    appClassLoader = env->NewGlobalRef(loader);
}

} // namespace

void setVirtualMachine(JavaVM* machine) {
    virtualMachine = machine;
    connectVibrator();
}

JNIEnv* environment() {
    auto* machine = virtualMachine.load();
    if (!machine)
        return nullptr;
    void* env = nullptr;
    if (machine->GetEnv(&env, kJniVersion) == JNI_EDETACHED && machine->AttachCurrentThread(&env, nullptr) == JNI_OK) {
        thread_local Attachment attachment;
        attachment.machine = machine;
    }
    return static_cast<JNIEnv*>(env);
}

jclass findClass(JNIEnv* env, const char* name) {
    const jclass found = env->FindClass(name);
    const jobject loader = appClassLoader;
    if (found || !loader)
        return found;
    env->ExceptionClear();
    std::string nameInJava = name;
    std::ranges::replace(nameInJava, '/', '.');
    const jmethodID load =
        env->GetMethodID(env->GetObjectClass(loader), "loadClass", "(Ljava/lang/String;)Ljava/lang/Class;");
    const jobject loaded = env->CallObjectMethod(loader, load, newString(env, nameInJava));
    return env->ExceptionCheck() ? nullptr : static_cast<jclass>(loaded);
}

std::string toString(JNIEnv* env, jstring text) {
    if (!text)
        return {};
    std::u16string units(env->GetStringLength(text), u'\0');
    env->GetStringRegion(text, 0, static_cast<jsize>(units.size()), reinterpret_cast<jchar*>(units.data()));
    return toUtf8(units);
}

std::optional<engine::Bytes> toBytes(JNIEnv* env, jobject array) {
    if (!array)
        return engine::Bytes();
    const jclass byteArrayClass = env->FindClass("[B");
    const bool isByteArray = env->IsInstanceOf(array, byteArrayClass);
    env->DeleteLocalRef(byteArrayClass);
    if (!isByteArray)
        return std::nullopt;
    const auto source = static_cast<jbyteArray>(array);
    engine::Bytes bytes(env->GetArrayLength(source));
    env->GetByteArrayRegion(source, 0, static_cast<jsize>(bytes.size()), reinterpret_cast<jbyte*>(bytes.data()));
    return bytes;
}

std::vector<int> toInts(JNIEnv* env, jintArray array) {
    if (!array)
        return {};
    std::vector<int> numbers(env->GetArrayLength(array));
    env->GetIntArrayRegion(array, 0, static_cast<jsize>(numbers.size()), numbers.data());
    return numbers;
}

std::vector<std::string> toStrings(JNIEnv* env, jobjectArray array) {
    std::vector<std::string> texts;
    const jsize count = array ? env->GetArrayLength(array) : 0;
    for (jsize i = 0; i < count; ++i) {
        const jobject element = env->GetObjectArrayElement(array, i);
        texts.push_back(toString(env, static_cast<jstring>(element)));
        env->DeleteLocalRef(element);
    }
    return texts;
}

jstring newString(JNIEnv* env, std::string_view text) {
    const auto units = toUtf16(text);
    return env->NewString(reinterpret_cast<const jchar*>(units.data()), static_cast<jsize>(units.size()));
}

jbyteArray newBytes(JNIEnv* env, std::span<const std::uint8_t> bytes) {
    const auto length = static_cast<jsize>(bytes.size());
    const jbyteArray array = env->NewByteArray(length);
    if (array)
        env->SetByteArrayRegion(array, 0, length, reinterpret_cast<const jbyte*>(bytes.data()));
    return array;
}

jintArray newInts(JNIEnv* env, std::span<const int> numbers) {
    const auto length = static_cast<jsize>(numbers.size());
    const jintArray array = env->NewIntArray(length);
    if (array)
        env->SetIntArrayRegion(array, 0, length, numbers.data());
    return array;
}

jobjectArray createJavaStringArray(JNIEnv* env, std::span<const std::string> texts) {
    const auto length = static_cast<jsize>(texts.size());
    const jclass stringClass = env->FindClass("java/lang/String");
    const jobjectArray array = env->NewObjectArray(length, stringClass, nullptr);
    env->DeleteLocalRef(stringClass);
    for (jsize i = 0; array && i < length; ++i) {
        const jstring element = newString(env, texts[i]);
        env->SetObjectArrayElement(array, i, element);
        env->DeleteLocalRef(element);
    }
    return array;
}

} // namespace java

extern "C" JNIEXPORT jint JNICALL JNI_OnLoad(JavaVM* machine, void*) {
    java::setVirtualMachine(machine);
    java::keepClassLoaderOf(java::environment(), "org/utils/lib/NativeUtils");
    return java::kJniVersion;
}

#pragma once

#include "engine/base/Bytes.h"

#include <jni.h>

#include <optional>
#include <string>

/// What native entries need. They are declared `extern "C" JNIEXPORT void JNICALL Java_...(JNIEnv*, jclass, ...)`.
namespace java {

/// Names the virtual machine that calls go to; loading the library does it. Without one every method is missing.
void setVirtualMachine(JavaVM* machine);
/// The calling thread's environment, attached on first use and detached when it ends; null without a machine.
JNIEnv* environment();
/// The app's classes too, which `FindClass` does not know on a thread that Java did not start. Null, with a Java
/// exception pending, when the class is missing.
jclass findClass(JNIEnv* env, const char* name);

/// UTF-8; "" for null.
std::string toString(JNIEnv* env, jstring text);
/// No bytes for null; nothing for an object that is no byte[].
std::optional<engine::Bytes> toBytes(JNIEnv* env, jobject array);
std::vector<int> toInts(JNIEnv* env, jintArray array);
std::vector<std::string> toStrings(JNIEnv* env, jobjectArray array);

/// New local references. Bad UTF-8 sequences become U+FFFD.
jstring newString(JNIEnv* env, std::string_view text);
jbyteArray newBytes(JNIEnv* env, std::span<const std::uint8_t> bytes);
jintArray newInts(JNIEnv* env, std::span<const int> numbers);
jobjectArray createJavaStringArray(JNIEnv* env, std::span<const std::string> texts);

} // namespace java

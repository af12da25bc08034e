#pragma once

#include "java/JavaValue.h"

#include <jni.h>

#include <optional>

namespace java {

/// The Java types that cross the bridge.
enum class Type { Void, Boolean, Int, Long, Float, Double, String, StringArray, ByteArray, IntArray };

/// The types of a method, and the conversion of values to and from them.
struct Signature {
    std::vector<Type> parameters;
    Type result = Type::Void;

    /// Nothing for a malformed text, or one with other types than those above.
    static std::optional<Signature> parse(std::string_view text);

    /// Objects become new local references. Nothing when the arguments are not of the number and kinds asked for.
    std::optional<std::vector<jvalue>> toJniArguments(JNIEnv* env, const Arguments& arguments) const;
};

jvalue toJni(JNIEnv* env, Type type, const JavaValue& value);
JavaValue fromJni(JNIEnv* env, Type type, jvalue value);

/// Releases every local reference made during its life.
class LocalFrame {
public:
    explicit LocalFrame(JNIEnv* env);
    ~LocalFrame();
    LocalFrame(const LocalFrame&) = delete;
    LocalFrame& operator=(const LocalFrame&) = delete;

private:
    JNIEnv* _env;
    bool _pushed;
};

} // namespace java

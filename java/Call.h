#pragma once

#include "java/JavaValue.h"

#include <optional>

namespace java {

/// Calls a static Java method from any thread. Nothing, after one log line, when the class or method is missing, the
/// arguments do not fit the signature, or Java throws.
std::optional<JavaValue> invoke(const char* className, const char* method, const char* signature,
                                const Arguments& arguments);

/// `callStatic<int>("common/platform", "getIntForKey", "(Ljava/lang/String;I)I", 0, key, fallback)`
///
/// Results and arguments: bool, integers, float, double, std::string, engine::Bytes, vectors of std::string and int.
/// A null result is empty.
template <class R, class... Args>
R callStatic(const char* className, const char* method, const char* signature, R missing, const Args&... args) {
    const auto result = invoke(className, method, signature, {JavaValue(args)...});
    return result ? result->template as<R>() : missing;
}

template <class... Args>
void callStaticVoid(const char* className, const char* method, const char* signature, const Args&... args) {
    invoke(className, method, signature, {JavaValue(args)...});
}

} // namespace java

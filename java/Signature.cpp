#include "java/Signature.h"

#include "java/Jni.h"

namespace java {
namespace {

constexpr jint kReferencesPerCall = 16;

constexpr std::pair<std::string_view, Type> kTypeCodes[] = {
    {"V", Type::Void},
    {"Z", Type::Boolean},
    {"I", Type::Int},
    {"J", Type::Long},
    {"F", Type::Float},
    {"D", Type::Double},
    {"Ljava/lang/String;", Type::String},
    {"[Ljava/lang/String;", Type::StringArray},
    {"[B", Type::ByteArray},
    {"[I", Type::IntArray},
};

bool take(std::string_view& text, std::string_view prefix) {
    const bool found = text.starts_with(prefix);
    text.remove_prefix(found ? prefix.size() : 0);
    return found;
}

std::optional<Type> takeType(std::string_view& text) {
    for (const auto& [code, type] : kTypeCodes) {
        if (take(text, code))
            return type;
    }
    return std::nullopt;
}

bool fits(Type type, const JavaValue& value) {
    switch (type) {
    case Type::String: return value.isNull() || value.is<std::string>();
    case Type::StringArray: return value.isNull() || value.is<JavaValue::Strings>();
    case Type::ByteArray: return value.isNull() || value.is<engine::Bytes>();
    case Type::IntArray: return value.isNull() || value.is<JavaValue::Ints>();
    default: return value.is<bool>() || value.is<std::int64_t>() || value.is<double>();
    }
}

} // namespace

std::optional<Signature> Signature::parse(std::string_view text) {
    if (!take(text, "("))
        return std::nullopt;
    Signature signature;
    while (!take(text, ")")) {
        const auto type = takeType(text);
        if (!type || type == Type::Void)
            return std::nullopt;
        signature.parameters.push_back(*type);
    }
    const auto result = takeType(text);
    if (!result || !text.empty())
        return std::nullopt;
    signature.result = *result;
    return signature;
}

std::optional<std::vector<jvalue>> Signature::toJniArguments(JNIEnv* env, const Arguments& arguments) const {
    if (!std::ranges::equal(parameters, arguments, fits))
        return std::nullopt;
    std::vector<jvalue> values;
    for (std::size_t i = 0; i < arguments.size() && !env->ExceptionCheck(); ++i)
        values.push_back(toJni(env, parameters[i], arguments[i]));
    return env->ExceptionCheck() ? std::nullopt : std::optional(values);
}

jvalue toJni(JNIEnv* env, Type type, const JavaValue& value) {
    jvalue converted{.j = 0};
    switch (value.isNull() ? Type::Void : type) {
    case Type::Void: break;
    case Type::Boolean: converted.z = value.as<bool>(); break;
    case Type::Int: converted.i = value.as<jint>(); break;
    case Type::Long: converted.j = value.as<jlong>(); break;
    case Type::Float: converted.f = value.as<float>(); break;
    case Type::Double: converted.d = value.as<double>(); break;
    case Type::String: converted.l = newString(env, value.as<std::string>()); break;
    case Type::StringArray: converted.l = createJavaStringArray(env, value.as<JavaValue::Strings>()); break;
    case Type::ByteArray: converted.l = newBytes(env, value.as<engine::Bytes>()); break;
    case Type::IntArray: converted.l = newInts(env, value.as<JavaValue::Ints>()); break;
    }
    return converted;
}

JavaValue fromJni(JNIEnv* env, Type type, jvalue value) {
    switch (type) {
    case Type::Void: break;
    case Type::Boolean: return value.z != JNI_FALSE;
    case Type::Int: return value.i;
    case Type::Long: return value.j;
    case Type::Float: return value.f;
    case Type::Double: return value.d;
    case Type::String: return toString(env, static_cast<jstring>(value.l));
    case Type::StringArray: return toStrings(env, static_cast<jobjectArray>(value.l));
    case Type::ByteArray: return toBytes(env, value.l).value_or(engine::Bytes());
    case Type::IntArray: return toInts(env, static_cast<jintArray>(value.l));
    }
    return {};
}

LocalFrame::LocalFrame(JNIEnv* env) : _env(env), _pushed(env->PushLocalFrame(kReferencesPerCall) == JNI_OK) {}

LocalFrame::~LocalFrame() {
    if (_pushed)
        _env->PopLocalFrame(nullptr);
}

} // namespace java

#include "java/Call.h"

#include "engine/base/Log.h"
#include "java/Jni.h"
#include "java/Signature.h"

namespace java {
namespace {

jvalue callForResult(JNIEnv* env, Type type, jclass javaClass, jmethodID method, const jvalue* arguments) {
    jvalue result{.j = 0};
    switch (type) {
    case Type::Void: env->CallStaticVoidMethodA(javaClass, method, arguments); break;
    case Type::Boolean: result.z = env->CallStaticBooleanMethodA(javaClass, method, arguments); break;
    case Type::Int: result.i = env->CallStaticIntMethodA(javaClass, method, arguments); break;
    case Type::Long: result.j = env->CallStaticLongMethodA(javaClass, method, arguments); break;
    case Type::Float: result.f = env->CallStaticFloatMethodA(javaClass, method, arguments); break;
    case Type::Double: result.d = env->CallStaticDoubleMethodA(javaClass, method, arguments); break;
    default: result.l = env->CallStaticObjectMethodA(javaClass, method, arguments); break;
    }
    return result;
}

} // namespace

std::optional<JavaValue> invoke(const char* className, const char* method, const char* signature,
                                const Arguments& arguments) {
    JNIEnv* env = environment();
    const auto fail = [&](const char* reason) {
        if (env)
            env->ExceptionClear();
        engine::log::error("Java method %s.%s%s %s", className, method, signature, reason);
        return std::nullopt;
    };
    if (!env)
        return fail("cannot be called without a virtual machine");

    const LocalFrame frame(env);
    const auto types = Signature::parse(signature);
    const jclass javaClass = types ? findClass(env, className) : nullptr;
    const jmethodID id = javaClass ? env->GetStaticMethodID(javaClass, method, signature) : nullptr;
    if (!id)
        return fail("is missing");
    const auto values = types->toJniArguments(env, arguments);
    if (!values)
        return fail("cannot take the arguments given");

    const jvalue result = callForResult(env, types->result, javaClass, id, values->data());
    if (env->ExceptionCheck()) {
        env->ExceptionDescribe();
        return fail("threw an exception");
    }
    return fromJni(env, types->result, result);
}

} // namespace java

/*
 * Calls Java methods from C++ through the JNI layer and checks values, errors and references on
 * the way. A call names class, method and signature, and gives the result to return if it fails.
 * The Java side is a table of methods that tests can extend, answer for or cut down, and it
 * records the calls that reach it.
 */
#include "java/Call.h"

#include "java/Jni.h"
#include "java/standin/TableMachine.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/java/JavaSide.h"

#include <gmock/gmock.h>

#include <thread>

using namespace java;
using testing::ElementsAre;

namespace {

struct JavaCall : testing::Test {
    support::JavaSide java;

    // Runs after each test, while the Java side still exists: a call must leave behind neither a
    // local reference nor a pending exception, whether it worked or not.
    ~JavaCall() override {
        EXPECT_EQ(localReferenceCount(), 0u);
        EXPECT_FALSE(environment()->ExceptionCheck());
    }

    // The method takes and returns the same type, so the value is converted once in each
    // direction.
    static JavaValue echoed(const std::string& type, const JavaValue& value) {
        const auto signature = '(' + type + ')' + type;
        MethodTable::getInstance()->define("Test",
                                           {{"echo", signature.c_str(), [](const Arguments& a) { return a[0]; }}});
        return invoke("Test", "echo", signature.c_str(), {value}).value();
    }
};

bool isNetwork(bool missing) {
    return callStatic("org/utils/lib/NativeUtils", "IsNetwork", "()Z", missing);
}

} // namespace

TEST_F(JavaCall, EveryTypeCrossesBothWays) {
    // The string holds a zero byte and is therefore given its length: 1 + 1 + 2 + 3 + 4 = 11
    // bytes. Its last character needs two UTF-16 units in Java. 1LL << 40 would not survive being
    // cut to 32 bits.
    const std::pair<const char*, JavaValue> cases[] = {
        {"Z", true},
        {"I", -7},
        {"J", 1LL << 40},
        {"F", 0.1f},
        {"D", 0.1},
        {"Ljava/lang/String;", std::string("a\0é保😀", 11)},
        {"[Ljava/lang/String;", JavaValue::Strings{"", "退出"}},
        {"[B", engine::Bytes{0, 255}},
        {"[B", engine::Bytes()},
        {"[I", JavaValue::Ints{1, -1}},
    };
    for (const auto& [type, value] : cases)
        EXPECT_EQ(echoed(type, value), value) << type;
    EXPECT_EQ(echoed("F", 3), JavaValue(3.0)) << "the signature decides a number's type";
}

TEST_F(JavaCall, BadByteSequencesAreReplaced) {
    // One bad sequence becomes one U+FFFD, and the text around it is kept. The cases are a cut
    // sequence, a stray continuation byte, a lead byte without its continuation, an overlong zero,
    // a surrogate and a value above U+10FFFF.
    const std::pair<const char*, const char*> cases[] = {
        {"cut \xE4\xBF", "cut \uFFFD"}, {"\x80z", "\uFFFDz"},       {"\xC3z", "\uFFFDz"},
        {"\xC0\x80", "\uFFFD"},         {"\xED\xA0\x80", "\uFFFD"}, {"\xF7\xBF\xBF\xBF", "\uFFFD"}};
    for (const auto& [bad, mended] : cases)
        EXPECT_EQ(echoed("Ljava/lang/String;", bad), JavaValue(mended));
}

TEST_F(JavaCall, WhatGoesWrongGivesTheMissingResultAndOneLine) {
    const std::function<void()> faults[] = {
        [&] { java.remove("IsNetwork"); },
        [&] { java.remove("org/utils/lib/NativeUtils"); },
        [&] { java.answerBy("IsNetwork", [](auto&) -> JavaValue { throw std::runtime_error("no permission"); }); },
    };
    for (const auto& cause : faults) {
        // The restart undoes the previous fault. The call must then answer false against a
        // fallback of true, which proves that it works before the next fault is set.
        java.restart();
        java.answer("IsNetwork", false);
        EXPECT_FALSE(isNetwork(true));
        cause();
        const support::LogCapture log;
        EXPECT_TRUE(isNetwork(true));
        EXPECT_EQ(log.countOf("org/utils/lib/NativeUtils.IsNetwork()Z"), 1);
    }
}

TEST_F(JavaCall, ACallThatDoesNotFitNeverReachesJava) {
    const char* utils = "org/utils/lib/NativeUtils";
    // The signature is malformed, with a semicolon after I. The next two calls have a sound
    // signature but lack the argument or pass a number for the string.
    callStaticVoid(utils, "ShowChartBoost", "(Ljava/lang/String;I;Ljava/lang/String;)V", "a", 1, "b");
    callStaticVoid(utils, "onEvent", "(Ljava/lang/String;)V");
    callStaticVoid(utils, "onEvent", "(Ljava/lang/String;)V", 5);
    std::thread([&] { callStaticVoid(utils, "onEvent", "(Ljava/lang/String;)V", "from a worker"); }).join();
    EXPECT_THAT(java.calledMethods(), ElementsAre("onEvent"));
    EXPECT_THAT(java.calls("onEvent"), ElementsAre(Arguments{"from a worker"}));
}

TEST_F(JavaCall, NullIsEmptyButAnotherObjectIsNoByteArray) {
    JNIEnv* env = environment();
    // Frees the string made below at the end of the test; otherwise the fixture would count it as
    // left over.
    const LocalFrame frame(env);
    EXPECT_EQ(toString(env, nullptr), "");
    EXPECT_EQ(toBytes(env, nullptr), engine::Bytes());
    EXPECT_EQ(toBytes(env, newString(env, "text")), std::nullopt);
}

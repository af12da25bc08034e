/*
 * Repeats typical static calls on a real Java virtual machine, so that the table of methods used
 * elsewhere is not the only proof. A process can create just one machine, so further checks belong
 * into this test.
 */
#include "java/Call.h"
#include "java/Jni.h"

#include <gtest/gtest.h>

#include <thread>

using namespace java;

/// A virtual machine never frees what it has allocated.
extern "C" JNIEXPORT int __lsan_is_turned_off() {
    return 1;
}

TEST(RealMachine, TheCallsThatTheTableAnswersWorkOnItToo) {
    // The first option lets the machine check how JNI is used.
    JavaVMOption options[] = {{const_cast<char*>("-Xcheck:jni")}, {const_cast<char*>("-Xint")}};
    JavaVMInitArgs arguments{JNI_VERSION_1_6, std::ssize(options), options};
    JavaVM* machine = nullptr;
    void* env = nullptr;
    ASSERT_EQ(JNI_CreateJavaVM(&machine, &env, &arguments), JNI_OK);
    // Has to come before the first call, which finds the machine through it.
    setVirtualMachine(machine);

    const auto parseInt = [](const char* text) {
        return callStatic("java/lang/Integer", "parseInt", "(Ljava/lang/String;)I", -1, text);
    };
    EXPECT_EQ(parseInt("no number"), -1);
    EXPECT_EQ(callStatic("no/such/Class", "method", "()I", -1), -1);
    EXPECT_EQ(callStatic("java/lang/Math", "noSuchMethod", "()I", -1), -1);
    EXPECT_EQ(callStatic("java/lang/Math", "max", "(FF)F", 0.0f, 1, 2.5), 2.5f);
    EXPECT_EQ(callStatic("java/util/Arrays", "copyOf", "([BI)[B", engine::Bytes(), engine::Bytes{200}, 2),
              (engine::Bytes{200, 0}));
    EXPECT_EQ(callStatic<std::string>("java/lang/Character", "toString", "(I)Ljava/lang/String;", "", 0x1F600), "😀");
    // Four escaped bytes show that the character arrived as one; two separate surrogates would not
    // encode to this.
    EXPECT_EQ(callStatic<std::string>("java/net/URLEncoder", "encode",
                                      "(Ljava/lang/String;Ljava/lang/String;)Ljava/lang/String;", "", "😀", "UTF-8"),
              "%F0%9F%98%80");
    std::thread([&] { EXPECT_EQ(parseInt("12"), 12); }).join();
}

/*
 * Turns a failed check into a debug line or, at the dialog level, into a dialog whose one button
 * ends the process. Neither form stops its caller.
 */
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

#include "engine/base/Log.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

#include <cstdio>
#include <cstdlib>

const char* const kDialogTitle = "Assertion failed!";

namespace {

/// Runs on a Java thread while the main thread goes on, so no static may be destroyed.
[[noreturn]] void stopApp(const std::string& reason) {
    engine::log::error("%s", reason.c_str());
    // `_Exit` runs no exit handlers or destructors, so settings and C streams are flushed by hand
    // first.
    engine::Settings::getInstance()->flushAndWait();
    std::fflush(nullptr);
    std::_Exit(EXIT_FAILURE);
}

} // namespace

void QZASSERT(bool condition, const std::string& message) {
    if (!condition)
        engine::log::debug("%s", message.c_str());
}

void QZASSERT(bool condition, const std::string& message, AssertLevel level) {
    if (condition || level != AssertLevel::Dialog)
        return;
    // The message is captured by value because the answer comes after the caller has moved on.
    GorvanPlatform::getInstance()->showDialog(kDialogTitle, message, {"退出"}, [message](int button) {
        if (button == 0)
            stopApp(message);
    });
}

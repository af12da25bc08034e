#pragma once

#include <string>

enum class AssertLevel { Silent = 0, Dialog = 1 };

extern const char* const kDialogTitle;

/// States a precondition for the reader; it has no effect.
inline void QZASSERT(bool /*condition*/, const std::string& /*message*/) {}

/// At the dialog level a failure is shown to the player, whose answer ends the app. The caller goes on meanwhile.
void QZASSERT(bool condition, const std::string& message, AssertLevel level);

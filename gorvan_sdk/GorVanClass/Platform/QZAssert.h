#pragma once

#include <string>

enum class AssertLevel { Silent = 0, Dialog = 1 };

extern const char* const kDialogTitle;

/// The run goes on whatever the condition; a failure is only written at debug level, where a mistyped rule can be
/// found.
void QZASSERT(bool condition, const std::string& message);

/// At the dialog level a failure is shown to the player, whose answer ends the app. The caller goes on meanwhile.
void QZASSERT(bool condition, const std::string& message, AssertLevel level);

#pragma once

/// The SDK's own event log. Switched off: it never opens.
namespace kivlog {

/// Whether the log is open.
inline bool confirmLoggingState() {
    return false;
}
inline void onPause() {}
inline void onResume() {}

} // namespace kivlog

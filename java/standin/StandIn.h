#pragma once

#include <functional>
#include <string>

namespace java {

/// What the program that hosts the library tells its Java side. Package name and display come from engine::Device.
struct Host {
    /// Holds "files" (the app's writable folder), "preferences", "cache", and "system" for what Java itself keeps.
    std::string dataFolder;
    /// Where the cloud keeps its snapshots, which several data folders may share; "system" when empty.
    std::string cloudFolder;
    int appVersion = 1;
    std::string country = "US";
    /// Shows a dialog until it is dismissed; without one, dialogs only reach the log.
    std::function<void(const std::string& title, const std::string& message)> showMessage;
    std::function<void()> quit;
};

/// Does what a phone does before the app starts: makes its folders, opens the settings store, and puts a Java side
/// behind JNI whose answers let the game be played alone (network up, no ads, cloud save on this machine).
void installStandIn(const Host& host);

} // namespace java

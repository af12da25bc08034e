#pragma once

namespace QZHotUpdate {
struct AskForUpdateConfig;
}

namespace gorvan {

/// Answers the server's wish for a newer app: with the update dialog of a package, or by moving the player to a web
/// address.
void promptForUpgrade(const QZHotUpdate::AskForUpdateConfig& request, int userGroup);

} // namespace gorvan

#pragma once

namespace desktop {

/// Where a phone opens a window of its own (to share, to rate, to explain ads), a notice over the game answers instead,
/// so that no button seems dead. Call it once the Java stand-in is installed.
void answerWithNotices();

} // namespace desktop

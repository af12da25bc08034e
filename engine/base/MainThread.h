#pragma once

#include <functional>

namespace engine {

/// Game, screen and SDK state belongs to the thread that launches the game, brings it to the foreground and ticks it: a
/// new one after the phone has made its activity anew. Until the launch it is the one that loaded the library.
bool isMainThread();

/// The host's calls begin with it.
void becomeMainThread();

/// Runs the function on the main thread in the next frame, in posting order, never inside this call. Any thread.
void postToMainThread(std::function<void()> function);

/// Runs the function at once on the main thread, and posts it from any other.
void runOnMainThread(std::function<void()> function);

/// Runs what was posted before this call. The scheduler does so at the start of every frame.
void runPostedFunctions();

} // namespace engine

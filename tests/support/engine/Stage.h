#pragma once

#include "engine/base/Geometry.h"

#include <functional>

namespace engine {
class Node;
class Scene;
} // namespace engine

/// Frames on fixed time and a finger, for tests.
namespace support {

inline constexpr float frameTime = 1.0f / 60;
/// Monday, 16 June 2025, noon UTC.
inline constexpr double kSomeNoon = 1'750'075'200;

/// Fixes clocks and chance, and puts a new, empty scene on stage.
engine::Scene* freshStage(double wallSeconds = kSomeNoon);

/// One frame of that length. Like every frame here, it begins when the workers have done what they can.
void step(float seconds);
/// Lets much time pass in few frames.
void skip(double seconds, float stepSeconds = 1);
void tick(int frames = 1);
void runFor(float seconds);
/// Ticks until the condition holds; false when that much game time has passed without.
bool runUntil(const std::function<bool()>& condition, float seconds = 30);

void tap(engine::Vec2 worldPoint);
/// On the middle of its content.
void tap(const engine::Node* node);
/// Puts the finger down and moves it evenly, a frame a step, without lifting it.
void drag(engine::Vec2 from, engine::Vec2 to, int frames = 10);
void pressBack();

/// How often a long run repeats: the full count when BUBBLE_LONG_RUNS is set, as it is in continuous integration.
int longRun(int quick, int full);

} // namespace support

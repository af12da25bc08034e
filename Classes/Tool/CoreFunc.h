#pragma once

#include "engine/base/Color.h"
#include "engine/base/Geometry.h"
#include "engine/base/PointArray.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {
class Node;
class Ref;
class Sprite;
class Touch;
} // namespace engine

/// The game's toolbox. Angles are in degrees; everything runs on the main thread.
class CoreFunc {
public:
    static constexpr float kDesignWidth = 640;
    static constexpr float kDesignHeight = 1136;

    CoreFunc() = delete;

    /// An index drawn in proportion to its weight; -1 when the weights add up to nothing.
    static int GetRandomIndexForRatioArray(const int* weights, int count);

    /// The slope of a line of slope k after it was turned by the angle.
    static float RotateKForAngle(float k, float angle);
    static float GetAngleForLine(engine::Vec2 a, engine::Vec2 b);
    /// The direction from a to b, clockwise from straight up. A horizontal direction reads 0.
    static float getAngleForPiont(engine::Vec2 a, engine::Vec2 b);

    /// The slope; 0 for a vertical line.
    static float GetKForLine(engine::Vec2 a, engine::Vec2 b);
    /// The unit vector from a towards b.
    static engine::Vec2 GetKVer2ForLine(engine::Vec2 a, engine::Vec2 b);
    static engine::Vec2 GetPointForLine(engine::Vec2 a, engine::Vec2 b, float fraction);
    static engine::Vec2 GetLinePointForDistance(engine::Vec2 a, engine::Vec2 b, float distance);
    /// Carries the control point q of the segment p1-p2 over to the segment start-end.
    static engine::Vec2 getControlPoint(engine::Vec2 p1, engine::Vec2 p2, engine::Vec2 q, engine::Vec2 start,
                                        engine::Vec2 end);

    /// Whether the touch lies in the node's content rectangle, grown by `extra` around its centre.
    static bool IsTouch(const engine::Touch* touch, const engine::Node* node, engine::Size extra = {});
    /// Keeps every touch from what lies below the node, for as long as the node is on stage.
    static void swallowTouches(engine::Node* node);
    /// What is drawn above that height can still be touched.
    static void LockScreenForSec(float seconds, int z = 0);
    static void LockScreenByTag(int tag);
    static void unLockScreenByTag(int tag);

    /// Calls back after the delay and keeps the target alive until then. The call belongs to the running scene.
    static void DelayFunction(std::function<void()> callback, engine::Node* target, float delay);
    /// Calls back after the delay as a timer of the target.
    static void DelaySchedule(std::function<void(float)> callback, engine::Ref* target, float delay);

    /// What is left of a countdown that survives a restart: the key holds its start time.
    static int GetCountDownSec(const std::string& key, int total);

    /// True at most once in `milliseconds` for each key.
    static bool IsIntervalTimeFinished(const std::string& key, float milliseconds);

    /// Whether the screen is so wide that the board leaves margins at its sides.
    static bool isWideScreen();
    /// Shrinks a layer on a wide screen and lets its content span the visible height again.
    static void SmartScaleHeight(engine::Node* layer);
    /// Shrinks a node on a screen that is shorter than the design.
    static void SmartScaleHeightNoContentSize(engine::Node* node);
    static engine::Size getScaleContentSize();
    /// Between the world and the running level's camera layer; outside a level the point stays as it is.
    static engine::Vec2 ConvertToSmartScaleSpace(engine::Vec2 worldPoint);
    static engine::Vec2 ConvertToSmartScaleWolrdSpace(engine::Vec2 point);
    /// Sets the anchor without moving the node on screen.
    static void setSafeAnchor(engine::Node* node, float anchorX, float anchorY);

    static void AddColorGray(engine::Sprite* sprite);
    static void AddAllColorGray(engine::Node* node);
    /// Tints the sprite, unless it carries a tag above 0.
    static void handleColorOverlay(engine::Sprite* sprite, engine::Color3B color);
    static void setCascadeOpacityEnabledAll(engine::Node* node);

    /// Replaces every occurrence, from left to right.
    static std::string replace(const std::string& text, const std::string& pattern, const std::string& replacement);
    static std::string replaceCompress(const std::string& text, const std::string& pattern,
                                       const std::string& replacement);
    /// The pieces between any of the delimiter characters, empty ones included.
    static std::vector<std::string> split1(const std::string& text, const std::string& delimiters);
    static int string2Int(const std::string& text);
    static std::string int2String(int number);

    static char kiv62char(int digit);
    static int kiv62num(char digit);
    static int convert62To10(const std::string& text);
    static std::string convert10To62(int value, int width);
    /// Writes each run of two to eight '0' as one symbol, and back.
    static std::string compressZeros(std::string text);
    static std::string expandZeros(std::string text);

    static void setUserDataInt(const std::string& key, int value);
    static int getUserDataInt(const std::string& key, int fallback = 0);
    static void setUserDataBool(const std::string& key, bool value);
    static bool getUserDataBool(const std::string& key, bool fallback = false);

    // For callers outside this repository.
    static int GetRandomIndexForRatioArray1(const std::vector<int>& weights, unsigned count);
    static float ToAngle(float radians);
    static float ToRadian(float degrees);
    static float Square(float x) { return x * x; }
    static float GetLengthForLine(engine::Vec2 a, engine::Vec2 b);
    /// The vector of that length from a towards b; b itself when the two coincide.
    static engine::Vec2 GetPointForRate(engine::Vec2 a, engine::Vec2 b, float length);
    /// The line's y at x.
    static float GetLinePointForPositionY(engine::Vec2 a, engine::Vec2 b, float x);
    /// The line's x at y.
    static float GetLinePointForPositionX(engine::Vec2 a, engine::Vec2 b, float y);
    /// The points at every whole step from a towards b, a left out.
    static engine::PointArray GetLinePointArray(engine::Vec2 a, engine::Vec2 b, float step);
    /// Where the line through c and d meets that through a and b; c for parallel lines.
    static engine::Vec2 GetPointForTwoLine(engine::Vec2 a, engine::Vec2 b, engine::Vec2 c, engine::Vec2 d);
    static float GetBezierDot(float p0, float p1, float t);
    /// A random, widely swinging curve from a towards b; empty when the two coincide.
    static engine::PointArray GetBezierPointArray(engine::Vec2 a, engine::Vec2 b);
    static bool IsMove(engine::Vec2 a, engine::Vec2 b);
    /// Calls back after the delay as an action of the node.
    static void DelayFunctionN(std::function<void(engine::Node*)> callback, engine::Node* node, float delay);
    static void ResetCountDown(const std::string& key);
    static bool IsCountDownFinished(const std::string& key, int total);
    static std::string GetCountDownString(const std::string& key, int total);
    static void RunStar(const std::string& name);
    static void RunEnd(const std::string&) {}
    /// Enlarges a backdrop on a screen that is taller than the design.
    static void adaptBackGroudByWinSize(engine::Node* node);
    static engine::Color3B GetColorValue(int bubbleId);
    static void addColorOverlay(engine::Node* node, engine::Color3B color);
    static void handleColorOverlayWithName(engine::Sprite* sprite, engine::Color3B color,
                                           const std::string& textureFile);
    /// Replaces the first occurrence. The caller frees the result with `std::free`.
    static char* replace(char* text, char* from, char* to);
    /// Replaces the first occurrence. The result is the text itself or a buffer that the next call overwrites.
    static const char* replace_str(const char* text, const char* pattern, const char* replacement);
    /// As `replace_str`, again and again until the pattern is gone.
    static const char* replaceAll(const char* text, const char* pattern, const char* replacement);
    /// The number with thousands separators.
    static std::string intConvertChar(int number);
    static void setUserDataString(const std::string& key, const std::string& value);
    static std::string getUserDataString(const std::string& key, const std::string& fallback = {});
};

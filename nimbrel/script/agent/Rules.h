#pragma once

#include "nimbrel/script/agent/Step.h"

/// The rules of Catalogue.def that do not fit into their rows. Each reads its numbers in the order of its parameters,
/// and a call does not promise to do so for its arguments: braces and declarations do.
namespace kiv::rules {

// Variables and numbers.
struct Pair {
    float first, second;
};

void setCoderVariable(Step& step, Text name, Text value);
void askForVariables(Step& step, Text displayName);
void addToCustomVariable(Step& step, Text name, float amount);
/// A text that a script has put together; nothing, with an error, for one that has grown too long.
std::string bounded(Step& step, std::string text);
/// 0 abs, 1 floor, 2 ceil, 3 sqrt, 4 sin, 5 cos, 6 tan, 7 asin, 8 acos, 9 atan, 10 ln, 11 log10, 12 e^x, 13 10^x.
float applyFunction(Step& step, float number, int operation);
float remainderOf(Step& step, Pair dividendAndDivisor);
/// Adds a half and cuts toward zero, so -2.7 gives "-2".
std::string roundedText(float number);
float randomBetween(Pair bounds);

// Changes at once. The node may be null; numbers are then not read.
void setVisible(engine::Node* node, bool visible);
bool isHidden(const engine::Node* node);
engine::Vec2 positionOf(const engine::Node* node);
void setPosition(engine::Node* node, NumberVar x, NumberVar y);
void setRotation(engine::Node* node, float degrees);
void setScale(engine::Node* node, NumberVar x, NumberVar y);
void setEnabled(engine::Control* button, bool enabled);
void setSkin(skeleton::SkeletonNode* node, Text skin);
void setAnimation(skeleton::SkeletonNode* node, Text animation, bool loop);

/// What follows something that takes time.
struct Form {
    bool waits = false;
    const std::string* callbackTree = nullptr;

    bool isPlain() const { return !waits && !callbackTree; }
};
inline constexpr Form kGoOn;
inline constexpr Form kWait{.waits = true};
inline Form thenRun(TreeName tree) {
    return {.callbackTree = &tree};
}

struct Way {
    float x, y, toX, toY;
};

void rotate(Step& step, Key key, NumberVar seconds, NumberVar degrees, Form form);
void scale(Step& step, Key key, NumberVar seconds, NumberVar factor, Form form);
void fly(Step& step, Key key, Text file, Way way, Form form);
void countUp(Step& step, Key key, NumberVar seconds, NumberVar from, NumberVar to);
void fillBar(Step& step, Key key, NumberVar seconds, NumberVar from, NumberVar to);
void awaitTimeline(Step& step, Text id, Form form);
void stopSubFileTimeline(Step& step, Text path);
void callTree(Step& step, TreeName tree);
void startLoop(Step& step);
void notify(Step& step, Text name, Text parameter, engine::Node* node, Form form);
void showInterstitial(Step& step, Text placement);
void showVideo(Step& step, Text placement);
Status reportAndPoll(Step& step);

} // namespace kiv::rules

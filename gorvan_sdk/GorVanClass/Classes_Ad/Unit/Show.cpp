#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/Show.h"

#include <utility>

namespace ad {

void Show::begin(const Show& last, std::optional<float> bid) {
    _expectsShown = last._isShown || last._expectsShown;
    _bid = bid;
}

// Before there is any sign of this ad, it may be the last one's that is reported to have closed.
bool Show::takeClosed() {
    if (_expectsShown && !_isShown && !_gameWasLeft)
        return false;
    return !std::exchange(_isOver, true);
}

void Show::end() {
    _isOver = true;
    giveBackForGood();
}

void Show::fail(const std::string& message) {
    _hasFailed = true;
    answer(false, message);
}

float Show::getPatience() const {
    constexpr float kForAnAnswer = 10;
    /// Behind a full-screen ad the game stands still. Once it runs again, the ad has gone.
    constexpr float kAfterTheReturn = 10;
    constexpr float kBesideTheGame = 60;
    if (_gameWasLeft)
        return kAfterTheReturn;
    return _isShown ? kBesideTheGame : kForAnAnswer;
}

void Show::giveBackAtReward() const {
    if (_giveBack)
        _giveBack();
}

// Callbacks are taken out before they are called, for they may start the next show.
void Show::giveBackForGood() {
    if (const auto giveBack = std::exchange(_giveBack, nullptr))
        giveBack();
}

void Show::payReward() {
    if (const auto onReward = std::exchange(_caller.onReward, nullptr))
        onReward();
}

void Show::answer(bool shown, const std::string& message) {
    if (const auto onEnd = std::exchange(_caller.onEnd, nullptr))
        onEnd(shown, message);
}

} // namespace ad

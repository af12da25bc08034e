#pragma once

#include "engine/base/Ref.h"

#include <functional>
#include <optional>
#include <string>

namespace ad {

/// One show of a unit's ad, from the call that asks for it until the unit's next one: who waits for it, what it is
/// worth, and what was reported of it. Networks report late, twice, in any order and in part, so it judges what a
/// report means.
class Show : public engine::Ref {
public:
    /// Whoever asked for it. Each callback runs once at most.
    struct Caller {
        std::string page;
        std::function<void()> onReward;
        /// Hears whether the ad was shown, or else what was in the way.
        std::function<void(bool shown, const std::string& message)> onEnd;
    };

    explicit Show(Caller caller = {}) : _caller(std::move(caller)) {}

    /// The network has been asked. `last` is the unit's show before, of which it may still report.
    void begin(const Show& last, std::optional<float> bid);
    /// The game has been left since, and has come back.
    void noteReturn() { _gameWasLeft = true; }

    // The reports. Each returns whether it says something new of this show.
    bool takeShown() { return !std::exchange(_isShown, true); }
    /// In doubt it counts: nobody is to watch a video for nothing.
    bool takeReward() { return !std::exchange(_isRewarded, true); }
    bool takeClosed();
    /// The ad has gone, whether or not the network has said so.
    void end();
    /// Nothing came of it, and the caller hears why. If the ad comes up after all, it still rewards.
    void fail(const std::string& message);

    /// The ad has taken something from the game, such as its music. `giveBack` runs at the reward, when the player has
    /// got what they watched for, and once more when the ad has gone, whatever ends the show.
    void takeFromGame(std::function<void()> giveBack) { _giveBack = std::move(giveBack); }
    void giveBackAtReward() const;
    /// From then on the game's things may be with another ad.
    void giveBackForGood();

    /// From the call to the reward, or to the end without one. Meanwhile its format shows nothing else.
    bool isAwaited() const { return !_isRewarded && !_isOver && !_hasFailed; }
    /// Whether the ad covers the game, or may come up any moment. A video stays on screen after its reward.
    bool isOpen() const { return !_isOver && (_isShown || !_hasFailed); }
    bool isOver() const { return _isOver; }
    bool isReported() const { return _isShown || _isRewarded; }
    /// Of running game, without another report, after which it has ended.
    float getPatience() const;

    const std::string& getPage() const { return _caller.page; }
    /// What the unit's bidder had offered; a plain unit has no bids.
    std::optional<float> getBid() const { return _bid; }

    void payReward();
    void answer(bool shown, const std::string& message);
    void dropCallbacks() { _caller = {.page = _caller.page}; }

private:
    Caller _caller;
    std::function<void()> _giveBack;
    std::optional<float> _bid;
    /// The unit's network has told of a show before, so it will of this one.
    bool _expectsShown = false;
    bool _gameWasLeft = false;
    bool _isShown = false;
    bool _isRewarded = false;
    bool _hasFailed = false;
    bool _isOver = false;
};

} // namespace ad

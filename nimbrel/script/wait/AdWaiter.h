#pragma once

#include "nimbrel/host/KivAd.h"
#include "nimbrel/script/wait/WaitableStateBase.h"

namespace nimbrel {

/// Shows an ad, and succeeds with the first answer. Dropped before that, it tells the ads not to answer.
class AdWaiter : public WaitableStateBase {
public:
    explicit AdWaiter(std::string placement) : _placement(std::move(placement)) {}
    ~AdWaiter() override;

protected:
    /// What the ads are to call; from now on an answer is awaited.
    kivprotocol::AdCallback expectAnswer(EndDetail detail);

    std::string _placement;

private:
    bool _pending = false;
};

class InterstitialAdWaiter : public AdWaiter {
public:
    using AdWaiter::AdWaiter;

    void run(TrovikErrorInfo& error) override;
};

/// The end detail tells whether the reward was earned.
class RewardedAdWaiter : public AdWaiter {
public:
    using AdWaiter::AdWaiter;

    void run(TrovikErrorInfo& error) override;
};

} // namespace nimbrel

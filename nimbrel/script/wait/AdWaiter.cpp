/*
 * Shows ads through the KivAd singleton and turns the first answer into the end of the wait, with
 * a detail that says how it ended.
 */
#include "nimbrel/script/wait/AdWaiter.h"

using kivprotocol::KivAd;

namespace nimbrel {

AdWaiter::~AdWaiter() {
    if (_pending)
        KivAd::getInstance()->cancelShowCallback();
}

kivprotocol::AdCallback AdWaiter::expectAnswer(EndDetail detail) {
    _pending = true;
    return engine::whileAlive(this, [this, detail] {
        // Both callbacks of a rewarded ad share this flag, so a second answer changes nothing.
        if (!std::exchange(_pending, false))
            return;
        _state.detail = detail;
        onSuccessEnd();
    });
}

void InterstitialAdWaiter::run(TrovikErrorInfo&) {
    KivAd::getInstance()->show(_placement, expectAnswer(EndDetail::None));
}

void RewardedAdWaiter::run(TrovikErrorInfo&) {
    KivAd::getInstance()->showVideo(_placement, expectAnswer(EndDetail::Rewarded),
                                    expectAnswer(EndDetail::NotRewarded));
}

} // namespace nimbrel

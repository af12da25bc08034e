/*
 * Plays the part of an ad network: each request looks up the behaviour set for its unit and turns
 * it into calls of the library's natives, at once or after a delay in game time. Loads, bids and
 * tokens leave no state behind, while shows and consent change what is on screen until a player, a
 * test or a timer acts on it. Timers are registered with the Scheduler under this object, and the
 * full-screen ones live exactly as long as the ad they belong to.
 */
#include "java/standin/AdNetwork.h"

#include "engine/base/Scheduler.h"
#include "java/standin/Natives.h"

#include <utility>

using namespace engine;

namespace java {
namespace {

constexpr char kClosingTimer[] = "close";
constexpr char kPresenceTimer[] = "presence";
constexpr float kPresenceInterval = 5;

} // namespace

AdNetwork* AdNetwork::getInstance() {
    static auto* instance = new AdNetwork;
    return instance;
}

void AdNetwork::reset(bool consentIsSettled, std::function<void()> settleConsent) {
    // Pending timers would survive the assignment below and bring answers of the earlier run into
    // the new one. The assignment also drops every behaviour that was set, and it must come before
    // the two consent members are filled, or it would wipe them.
    Scheduler::getInstance()->unscheduleAll(this);
    *this = AdNetwork();
    _consentIsSettled = consentIsSettled;
    _settleConsent = std::move(settleConsent);
}

const AdBehaviour& AdNetwork::behaviourOf(const std::string& id) const {
    const auto own = _behaviours.find(id);
    return own == _behaviours.end() ? _default : own->second;
}

void AdNetwork::after(float seconds, std::function<void()> action) {
    // Without a delay the action runs inside this call. Otherwise it gets a timer of its own,
    // named by a growing number, which cannot clash with the named timers "close" and "presence".
    if (seconds <= 0)
        return action();
    Scheduler::getInstance()->schedule(
        this, std::to_string(++_timers), [action = std::move(action)](float) { action(); }, Timing::once(seconds));
}

// The behaviour is read now and not when the delay ends, so changing a unit leaves answers already
// under way as they were. The native's name is captured as a bare pointer and must outlive the
// delay, as a string literal does.
void AdNetwork::report(const char* native, const std::string& id, Arguments further, float delay) {
    const AdBehaviour& unit = behaviourOf(id);
    further.insert(further.begin(), id);
    // A silent unit gets no rounds, a normal one gets one, and a doubled one gets two.
    for (int left = unit.silent ? 0 : 1 + unit.doubled; left > 0; --left)
        after(delay, [=] { callNativeLater(native, further); });
}

void AdNetwork::init(const std::string& id, int type) {
    constexpr int kVideoHundred = 3;
    constexpr int kBannerHundred = 4;
    // Only the hundreds count: 312 / 100 is 3, a video. A unit that was never initialised counts
    // as an interstitial, the first Kind and so the value a new map entry gets.
    const int hundred = type / 100;
    _kinds[id] = hundred == kVideoHundred ? Kind::Video : hundred == kBannerHundred ? Kind::Banner : Kind::Interstitial;
}

void AdNetwork::load(const std::string& id) {
    const AdBehaviour& unit = behaviourOf(id);
    report("nativeOnAdStartLoading", id);
    if (unit.fills)
        report("nativeOnAdLoaded", id, {}, unit.delay);
    else
        report("nativeOnAdLoadError", id, {false, "no fill"}, unit.delay);
}

void AdNetwork::bid(const std::string& id) {
    const AdBehaviour& unit = behaviourOf(id);
    // A unit that fills but has a price of 0 is answered with an error too.
    if (unit.fills && unit.price > 0)
        report("nativeCallbackOnPriceReady", id, {unit.price}, unit.delay);
    else
        report("nativeCallbackOnPriceError", id, {"no bid"}, unit.delay);
}

void AdNetwork::giveToken(const std::string& id) {
    const AdBehaviour& unit = behaviourOf(id);
    if (!unit.fills)
        return report("nativeOnGotQueryInfoFailed", id, {}, unit.delay);
    if (!unit.encryptedCpm.empty())
        report("nativeCallbackOnGotEncryptCPM", id, {unit.encryptedCpm}, unit.delay);
    report("nativeOnGotQueryInfo", id, {"token of " + id}, unit.delay);
}

void AdNetwork::show(const std::string& id) {
    const AdBehaviour& unit = behaviourOf(id);
    // This comes before close, so showing a silent unit leaves an ad that is already on screen
    // untouched.
    if (unit.silent)
        return;
    if (_kinds[id] == Kind::Banner) {
        showBanner(id);
        return reportShow(id);
    }
    // An earlier ad is reported as closed before the new one is announced, and its timers end with
    // it.
    close();
    callNativeLater("nativeOnPauseGameByAd");
    reportShow(id);
    _fullScreen = Ad{id, _kinds[id]};
    // On a phone the game stands still behind an ad. Here it runs on, and would take a silent one for gone.
    Scheduler::getInstance()->schedule(
        this, kPresenceTimer, [this](float) { report("nativeOnAdShow", _fullScreen->id); },
        Timing::every(kPresenceInterval));
    if (!unit.fills) {
        close(); // There is nothing to see, but the library would wait for good.
    } else if (unit.closesAfter) {
        // The reward has to come first, because watchToEnd finds no ad once close has run.
        const auto finish = [this](float) {
            watchToEnd();
            close();
        };
        Scheduler::getInstance()->schedule(this, kClosingTimer, finish, Timing::once(*unit.closesAfter));
    }
}

void AdNetwork::reportShow(const std::string& id) {
    report("nativeOnAdShow", id);
    if (const AdBehaviour& unit = behaviourOf(id); unit.reportsPaidEvent)
        report("nativeOnAdmobPaidEvent", id, {unit.price});
}

void AdNetwork::showBanner(const std::string& id) {
    // Taking the id out first keeps it in the list once and moves it to the end, where banner
    // looks: with a and b visible, showing a again gives b, a. Hiding a then brings b back. A unit
    // that does not fill is only taken out.
    hideBanner(id);
    if (const AdBehaviour& unit = behaviourOf(id); unit.fills && !unit.silent)
        _visibleBanners.push_back(id);
}

void AdNetwork::hideBanner(const std::string& id) {
    std::erase(_visibleBanners, id);
}

std::optional<AdNetwork::Ad> AdNetwork::banner() const {
    return _visibleBanners.empty() ? std::nullopt : std::optional(Ad{_visibleBanners.back(), Kind::Banner});
}

bool AdNetwork::click() {
    if (_fullScreen)
        report("nativeOnAdClicked", _fullScreen->id);
    return _fullScreen.has_value();
}

bool AdNetwork::clickBanner() {
    const auto shown = banner();
    if (shown)
        report("nativeOnAdClicked", shown->id);
    return shown.has_value();
}

bool AdNetwork::watchToEnd() {
    if (!_fullScreen)
        return false;
    // The flag is set and its former value read in one step, so watching the same ad again gives
    // no second reward.
    const bool watchedBefore = std::exchange(_fullScreen->watched, true);
    if (!watchedBefore && _fullScreen->kind == Kind::Video && behaviourOf(_fullScreen->id).rewards)
        report("nativeOnVideoAdRewardGot", _fullScreen->id);
    return true;
}

bool AdNetwork::close() {
    if (!_fullScreen)
        return false;
    // The presence timer reads _fullScreen without a check, so it must be gone before the ad is.
    Scheduler::getInstance()->unschedule(this, kClosingTimer);
    Scheduler::getInstance()->unschedule(this, kPresenceTimer);
    // The ad leaves the screen before its end is reported, and a second close finds nothing and
    // returns false.
    report("nativeOnAdClosed", std::exchange(_fullScreen, std::nullopt)->id);
    return true;
}

void AdNetwork::askForConsent(bool onPlayersWish) {
    // The player's wish opens the dialog even when consent is settled, provided that asking is
    // switched on. While the dialog is open the library hears nothing; answerConsent tells it
    // later.
    if (_asksForConsent && (onPlayersWish || !_consentIsSettled))
        _showsConsentDialog = true;
    else
        callNativeLater("nativeUpdateGDPRConsent");
}

bool AdNetwork::answerConsent() {
    if (!std::exchange(_showsConsentDialog, false))
        return false;
    _consentIsSettled = true;
    // The callback comes from reset, which must have run before: calling an empty std::function
    // throws.
    _settleConsent();
    callNativeLater("nativeUpdateGDPRConsent");
    return true;
}

} // namespace java

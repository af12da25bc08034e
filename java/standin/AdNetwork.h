#pragma once

#include "java/JavaValue.h"

#include <functional>
#include <map>
#include <optional>

namespace java {

/// How the ad network treats one unit. As it stands here, every request is refused in the next frame.
struct AdBehaviour {
    /// Loads succeed, tokens are given, and shows come on screen.
    bool fills = false;
    /// The eCPM that a unit which fills bids; 0 is no bid.
    float price = 0;
    /// Seconds of game time until a load, a bid or a token is answered.
    float delay = 0;
    /// A video that is watched to its end gives its reward.
    bool rewards = true;
    /// Nothing is ever answered, and nothing comes on screen.
    bool silent = false;
    /// Every report comes twice.
    bool doubled = false;
    /// A show is followed by `nativeOnAdmobPaidEvent` with the price.
    bool reportsPaidEvent = false;
    /// Unless empty, it is reported unasked before each token.
    std::string encryptedCpm;
    /// For runs without a player: after so many seconds a full-screen ad is watched to its end and closed.
    std::optional<float> closesAfter;
};

/// The ad networks and the consent dialog of the Java stand-in. They answer the library later, through its exported
/// natives, and keep what is on screen as state that a host draws and a player or a test acts on. Main thread.
///
///     auto* ads = java::AdNetwork::getInstance();
///     ads->setDefault({.fills = true, .price = 5});
///     ads->set("unit id", {.fills = true, .delay = 50});
///     ...                                             // The game shows a video.
///     ads->watchToEnd();
///     ads->close();
///
/// `installStandIn` starts it afresh, so set it up after that.
class AdNetwork {
public:
    enum class Kind { Interstitial, Video, Banner };

    struct Ad {
        std::string id;
        Kind kind;
        bool watched = false;
    };

    static AdNetwork* getInstance();

    /// For the units that have no behaviour of their own. Both hold from the next request on.
    void setDefault(AdBehaviour behaviour) { _default = std::move(behaviour); }
    void set(const std::string& id, AdBehaviour behaviour) { _behaviours[id] = std::move(behaviour); }

    /// The interstitial or video that covers the game.
    const std::optional<Ad>& fullScreenAd() const { return _fullScreen; }
    /// Of those that are not hidden, the one that was shown last.
    std::optional<Ad> banner() const;

    // What a player does; false when there is nothing on screen to do it to.
    bool click();
    bool clickBanner();
    bool watchToEnd();
    bool close();

    /// Off at first: the library then hears at once that consent is settled.
    void setAsksForConsent(bool asks) { _asksForConsent = asks; }
    bool showsConsentDialog() const { return _showsConsentDialog; }
    /// Closes the dialog; the library does not learn whether with yes or no. From then on it opens only when the player
    /// asks for it, in later runs too.
    bool answerConsent();

    // What the methods of the Java class come to.
    void reset(bool consentIsSettled, std::function<void()> settleConsent);
    void init(const std::string& id, int type);
    void load(const std::string& id);
    void bid(const std::string& id);
    void giveToken(const std::string& id);
    void show(const std::string& id);
    void showBanner(const std::string& id);
    void hideBanner(const std::string& id);
    void askForConsent(bool onPlayersWish);

private:
    AdNetwork() = default;

    const AdBehaviour& behaviourOf(const std::string& id) const;
    void reportShow(const std::string& id);
    /// Calls the native with the id and the further arguments, as the unit behaves.
    void report(const char* native, const std::string& id, Arguments further = {}, float delay = 0);
    void after(float seconds, std::function<void()> action);

    AdBehaviour _default;
    std::map<std::string, AdBehaviour> _behaviours;
    std::map<std::string, Kind> _kinds;
    std::optional<Ad> _fullScreen;
    std::vector<std::string> _visibleBanners;
    unsigned _timers = 0;
    bool _asksForConsent = false;
    bool _showsConsentDialog = false;
    bool _consentIsSettled = false;
    std::function<void()> _settleConsent;
};

} // namespace java

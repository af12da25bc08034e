#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWEUpdates.h"

namespace ad::event {

/// What one platform gets of an event: a name, and how its value comes about.
struct AWEPlatformCustomBody {
    std::string name;
    AWEWorthSendType send = AWEWorthSendType::noSend;
    float value = 1;
};

struct AWEEcmpThreshold {
    double min;
    std::string suffix;
};

/// One send for each threshold that the highest interstitial request has passed, named by its suffix.
struct AWEDynamicCustom : AWEPlatformCustomBody {
    std::string ecpmField;
    std::vector<AWEEcmpThreshold> thresholds;
};
using AWEDynamicFacebookCustom = AWEDynamicCustom;
using AWEDynamicAdjustCustom = AWEDynamicCustom;

/// An event's member "sendPlatform": where the event goes, and what then becomes of its counters.
class AWESendPlatform {
public:
    explicit AWESendPlatform(const Items& members);

    void sendMsgToPlatform() const;

private:
    void _initUpdateData(const Items& members);
    void _initPlatforms(const Items& members);
    void _initCustomInt(const Items& items);
    void _initFirebase(const Items& items);
    void _initFacebook(const Items& items);

    void _sendEvents() const;
    void _updateSendedValueAndData() const;
    void sendToGoogleAds() const;
    void sendToFacebook() const;
    void sendToFirebase() const;
    void sendToAdjust(const AWEPlatformCustomBody& body) const;
    void countInTheUsersRecord() const;

    float valueOf(const AWEPlatformCustomBody& body) const;
    /// With its placeholders filled.
    std::string nameOf(const AWEPlatformCustomBody& body) const;
    std::string _replaceEventName(const std::string& key) const;
    std::string _replaceTypeDayWorthLevel(int day) const;

    std::optional<AWEWorthUpdate> _worthUpdate;
    std::optional<AWETimeUpdate> _timeUpdate;
    int _googleS2SType = 0;
    std::string _googleCustomName;
    float _googlePurchaseValue = -1;
    int _customIntPos = -1;
    int _customIntValue = -1;
    int _facebookIndex = -1;
    AWEPlatformCustomBody _facebook, _firebase, _googleARO;
    std::optional<AWEPlatformCustomBody> _facebookCustom, _tiktok, _adjust;
    AWEDynamicFacebookCustom _dynamicFacebook;
    AWEDynamicAdjustCustom _dynamicAdjust;
};

// For callers outside this repository.
/// Lets the statistics hold what that platform was told against the campaign that brought the user.
void sendFacebookPurchaseDebugEvent(float value);

} // namespace ad::event

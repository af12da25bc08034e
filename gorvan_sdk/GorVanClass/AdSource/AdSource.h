#pragma once

#include "engine/base/Json.h"
#include "engine/base/Ref.h"

namespace adsource {

/// Who has answered the question where the install came from. The numbers are stored.
enum AdSourceFromType : int {
    FacebookApi = 0,
    ServerToServer = 1,
    ReferrerBroadcast = 2, ///< Only a priority: the broadcast's answers are kept as `GoogleReferrerApi`.
    GoogleReferrerApi = 3,
    GoogleS2SApi = 4,
    Adjust = 5,
    FacebookContentProvider = 6,
    Unset = 99,
};

/// The families of channels, by the numbers that configuration files use.
enum ChannelPlatform : int {
    kChannelFacebook = 0,
    kChannelGoogle = 1,
    kChannelPush = 2,
    kChannelUnityAds = 3,
    kChannelIronSource = 4,
    kChannelChartboost = 5,
    kChannelVungle = 6,
    kChannelTapjoy = 7,
    kChannelApplovin = 8,
    kChannelMintegral = 9,
    kChannelAppleSearchAds = 10,
    kChannelTikTok = 11,
    kChannelUnknown = 12,
    kChannelNone = 13,
};

struct AdSourceValues {
    AdSourceFromType _fromType = Unset;
    std::string _channel{};
    std::string _subChannelFrom{};
    std::string _subChannelCreative{};
    std::string _country{};
    float _price = 0;
    std::string _campaignId{};
    std::string _fbDeeplink{};
};

/// One source's answer to where the install came from.
class AdSource : public engine::Ref, public AdSourceValues {
public:
    bool init(AdSourceValues values = {});
    /// An object that lacks a required member leaves the record as it is.
    void initWithJsonObject(const engine::Json& object);
    engine::Json::Object toJson() const;

    /// The answer with the highest one counts; 0 while unset.
    int getPriority() const;
    static int getPriorityByFromType(AdSourceFromType type);
    ChannelPlatform getChannelPlatform() const;
    /// The deep link within the 100 characters of an event's property; what other properties say anyway goes first.
    std::string getProcessedFbDeeplink() const;

    // For callers outside this repository.
    bool init(AdSourceFromType type, std::string channel, std::string subChannelFrom, std::string subChannelCreative,
              std::string country, float price, std::string campaignId, std::string fbDeeplink);
};

} // namespace adsource

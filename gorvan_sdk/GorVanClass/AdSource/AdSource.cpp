/*
 * Carries one answer about an install between memory and JSON, ranks it against other answers and
 * shortens its deep link. The init overloads and a successful JSON read end in one assignment of
 * all values, so nothing of the former record remains. toJson writes the same short keys that
 * initWithJsonObject reads, and the two must change together.
 */
#include "gorvan_sdk/GorVanClass/AdSource/AdSource.h"

#include "gorvan_sdk/GorVanClass/AdSource/ReferrerParser.h"
#include "gorvan_sdk/GorVanClass/Base/NameTable.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Base/Utf8.h"

using engine::Json;

namespace adsource {
namespace {

// Several spellings lead to one platform. A channel that is not listed becomes kChannelUnknown in
// getChannelPlatform.
const gorvan::NameTable<ChannelPlatform> kChannels{
    {"", kChannelNone},
    {"facebook", kChannelFacebook},
    {"apps.facebook.com", kChannelFacebook},
    {"apps.instagram.com", kChannelFacebook},
    {"(not%20set)", kChannelFacebook},
    {"GoogleS2S", kChannelGoogle},
    {"google-play", kChannelGoogle},
    {"gclid", kChannelGoogle},
    {"google", kChannelGoogle},
    {"adsplayload", kChannelGoogle},
    {"youtubeads", kChannelGoogle},
    {"Google Ads ACI", kChannelGoogle},
    {"push", kChannelPush},
    {"unityads", kChannelUnityAds},
    {"ironsource", kChannelIronSource},
    {"chartboost", kChannelChartboost},
    {"vungle", kChannelVungle},
    {"tapjoy", kChannelTapjoy},
    {"applovin", kChannelApplovin},
    {"Applovin", kChannelApplovin},
    {"mintegral", kChannelMintegral},
    {"Apple Search Ads", kChannelAppleSearchAds},
    {"Tik Tok For Business", kChannelTikTok},
};

constexpr std::size_t kLongestDeeplink = 100;

} // namespace

bool AdSource::init(AdSourceValues values) {
    // Assigns only the value part of the object, leaving the reference count of its other base
    // alone.
    static_cast<AdSourceValues&>(*this) = std::move(values);
    return true;
}

bool AdSource::init(AdSourceFromType type, std::string channel, std::string subChannelFrom,
                    std::string subChannelCreative, std::string country, float price, std::string campaignId,
                    std::string fbDeeplink) {
    return init(AdSourceValues{type, std::move(channel), std::move(subChannelFrom), std::move(subChannelCreative),
                               std::move(country), price, std::move(campaignId), std::move(fbDeeplink)});
}

void AdSource::initWithJsonObject(const Json& object) {
    // All six are tested before anything is assigned, so a partial object cannot leave a
    // half-filled record. The campaign id and the deep link are not required.
    for (const char* required : {"ft", "ch", "scf", "scc", "c", "p"})
        if (!object.contains(required))
            return;
    init({._fromType = static_cast<AdSourceFromType>(object["ft"].asInt()),
          ._channel = object["ch"].asString(),
          ._subChannelFrom = object["scf"].asString(),
          ._subChannelCreative = object["scc"].asString(),
          ._country = object["c"].asString(),
          ._price = object["p"].asFloat(),
          ._campaignId = object["cmpid"].asString(),
          ._fbDeeplink = object["fbdl"].asString()});
}

Json::Object AdSource::toJson() const {
    return {
        {"ft", static_cast<int>(_fromType)},
        {"ch", _channel},
        {"scf", _subChannelFrom},
        {"scc", _subChannelCreative},
        {"c", _country},
        {"cmpid", _campaignId},
        {"p", _price},
        {"fbdl", _fbDeeplink},
    };
}

// A referrer answer that names Facebook ranks like Facebook's own: 4 instead of 1, which puts it
// above Adjust with 3. Only the exact channel "facebook" counts, not the other names that
// kChannels maps to that platform.
int AdSource::getPriority() const {
    const bool isReferrer = _fromType == ReferrerBroadcast || _fromType == GoogleReferrerApi;
    return getPriorityByFromType(isReferrer && _channel == "facebook" ? FacebookApi : _fromType);
}

// The enum's numbers are identities, not ranks: FacebookApi is 0 yet ranks 4. Unset and any
// unlisted number rank 0, below every real source.
int AdSource::getPriorityByFromType(AdSourceFromType type) {
    switch (type) {
    case GoogleS2SApi: return 6;
    case FacebookContentProvider: return 5;
    case FacebookApi: return 4;
    case Adjust: return 3;
    case ServerToServer: return 2;
    case ReferrerBroadcast:
    case GoogleReferrerApi: return 1;
    default: return 0;
    }
}

ChannelPlatform AdSource::getChannelPlatform() const {
    return kChannels.find(_channel).value_or(kChannelUnknown);
}

// Removes parts one at a time and stops as soon as the link fits, so the order decides what
// survives: the prefix goes first, then the creative, then the pid. If a link of 130 bytes loses
// 20 with the prefix, 110 is still too long and the creative goes too; should that leave 85, the
// pid stays. A link of exactly 100 bytes is unchanged.
std::string AdSource::getProcessedFbDeeplink() const {
    const std::string creative = (namesItsCreative(_fbDeeplink) ? "&creative_name=" : "&video=") + _subChannelCreative;
    std::string link = _fbDeeplink;
    for (const std::string& dispensable : {deepLinkPrefix(), creative, "pid=" + _subChannelFrom})
        if (link.size() > kLongestDeeplink)
            link = deleteSubString(link, dispensable);
    // When the removals were not enough, the end is cut off and at most 99 bytes remain.
    return link.size() > kLongestDeeplink ? gorvan::firstBytes(link, kLongestDeeplink - 1) : link;
}

} // namespace adsource

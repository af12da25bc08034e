#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AWESendPlatform.h"

#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/GoogleConversions.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using namespace engine;
using namespace gorvan;

namespace ad::event {
namespace {

const Setting<float> kFacebookPurchases{"facebook_purchase_debug"};

const NameTable<S2SEVENT_TYPE> kConversionNames{
    {"FIRST_OPEN_TYPE", FIRST_OPEN_TYPE},
    {"IN_APP_PURCHASE", IN_APP_PURCHASE},
    {"VIEW_ITEM_LIST", VIEW_ITEM_LIST},
    {"VIEW_ITEM", VIEW_ITEM},
    {"ADD_TO_CART", ADD_TO_CART},
    {"SESSION_START", SESSION_START},
    {"VIEW_SEARCH_RESULTS", VIEW_SEARCH_RESULTS},
    {"ECOMMERCE_PURCHASE", ECOMMERCE_PURCHASE},
    {"CUSTOME_TYPE", CUSTOME_TYPE},
};

constexpr const char* kMaxRequestField = "maxAdRequestEcpm";

AdWorthEventDataUtils& counters() {
    return *AdWorthEventDataUtils::getInstance();
}

int _getS2SEventType(const std::string& name) {
    const auto type = kConversionNames.find(name);
    QZASSERT(type.has_value(), "【AWE】GoogleS2S拼写错误！");
    return type ? *type : 0;
}

AWEPlatformCustomBody plainBody(const Items& items) {
    return {items["name"].asString(), _initSendType(items), _initFloat("value", 1, items, kOptional)};
}

/// Its value is a whole number.
AWEPlatformCustomBody customBody(const Items& items, const std::string& nameKey = "name") {
    return {_initString(nameKey, "", items), _initSendType(items),
            static_cast<float>(_initInt("value", -1, items, kOptional))};
}

AWEDynamicCustom dynamicBody(const Items& items) {
    AWEDynamicCustom body{customBody(items, "baseName"), _initString("ecpmField", kMaxRequestField, items)};
    for (const Json& threshold : items["thresholds"].asArray())
        if (threshold.isObject())
            body.thresholds.push_back({threshold["min"].asDouble(), threshold["suffix"].asString()});
    return body;
}

std::vector<AWEPlatformCustomBody> passedThresholds(const AWEDynamicCustom& body) {
    const float ecpm =
        body.ecpmField == kMaxRequestField ? counters().getMaxAdRequestEcpm(AdShowType::Interstitial) : 0;
    std::vector<AWEPlatformCustomBody> passed;
    for (const AWEEcmpThreshold& threshold : body.thresholds)
        if (threshold.min < ecpm)
            passed.push_back({body.name + threshold.suffix, body.send, body.value});
    return passed;
}

std::string _replaceTypeLvAvgEcpm() {
    // Floats, like the average: as doubles 0.9 and 1.8 would lie above an average of just that much.
    constexpr float kLevels[] = {0.1f, 0.3f, 0.6f, 0.9f, 1.2f, 1.8f, 2.5f, 3.5f, 4.5f,
                                 5.5f, 6.5f, 7.5f, 8.5f, 10,   12,   14,   17,   20};
    float reached = kLevels[0];
    for (const float level : kLevels)
        if (counters().pre20InterAvgEcpm >= level)
            reached = level;
    return format("%02g", reached * 10);
}

struct Placeholder {
    std::size_t begin, length;
};

/// The first "${key}" from that place on.
std::optional<Placeholder> findPlaceholder(const std::string& name, std::size_t from) {
    for (auto begin = name.find("${", from); begin != name.npos; begin = name.find("${", begin + 1))
        if (const auto end = name.find('}', begin); end != name.npos && end > begin + 2)
            return Placeholder{begin, end + 1 - begin};
    return std::nullopt;
}

} // namespace

void sendFacebookPurchaseDebugEvent(float value) {
    constexpr int kTotalPlace = 25;
    constexpr int kCampaignPlace = 23;
    auto* user = gtuser2::GTUser::getInstance();
    user->QZInternalsetCustomInt(kTotalPlace, truncated(kFacebookPurchases.add(value) * 1000));
    const std::string campaign = adsource::AdSourceUtils::getInstance()->getCurrentSubChannelFrom();
    for (int kind = 1; const char* mark : {"RIG", "MIG", "NMG", "POG"}) {
        if (campaign.find(mark) != campaign.npos)
            return user->QZInternalsetCustomInt(kCampaignPlace, kind);
        ++kind;
    }
}

AWESendPlatform::AWESendPlatform(const Items& members) {
    _initUpdateData(members);
    _initPlatforms(members);
}

void AWESendPlatform::_initUpdateData(const Items& members) {
    if (members.contains("worthUpdate"))
        _worthUpdate.emplace(members["worthUpdate"]);
    if (members.contains("timeUpdate"))
        _timeUpdate.emplace(members["timeUpdate"]);
}

void AWESendPlatform::_initPlatforms(const Items& members) {
    if (members.contains("googles2s"))
        _googleS2SType = _getS2SEventType(members["googles2s"].asString());
    _googleCustomName = members["googleCustom"].asString();
    _googlePurchaseValue = members["googlePurchase"].asFloat();
    _googleARO = plainBody(members["googleARO"]);
    if (members.contains("firebase"))
        _initFirebase(members["firebase"]);
    if (members.contains("facebook"))
        _initFacebook(members["facebook"]);
    if (members.contains("facebookCustom"))
        _facebookCustom = customBody(members["facebookCustom"]);
    if (members.contains("dynamicFacebookCustom"))
        _dynamicFacebook = dynamicBody(members["dynamicFacebookCustom"]);
    if (members.contains("dynamicAdjustCustom"))
        _dynamicAdjust = dynamicBody(members["dynamicAdjustCustom"]);
    if (members.contains("tiktok"))
        _tiktok = customBody(members["tiktok"]);
    if (members.contains("adJust"))
        _adjust = customBody(members["adJust"]);
    if (members.contains("customInt"))
        _initCustomInt(members["customInt"]);
}

void AWESendPlatform::_initCustomInt(const Items& items) {
    _customIntPos = _initInt("pos", -1, items);
    _customIntValue = _initInt("value", -1, items);
}

// The member "rep" says that another event has the same name or index on purpose.
void AWESendPlatform::_initFirebase(const Items& items) {
    hasNeeded(items, "name");
    _firebase = plainBody(items);
    if (!items.contains("rep"))
        _checkKeyisExist(kFirebaseEvents, _firebase.name);
}

void AWESendPlatform::_initFacebook(const Items& items) {
    _facebookIndex = _initInt("idx", -1, items);
    _facebook = plainBody(items);
    if (!items.contains("rep"))
        _checkKeyisExist(kFacebookEvents, _facebookIndex);
}

void AWESendPlatform::sendMsgToPlatform() const {
    _sendEvents();
    _updateSendedValueAndData();
}

void AWESendPlatform::_sendEvents() const {
    sendToGoogleAds();
    sendToFacebook();
    sendToFirebase();
    if (const float revenue = valueOf(_googleARO); revenue > 0)
        GorvanPlatform::sendFirebaseOnAdShowEvent("admob", "banner", "level_end", revenue * 1000);
    if (_tiktok)
        AdWorthEventUtils::sendTiktokEvent(nameOf(*_tiktok), valueOf(*_tiktok));
    if (_adjust)
        sendToAdjust(*_adjust);
    for (const AWEPlatformCustomBody& body : passedThresholds(_dynamicAdjust))
        sendToAdjust(body);
    countInTheUsersRecord();
}

void AWESendPlatform::_updateSendedValueAndData() const {
    if (_worthUpdate)
        _worthUpdate->updateData();
    if (_timeUpdate)
        _timeUpdate->updateData();
}

void AWESendPlatform::sendToGoogleAds() const {
    const std::string& token = counters().googleS2SDeviceToken;
    const std::string& linkId = counters().googleS2SLinkId;
    if (_googleS2SType != 0)
        SendGoogleEvent(token, linkId, nullptr, _googleS2SType);
    if (!_googleCustomName.empty())
        SendCustomEvent(token, linkId, _googleCustomName, nullptr);
    if (_googlePurchaseValue > 0)
        SendGoogleEventInAppPurchase(token, linkId, nullptr, _googlePurchaseValue);
}

void AWESendPlatform::sendToFacebook() const {
    auto* events = AdWorthEventUtils::getInstance();
    if (_facebookCustom)
        events->setFacebookCustomEventIdxAndValue(nameOf(*_facebookCustom), valueOf(*_facebookCustom));
    for (const AWEPlatformCustomBody& body : passedThresholds(_dynamicFacebook))
        events->setFacebookCustomEventIdxAndValue(nameOf(body), valueOf(body));
    if (_facebookIndex >= 0)
        events->setFacebookEventIdxAndValue(_facebookIndex, valueOf(_facebook));
    if (_facebookIndex == FacebookQueue::kPurchaseIndex)
        sendFacebookPurchaseDebugEvent(valueOf(_facebook));
}

void AWESendPlatform::sendToFirebase() const {
    if (_firebase.name.empty())
        return;
    auto* analytics = kivAnalytics::KivGoogleAnalytics::getInstance();
    if (_firebase.send == AWEWorthSendType::fixed || (_worthUpdate && _firebase.send != AWEWorthSendType::noSend))
        analytics->onKivAnalyticsEventPurchase(nameOf(_firebase), valueOf(_firebase));
    else
        analytics->onKivAnalyticsEventNoParam(nameOf(_firebase));
}

void AWESendPlatform::sendToAdjust(const AWEPlatformCustomBody& body) const {
    const std::string token = AdWorthEventUtils::getInstance()->getAdjustEventTokenWithName(nameOf(body));
    if (!token.empty())
        AdWorthEventUtils::sendAdJustEvent(token, valueOf(body));
}

void AWESendPlatform::countInTheUsersRecord() const {
    if (_customIntPos < 0 || _customIntValue < 0)
        return;
    auto* user = gtuser2::GTUser::getInstance();
    const double sum = static_cast<double>(user->getCustomInt(_customIntPos)) + _customIntValue;
    user->QZInternalsetCustomInt(_customIntPos, truncated(sum));
}

float AWESendPlatform::valueOf(const AWEPlatformCustomBody& body) const {
    if (body.send == AWEWorthSendType::fixed)
        return body.value;
    return _worthUpdate ? _worthUpdate->getBeSentWorth(body.send, body.value) : 0;
}

// Every placeholder gets the text of the first.
std::string AWESendPlatform::nameOf(const AWEPlatformCustomBody& body) const {
    std::string name = body.name;
    auto place = findPlaceholder(name, 0);
    const std::string text = place ? _replaceEventName(name.substr(place->begin + 2, place->length - 3)) : "";
    for (; place; place = findPlaceholder(name, place->begin + text.size()))
        name.replace(place->begin, place->length, text);
    return name;
}

std::string AWESendPlatform::_replaceEventName(const std::string& key) const {
    if (key == "LvAvgEcpm")
        return _replaceTypeLvAvgEcpm();
    if (key == "day2WorthLevel")
        return _replaceTypeDayWorthLevel(2);
    return key == "day4WorthLevel" ? _replaceTypeDayWorthLevel(4) : "";
}

std::string AWESendPlatform::_replaceTypeDayWorthLevel(int day) const {
    if (!_worthUpdate)
        return "";
    const float level = counters().getV3SendedWorthLevel(_worthUpdate->getKey());
    std::string text = format("Day%d_Value%.*f", day, level == std::trunc(level) ? 0 : 1, level);
    std::ranges::replace(text, '.', '_');
    return text;
}

} // namespace ad::event

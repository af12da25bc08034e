#include "gorvan_sdk/GorVanClass/AdSource/Conversion/AdMobResponseEvent.h"

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/CampaignCountries.h"
#include "gorvan_sdk/GorVanClass/AdSource/ReferrerParser.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"

using engine::Json;

namespace {

constexpr const char* kChannel = "GoogleS2S";

std::vector<std::string> piecesOf(const std::string& text, const std::string& delimiter) {
    std::vector<std::string> pieces = split1(text, delimiter);
    std::erase(pieces, "");
    return pieces;
}

/// Our own campaigns are named in eight fields: a mark and the country come first, and the two factors of the price
/// stand somewhere as @1.5@ and &2&.
AdMobResponseEvent fromCampaign(const std::string& name, std::int64_t customerId) {
    if (name.empty())
        return AdMobResponseEvent::failure("[err 2]:");
    const auto fields = piecesOf(name, "_");
    const auto bid = piecesOf(name, "@");
    const auto factor = piecesOf(name, "&");
    if (fields.size() != 8 || bid.size() != 3 || factor.size() != 3)
        return {kChannel, name, "", "", 0, ATTRIBUTED_TYPE};
    const char* country = adsource::kCampaignCountries.find(fields[0].substr(1)).value_or("");
    const float price = adsource::readPrice(bid[1]) * adsource::readPrice(factor[1]);
    return {kChannel, name, std::to_string(customerId), country, price, ATTRIBUTED_TYPE};
}

} // namespace

AdMobResponseEvent AdMobResponseEvent::failure(std::string error) {
    AdMobResponseEvent event(FAILED_TYPE);
    event.SetErrorMsg(std::move(error));
    return event;
}

AdMobResponseEvent AdMobResponseEvent::fromReply(const std::string& body) {
    std::string error;
    const Json reply = Json::parse(body, &error);
    const Json& events = reply["ad_events"];
    if (!error.empty())
        return failure("[err 3]: no Response data");
    if (!events.isArray())
        return failure("[err 7]:" + body);
    if (events.asArray().empty()) {
        const bool isClean = reply["errors"].asArray().empty() && reply["attributed"] == Json(false);
        return isClean ? AdMobResponseEvent(NOT_ATTRIBUTED_TYPE) : failure("[err 6]:" + body);
    }
    const Json& first = events.asArray().front();
    if (!first.isObject())
        return failure("[err 1]:" + body);
    return fromCampaign(first["campaign_name"].asString(), first["external_customer_id"].asInt64());
}

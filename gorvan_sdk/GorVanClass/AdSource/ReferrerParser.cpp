/*
 * Finds out from an install referrer or deep link which channel brought the user, and cuts
 * campaign details out of the link. It works by plain text search, with `readUrlParam` as the
 * common tool. Only links that begin with the app's own prefix are read as deep links.
 */
#include "gorvan_sdk/GorVanClass/AdSource/ReferrerParser.h"

#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"

#include <cmath>

namespace adsource {
namespace {

struct Hint {
    const char* anywhere;
    const char* channel;
};

// The first row whose text occurs anywhere wins, so the order matters when a referrer holds
// several.
constexpr Hint kHints[] = {
    {"mat_click_id", "mat_click_id"},
    {"adsplayload=CAE", "adsplayload"},
    {"campaigntype=a&network=", "campaigntype=a"},
    {"pcampaignid=inline|youtubeads", "youtubeads"},
};

bool isDeepLink(const std::string& text) {
    const std::string prefix = deepLinkPrefix();
    // Every text starts with an empty prefix, so without this test each referrer would count as a
    // deep link while no host is set.
    return !prefix.empty() && text.starts_with(prefix);
}

} // namespace

std::string deepLinkPrefix() {
    const std::string& host = gorvan::Deployment::getInstance()->deepLinkHost;
    return host.empty() ? "" : "dizurir://" + host;
}

std::string readUrlParam(const std::string& text, const std::string& name) {
    const std::size_t key = text.find(name + '=');
    if (key == text.npos)
        return {};
    const std::size_t value = key + name.size() + 1;
    // For "pid" in "x=1&pid=ab&c=2" the value starts at 8 and the "&" is at 10, giving "ab".
    // Without a further "&" the count becomes huge and `substr` stops at the end of the text.
    return text.substr(value, text.find('&', value) - value);
}

float readPrice(const std::string& text) {
    // Cuts at the first character that cannot belong to a number, so "1.5USD" is read as "1.5".
    const float price = string2Float(text.substr(0, text.find_first_not_of(" +-.0123456789eE")));
    return std::isfinite(price) ? price : 0;
}

std::string parseGoogleReferrerBoradcast(const std::string& referrer) {
    // An explicit source outranks the deep link test and the hints.
    if (std::string source = readUrlParam(referrer, "utm_source"); !source.empty())
        return source;
    if (isDeepLink(referrer))
        return "facebook";
    for (const Hint& hint : kHints)
        if (referrer.find(hint.anywhere) != referrer.npos)
            return hint.channel;
    return referrer.starts_with("gclid") ? "gclid" : "";
}

void parseFacebookApiReferrer(const std::string& link, std::string& subChannelFrom, std::string& subChannelCreative,
                              std::string& country, float& price, std::string& campaignId, std::string& fbDeeplink) {
    if (!isDeepLink(link))
        return;
    const bool isNamed = namesItsCreative(link);
    subChannelFrom = readUrlParam(link, "pid");
    subChannelCreative = readUrlParam(link, isNamed ? "creative_name" : "video");
    country = readUrlParam(link, "country");
    price = readPrice(readUrlParam(link, isNamed ? "ecpm" : "price"));
    campaignId = readUrlParam(link, "campaign_id");
    if (isNamed)
        fbDeeplink = link;
}

bool namesItsCreative(const std::string& link) {
    return link.find("creative_name") != link.npos;
}

} // namespace adsource

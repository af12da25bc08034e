#pragma once

#include <string>

/// Reads install referrers and deep links. Nothing is decoded: values come as they stand in the text.
namespace adsource {

/// What the app's deep links begin with; empty while the settings name no host for them.
std::string deepLinkPrefix();

/// From the first "name=", also inside a longer name, up to the next "&".
std::string readUrlParam(const std::string& text, const std::string& name);
/// The decimal number at the start of a text; 0 when there is none, or a float cannot hold it.
float readPrice(const std::string& text);

/// The channel; empty when the referrer gives no hint.
std::string parseGoogleReferrerBoradcast(const std::string& referrer);
inline std::string parseGoogleReferrerApi(const std::string& referrer) {
    return parseGoogleReferrerBoradcast(referrer);
}

/// Leaves all results as they are unless the link is one of this app's; `fbDeeplink` also unless it names its creative.
void parseFacebookApiReferrer(const std::string& link, std::string& subChannelFrom, std::string& subChannelCreative,
                              std::string& country, float& price, std::string& campaignId, std::string& fbDeeplink);
/// Links come in two generations: the newer one has "creative_name" and "ecpm" in place of "video" and "price".
bool namesItsCreative(const std::string& link);

} // namespace adsource

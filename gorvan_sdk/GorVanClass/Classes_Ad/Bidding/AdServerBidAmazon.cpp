/*
 * Builds the bid point that an amazon unit adds to the server request, sending its token as the
 * encoded price points.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidAmazon.h"

namespace ad {
namespace {

const char* slotSizeOf(AdShowType format) {
    switch (format) {
    case AdShowType::Banner: return "320x50";
    case AdShowType::Interstitial: return "Interstitial";
    // Video gets this too, as only two formats have a slot size.
    default: return "Unknown";
    }
}

} // namespace

engine::Json::Object AdServerBidAmazon::_packagingPoint(const std::string& token) {
    return {
        {"placement_id", _unit->getAdId()},
        {"slot_size", slotSizeOf(getAdShowType())},
        {"encoded_price_points", token},
    };
}

} // namespace ad

/*
 * Answers every question about an ad kind from one constant table that gives its name, format,
 * network and whether it bids. A configured name becomes a kind through a search by name, which
 * may find nothing. The other functions take a kind and go through rowOf, which falls back to the
 * unknown row, so a stray number still gets an answer. A new kind needs its row here as well as
 * its number in the enum; without the row it would be treated as unknown.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"

#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"

#include <algorithm>

namespace ad {
namespace {

// One row of the table. The rows are filled by position, so the order of the fields must match the
// order in which the rows list them, with code and name side by side for NAMED.
struct Kind {
    AdType code;
    std::string_view name;
    AdShowType format;
    // Several kinds share kPlatformOther, so this number alone can't tell Vungle from Applovin.
    AdPlatform network;
    // Rows that end after the network leave this false.
    bool bids = false;
};

// Stands in the rows for a bare true, so that the last column can be read.
constexpr bool kBids = true;

// Yields two initialisers, the enumerator and its spelling, so a name can't drift from its code.
// Renaming an enumerator therefore changes both the word that findAdType accepts and what
// getAdNetworkWord cuts out of it.
#define NAMED(kind) kind, #kind

using enum AdShowType;

/// The unknown kind stands last.
constexpr Kind kKinds[] = {
    {NAMED(AdType_Interstitial_Admob), Interstitial, kPlatformAdmob},
    {NAMED(AdType_Interstitial_Chartboost_Bid), Interstitial, kPlatformChartboost, kBids},
    {NAMED(AdType_Interstitial_Applovin), Interstitial, kPlatformOther},
    {NAMED(AdType_Interstitial_Vungle), Interstitial, kPlatformOther},
    {NAMED(AdType_Interstitial_Unity), Interstitial, kPlatformUnity},
    {NAMED(AdType_Interstitial_IronSource), Interstitial, kPlatformIronSource},
    {NAMED(AdType_Interstitial_Facebook_Bid), Interstitial, kPlatformFacebook, kBids},
    {NAMED(AdType_Interstitial_Pangle), Interstitial, kPlatformPangle},
    {NAMED(AdType_Interstitial_Pangle_Bid), Interstitial, kPlatformPangle, kBids},
    {NAMED(AdType_Interstitial_Amazon_Bid), Interstitial, kPlatformAmazon, kBids},
    {NAMED(AdType_Interstitial_Admob_Bid), Interstitial, kPlatformAdmob, kBids},
    {NAMED(AdType_Interstitial_Inmobi_Bid), Interstitial, kPlatformInmobi, kBids},
    {NAMED(AdType_Interstitial_Fyber), Interstitial, kPlatformFyber},
    {NAMED(AdType_Interstitial_Verve), Interstitial, kPlatformVerve},
    {NAMED(AdType_Interstitial_Bigo_Bid), Interstitial, kPlatformBigo, kBids},
    {NAMED(AdType_Interstitial_Admob_bidding_bind), Interstitial, kPlatformAdmob},
    {NAMED(AdType_Interstitial_Applovin_MAX), Interstitial, kPlatformApplovinMax, kBids},
    {NAMED(AdType_Interstitial_Applovin_MAX_Pool), Interstitial, kPlatformApplovinMax},
    {NAMED(AdType_Interstitial_Mintegral_Bid), Interstitial, kPlatformMintegral, kBids},
    {NAMED(AdType_Interstitial_IronSource_Bid), Interstitial, kPlatformIronSource, kBids},
    {NAMED(AdType_Native_Gorvan), Interstitial, kPlatformOther},
    {NAMED(AdType_Video_Admob), Video, kPlatformAdmob},
    {NAMED(AdType_Video_Chartboost_Bid), Video, kPlatformChartboost, kBids},
    {NAMED(AdType_Video_Vungle), Video, kPlatformOther},
    {NAMED(AdType_Video_Unity), Video, kPlatformUnity},
    {NAMED(AdType_Video_IronSource), Video, kPlatformIronSource},
    {NAMED(AdType_Video_Facebook_Bid), Video, kPlatformFacebook, kBids},
    {NAMED(AdType_Video_Pangle), Video, kPlatformPangle},
    {NAMED(AdType_Video_Pangle_Bid), Video, kPlatformPangle, kBids},
    {NAMED(AdType_Video_Admob_Bid), Video, kPlatformAdmob, kBids},
    {NAMED(AdType_Video_Inmobi_Bid), Video, kPlatformInmobi, kBids},
    {NAMED(AdType_Video_Fyber), Video, kPlatformFyber},
    {NAMED(AdType_Video_Verve), Video, kPlatformVerve},
    {NAMED(AdType_Video_Bigo_Bid), Video, kPlatformBigo, kBids},
    {NAMED(AdType_Video_Admob_bidding_bind), Video, kPlatformAdmob},
    {NAMED(AdType_Video_Applovin_MAX), Video, kPlatformApplovinMax, kBids},
    {NAMED(AdType_Video_Applovin_MAX_Pool), Video, kPlatformApplovinMax},
    {NAMED(AdType_Video_Mintegral_Bid), Video, kPlatformMintegral, kBids},
    {NAMED(AdType_Video_IronSource_Bid), Video, kPlatformIronSource, kBids},
    {NAMED(AdType_Banner_Admob), Banner, kPlatformAdmob},
    {NAMED(AdType_Banner_Chartboost_Bid), Banner, kPlatformChartboost, kBids},
    {NAMED(AdType_Banner_Facebook_Bid), Banner, kPlatformFacebook, kBids},
    {NAMED(AdType_Banner_Smaato), Banner, kPlatformSmaato},
    {NAMED(AdType_Banner_Pangle), Banner, kPlatformPangle},
    {NAMED(AdType_Banner_Pangle_Bid), Banner, kPlatformPangle, kBids},
    {NAMED(AdType_Banner_Amazon_Bid), Banner, kPlatformAmazon, kBids},
    {NAMED(AdType_Banner_Admob_Bid), Banner, kPlatformAdmob, kBids},
    {NAMED(AdType_Banner_Inmobi_Bid), Banner, kPlatformInmobi, kBids},
    {NAMED(AdType_Banner_Fyber), Banner, kPlatformFyber},
    {NAMED(AdType_Banner_Verve), Banner, kPlatformVerve},
    {NAMED(AdType_Banner_Bigo_Bid), Banner, kPlatformBigo, kBids},
    {NAMED(AdType_Banner_Admob_bidding_bind), Banner, kPlatformAdmob},
    {NAMED(AdType_Banner_Applovin_MAX), Banner, kPlatformApplovinMax, kBids},
    {NAMED(AdType_Banner_Applovin_MAX_Pool), Banner, kPlatformApplovinMax},
    {NAMED(AdType_Banner_Mintegral_Bid), Banner, kPlatformMintegral, kBids},
    {NAMED(AdType_Banner_IronSource_Bid), Banner, kPlatformIronSource, kBids},
    {NAMED(AdType_AppOpenAds_Admob), Interstitial, kPlatformAdmob},
    {NAMED(AdType_Unknown), Unknown, kPlatformOther},
};

// Leaves the last row out of the search, so a miss ends on that row instead of past the table, and
// the result can be dereferenced at once. The number 101 has no row: the search stops at the last
// one and returns AdType_Unknown. Any row placed after the unknown one would become the fallback.
const Kind& rowOf(AdType code) {
    return *std::ranges::find(std::begin(kKinds), std::end(kKinds) - 1, code, &Kind::code);
}

} // namespace

// The match is exact, including case. The search covers the last row too: "AdType_Unknown" gives
// that kind, while a misspelt name gives nothing, and a caller can tell the two apart.
std::optional<AdType> findAdType(std::string_view name) {
    const Kind* kind = std::ranges::find(kKinds, name, &Kind::name);
    return kind == std::end(kKinds) ? std::nullopt : std::optional(kind->code);
}

std::string getAdTypeName(AdType kind) {
    return std::string(rowOf(kind).name);
}

// App-open and AdType_Native_Gorvan rows carry Interstitial; a number without a row gives Unknown.
AdShowType getAdShowTypeByAdType(AdType kind) {
    return rowOf(kind).format;
}

// The row's format is an AdShowType, so the call picks the overload for formats and doesn't
// recurse.
std::string getAdshowTypeString(AdType kind) {
    return getAdshowTypeString(rowOf(kind).format);
}

int getAdPlatform(AdType kind) {
    return rowOf(kind).network;
}

// Works from the name, not from the network number, and so tells apart networks that share
// kPlatformOther: AdType_Video_Vungle gives "vungle" and AdType_Interstitial_Applovin gives
// "applovin".
std::optional<std::string> getAdNetworkWord(AdType kind) {
    // The fallback row has code 999, so for 101 the codes differ and nothing is returned.
    // AdType_Unknown itself matches its row and goes on.
    if (rowOf(kind).code != kind)
        return std::nullopt;
    // This name has only two words, so it must be caught before the third is taken.
    if (kind == AdType_Unknown)
        return "unknown";
    // It is the third word of the name.
    std::string word = split1(getAdTypeName(kind), "_").at(2);
    // The letter is taken as unsigned because std::tolower is undefined for negative values other
    // than EOF.
    std::ranges::transform(word, word.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return word;
}

// Goes by the table, not by the ending of the name: AdType_Banner_Applovin_MAX bids without a
// "_Bid", and AdType_Banner_Admob_bidding_bind doesn't bid.
bool isAdBidder(AdType kind) {
    return rowOf(kind).bids;
}

bool isAdTypeBannerAd(AdType kind) {
    return rowOf(kind).format == Banner;
}

bool isAdTypeVideoAd(AdType kind) {
    return rowOf(kind).format == Video;
}

// AdType_Native_Gorvan still passes, since only the two kinds named here are taken out.
bool isAdTypeIntersitialAd(AdType kind) {
    return rowOf(kind).format == Interstitial && kind != AdType_Interstitial_Unity && kind != AdType_AppOpenAds_Admob;
}

// True across formats and ways of buying: 100, 114, 119, 300 and 500 all qualify.
bool isAdTypeAdmobAd(AdType kind) {
    return rowOf(kind).network == kPlatformAdmob;
}

bool isAdTypePangleAd(AdType kind) {
    return rowOf(kind).network == kPlatformPangle;
}

bool isAdTypeFacebookAd(AdType kind) {
    return rowOf(kind).network == kPlatformFacebook;
}

} // namespace ad

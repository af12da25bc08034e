#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

namespace ad {

/// An ad's kind: one network's way of serving one format. The numbers travel to the Java side and into reports.
enum AdType : int {
    AdType_Interstitial_Admob = 100,
    AdType_Interstitial_Chartboost_Bid = 102,
    AdType_Interstitial_Applovin = 103,
    AdType_Interstitial_Vungle = 104,
    AdType_Interstitial_Unity = 105,
    AdType_Interstitial_IronSource = 107,
    AdType_Interstitial_Facebook_Bid = 109,
    AdType_Interstitial_Pangle = 111,
    AdType_Interstitial_Pangle_Bid = 112,
    AdType_Interstitial_Amazon_Bid = 113,
    AdType_Interstitial_Admob_Bid = 114,
    AdType_Interstitial_Inmobi_Bid = 115,
    AdType_Interstitial_Fyber = 116,
    AdType_Interstitial_Verve = 117,
    AdType_Interstitial_Bigo_Bid = 118,
    AdType_Interstitial_Admob_bidding_bind = 119,
    AdType_Interstitial_Applovin_MAX = 120,
    AdType_Interstitial_Applovin_MAX_Pool = 121,
    AdType_Interstitial_Mintegral_Bid = 122,
    AdType_Interstitial_IronSource_Bid = 123,
    AdType_Native_Gorvan = 206,
    AdType_Video_Admob = 300,
    AdType_Video_Chartboost_Bid = 302,
    AdType_Video_Vungle = 304,
    AdType_Video_Unity = 305,
    AdType_Video_IronSource = 307,
    AdType_Video_Facebook_Bid = 309,
    AdType_Video_Pangle = 310,
    AdType_Video_Pangle_Bid = 311,
    AdType_Video_Admob_Bid = 314,
    AdType_Video_Inmobi_Bid = 315,
    AdType_Video_Fyber = 316,
    AdType_Video_Verve = 317,
    AdType_Video_Bigo_Bid = 318,
    AdType_Video_Admob_bidding_bind = 319,
    AdType_Video_Applovin_MAX = 320,
    AdType_Video_Applovin_MAX_Pool = 321,
    AdType_Video_Mintegral_Bid = 322,
    AdType_Video_IronSource_Bid = 323,
    AdType_Banner_Admob = 400,
    AdType_Banner_Chartboost_Bid = 402,
    AdType_Banner_Facebook_Bid = 403,
    AdType_Banner_Smaato = 405,
    AdType_Banner_Pangle = 407,
    AdType_Banner_Pangle_Bid = 408,
    AdType_Banner_Amazon_Bid = 413,
    AdType_Banner_Admob_Bid = 414,
    AdType_Banner_Inmobi_Bid = 415,
    AdType_Banner_Fyber = 416,
    AdType_Banner_Verve = 417,
    AdType_Banner_Bigo_Bid = 418,
    AdType_Banner_Admob_bidding_bind = 419,
    AdType_Banner_Applovin_MAX = 420,
    AdType_Banner_Applovin_MAX_Pool = 421,
    AdType_Banner_Mintegral_Bid = 422,
    AdType_Banner_IronSource_Bid = 423,
    AdType_AppOpenAds_Admob = 500,
    AdType_Unknown = 999,
};

/// The networks' numbers in reports.
enum AdPlatform : int {
    kPlatformAdmob = 0,
    kPlatformChartboost = 2,
    kPlatformUnity = 5,
    kPlatformIronSource = 7,
    kPlatformFacebook = 9,
    kPlatformSmaato = 11,
    kPlatformPangle = 12,
    kPlatformAmazon = 13,
    kPlatformInmobi = 15,
    kPlatformFyber = 16,
    kPlatformVerve = 17,
    kPlatformBigo = 18,
    kPlatformApplovinMax = 20,
    kPlatformMintegral = 22,
    kPlatformOther = 999,
};

/// Configuration files name a kind as it is spelt above.
std::optional<AdType> findAdType(std::string_view name);
/// A number that is no kind is treated as `AdType_Unknown`, here and below.
std::string getAdTypeName(AdType kind);

AdShowType getAdShowTypeByAdType(AdType kind);
std::string getAdshowTypeString(AdType kind);
int getAdPlatform(AdType kind);
/// The network as revenue reports name it, such as "admob"; nothing for a number that is no kind.
std::optional<std::string> getAdNetworkWord(AdType kind);
bool isAdBidder(AdType kind);

bool isAdTypeBannerAd(AdType kind);
bool isAdTypeAdmobAd(AdType kind);
bool isAdTypePangleAd(AdType kind);
bool isAdTypeFacebookAd(AdType kind);

// For callers outside this repository.
bool isAdTypeVideoAd(AdType kind);
/// Not quite the same as having that format: Unity's and the app-open ad are left out.
bool isAdTypeIntersitialAd(AdType kind);

} // namespace ad

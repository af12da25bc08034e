#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdType.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/PriceTable.h"

#include <functional>

namespace ad {

/// What an impression is worth, and the country by which it is priced. Every shown ad is recorded here. All prices are
/// eCPMs: the worth of a thousand impressions.
class AdWorthUtils : public gorvan::Singleton<AdWorthUtils> {
public:
    AdWorthUtils() { _initAmazonCmp(); }

    // Prices.
    /// A bidder's price, else what the network reported, else the listed one, else 0. Nothing for a withdrawn unit.
    ListedPrice findEcpm(const std::string& adKey) const;
    /// The same as a plain number, which is negative for a withdrawn unit.
    float getEcpmForAdKey(const std::string& adKey) const { return findEcpm(adKey).value_or(kWithdrawn); }
    float getRealEcpmForAdKey(const std::string& adKey) const { return priceIn(_realEcpms, adKey).value_or(0); }
    float getBidderDefaultEcpm(const std::string& adId) const;
    float getFacebookBoundPrice(AdType adType, AdShowType showType, const std::string& adId) const;
    /// -1 for an unknown price point.
    float getAmazonPrice(const std::string& name) const;

    void gotRealEcpm(const std::string& adKey, float ecpm) {
        if (isPrice(ecpm))
            _realEcpms[adKey] = ecpm;
    }
    void gotNetworkInfo(const std::string& adKey, const std::string& text) { _networkInfos[adKey] = text; }
    // Both outlive the run, like all that a server says of prices.
    void setEcpmForAdKey(const std::string& adKey, float ecpm) { list(adKey, toListedPrice(ecpm)); }
    void withdraw(const std::string& adKey) { list(adKey, std::nullopt); }
    void readEcpmFromServer();
    void refreshOnAdStrategyChanged() { _init(); }
    void refreshOnCountryChanged(const std::string& /*country*/) { _init(); }

    // The country.
    /// Tries to settle it first when none is held; may still be empty.
    std::string getUserCountry();
    /// Answers at once, or as soon as the country is known. Only the latest of those who wait is answered.
    void getCountry(std::function<void(const std::string& country)> callback);

    // Impressions.
    void hasDisplayPlacementWithPrice(const std::string& adKey, AdType adType, const std::string& adTypeName,
                                      float price);
    /// The page on which that ad is showing.
    std::string getAdShowTimingString(const std::string& adKey) const;

    // For callers outside this repository.
    /// At the eCPM that is known for the key; a withdrawn unit earns nothing.
    void hasDisplayPlacement(const std::string& adKey, AdType adType, const std::string& adTypeName);

private:
    /// Settles the country and loads the tables for it.
    void _init() override;
    void _initAmazonCmp();
    void list(const std::string& adKey, ListedPrice price);
    void mergeServerTable(const std::string& reply);

    void _readCountry();
    void _onCountryReallyChanged(const std::string& country);
    void _getCountryFromIp1();

    std::string _country;
    /// No question to the address's server before this moment of the monotonic clock.
    double _nextCountryRequest = 0;
    PriceTable _realEcpms;
    std::map<std::string, std::string> _networkInfos;
    Listing _ecpms;
    PriceTable _bidderDefaults;
    PriceTable _amazonPrices;
    std::function<void(const std::string&)> _onCountry;
};

} // namespace ad

#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdBiddable.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdSupply.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdListeners.h"

#include <span>

namespace ad {

/// Ranks the loaded units and the priced bidders of one format. A bidder on top pays the second price and loads its ad;
/// the others are told that they lost.
class AdAuction : public engine::Ref, public AdPreloadListener {
public:
    /// Becomes the format's auction for as long as somebody holds it. Null for an unknown format.
    static AdAuction* create(AdShowType format);
    /// Null until the ad configuration has been read.
    static AdAuction* shared(AdShowType format);

    /// The nearest of the price points by which Meta's bids may be reported.
    static float getStatisticPrice(float price);
    static std::vector<AdBiddable> poolsToBiddables(const AdPoolMap& pools, bool onlyReady);
    /// Dearest first; equals keep their order.
    static void sortPrice(std::vector<AdBiddable>& biddables);

    explicit AdAuction(AdShowType format) : _format(format) {}
    AdAuction* init(const AdPoolMap& pools, const AdBidderMap& bidders);

    /// Takes in the pools' units that it does not know yet.
    void updateAllBiddables();
    std::vector<AdBiddable> getBeReadyBiddableVector() const;
    /// Does nothing while the winner of the last one is still loading.
    void doAuction();
    void onAdBidderPreloadFinish() override;
    void onAdPoolPreloadFinish() const;

    AdOffer getCurrentMaxLoadedAdPrice() const;
    /// "kind_priority" of all that could be shown now.
    std::vector<std::string> getCurrentLoadedAdInfo() const;

    // For callers outside this repository.
    void updateNewBiddables() { updateAllBiddables(); }
    AdOffer getCurrentMaxLoadedAdPrice(bool /*unused*/) const { return getCurrentMaxLoadedAdPrice(); }
    float getCurrentMaxReadyPriceWithPlatform(const std::string& platform) const;

private:
    void _doAuction(std::span<const AdBiddable> ranking);
    /// Decides on the first of them, and returns the price that the others lost to.
    float decide(std::span<const AdBiddable> ranking);

    const AdShowType _format;
    bool _isRunning = false;
    bool _isSuccess = false;
    AdBidder* _winner = nullptr;
    std::map<std::string, AdBiddable> _biddables;
    AdPoolMap _pools;
};

} // namespace ad

#pragma once

#include "gorvan_sdk/GorVanClass/Classes_Ad/Preload/AdPreloader.h"

namespace ad {

/// The preload type "serial": the pools first, then the bidders, then the auction.
class AdPreloaderTemp : public AdPreloader {
    void _preloadAll() override;
    void _cbPoolPreloadFinished(const AdPool& pool) override;
    void _prepareAuction() const override;
};

} // namespace ad

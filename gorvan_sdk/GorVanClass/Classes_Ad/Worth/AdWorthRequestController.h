#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/PriceTable.h"

namespace ad {

/// Asks the price service, now and then at a level's start, for the floors of the networks that are priced there.
class AdWorthRequestController : public gorvan::Singleton<AdWorthRequestController> {
public:
    AdWorthRequestController();

    void onLevelStart(int level);
    bool isCanRequest(int level) const;
    void sendRequestForEcpm(const std::string& network);

private:
    static constexpr int kSecondsBetweenRequests = 180;
    static constexpr int kLevelsBetweenRequests = 4;

    void takeReply(const std::string& network, const std::string& reply);
    void _setDataFromServer(const std::string& network, const engine::Json& floors);
    void _parseAdFloor(const engine::Json& floorPrices);
    /// Withdraws all floors.
    void _checkPlatformAdIsExist();

    std::optional<double> _lastRequestAt; ///< On the monotonic clock.
    int _lastRequestLevel = 0;
    PriceTable _floors;
};

} // namespace ad

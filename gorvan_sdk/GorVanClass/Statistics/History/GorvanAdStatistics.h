#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Types/AdShowType.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>

/// Every ad that was shown, in the table "ad_show", and two small reports about shows and clicks. "Today" is the UTC
/// day. When the database fails a count is -1 and a price 0; a price is 0 too when no show qualifies.
class GorvanAdStatistics : public gorvan::Singleton<GorvanAdStatistics> {
public:
    /// An id that the ad configuration does not know is not recorded.
    void recordAdShow(const std::string& adId, bool bid, float worth);

    int queryAdShowCount(ad::AdShowType type);
    int queryAdShowCountInDay(ad::AdShowType type) const;
    /// Both seconds are included.
    int queryInterVideoShowCount(std::int64_t from, std::int64_t to) const;
    /// Local dates with a show of any type.
    int queryAdShowDays();

    // Of the latest shows; here and in the next four a negative number of shows means all.
    float getAvgPriceOfAdShow(ad::AdShowType type, int shows) const;
    float getMaxPriceOfAdShow(ad::AdShowType type, int shows) const;
    // Of the earliest shows.
    float getAvgPriceOfAdShowAfterRegister(ad::AdShowType type, int shows) const;
    float getMaxPriceOfBeginAdShow(ad::AdShowType type, int shows) const;
    // Of today's earliest shows that were worth something.
    float getAvgPriceOfTodayBeginAdSHow(ad::AdShowType type, int shows) const;
    float getMaxPriceOfTodayBeginAdShow(ad::AdShowType type, int shows) const;
    /// Of the first shows of each of the first UTC days that have any.
    float getAvgPriceOfAdShowAfterRegisterInDays(ad::AdShowType type, int showsPerDay, int dayCount) const;
    float getHistoryMaxPriceOfAdShow(ad::AdShowType type) const;

    void sendAdPositionShow(const std::string& placement);
    /// Reports a user with ten clicks or more, until the gateway has heard of them.
    void sendAdVipUser();

    // For callers outside this repository.
    /// Switches `sendAdPositionShow` on for the rest of the run.
    void setOpenAdPositionShowAdStatistics() { _reportsPositions = true; }

private:
    /// The shows of one type up to a row.
    struct Count {
        int shows = 0;
        std::int64_t lastId = 0;
    };

    void _init() override;
    /// The counts below hold for one opening of the database, and the dates for one time zone.
    void forgetOtherDatabase();
    void forgetOtherZone();
    void forgetDates();

    // What would take a walk through the whole table. Rows are only ever added, so each is counted once.
    std::map<ad::AdShowType, Count> _counts;
    std::set<int> _dates;
    /// The date of every show before this second is among `_dates`.
    std::int64_t _datesKnownBefore = INT64_MIN;
    int _countedOpening = 0;
    std::pair<long, long> _datedZone;

    bool _reportsPositions = false;
    std::map<std::string, int> _showsByPlacement;
};

// Gems, props and purchases.

#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTDataUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/ReportQueue.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/ReportRecords.h"

using gorvan::increase;

namespace gtuser2 {
namespace {

// Each queue keeps its unacknowledged records under its own stored key. Under a changed key, the
// records already waiting would no longer be found.
const ReportQueue kProps("user_data_gt_unsendList_prop_202", NET_ACT::Props);
const ReportQueue kPurchases("user_data_gt_unsendList_purchase_203", NET_ACT::Purchase);

// Copies the figures as they are now; later changes to the record do not reach an occasion already
// taken.
ReportRecord::Occasion occasionOf(const GTDataUser& user, int plti, int lsl, int ci1, int ci2) {
    return {plti, lsl, ci1, ci2, user.todayIndex, user.totalSeconds, user.firstLoginTime};
}

/// The props that come with a purchase or with another prop's change.
struct RelatedProps {
    RelatedProps(const ReportRecord::Occasion& occasion, const GTUser::PropCounts& counts) {
        for (const auto& [item, count] : counts) {
            // Constructing a record takes the next number from a stored counter, so each prop is
            // built once and its text and number are kept together.
            const GTDataProp prop(occasion, item, count);
            records.push_back(prop.toJson());
            indexes.push_back(prop.ai);
        }
    }

    engine::Json::Array records;
    std::vector<int> indexes;
};

void countPurchase(GTDataUser& user, GTDataDay::Figures& day, float price, const GTUser::PropCounts& props) {
    for (const auto& [item, count] : props)
        increase(user.props[item], count);
    // Only a level other than 0 settles this. With current level 0 and highest level 12 it becomes
    // 12; with both at 0 it stays open for the next purchase.
    if (user.firstPayLv == 0) {
        const auto* progress = GorvanUserData::getInstance();
        user.firstPayLv = progress->getCurLevel() != 0 ? progress->getCurLevel() : progress->getMaxLevel();
    }
    user.totalPay += price;
    day.paid += price;
    increase(user.totalPayCount, 1);
    increase(day.purchases, 1);
}

} // namespace

void GTUser::purchase(int plti, int pid, float price, int lsl, const PropCounts& props, int ci1, int ci2) {
    GTDataDay* day = today();
    if (!day)
        return;
    ad::event::AdWorthEventDataUtils::getInstance()->updatePurchaseIncreaseValue(price);
    // Built before the purchase record, which lists the numbers of these props so that the two
    // reports can be matched.
    const RelatedProps granted(occasionOf(*_record, plti, lsl, ci1, ci2), props);
    countPurchase(*_record, day->loginGame(), price, props);
    _sendDataToServer();
    if (!_isGTStatisticsUser())
        return;
    // Goes out even when the purchase brought no props; the report then carries just the records
    // still waiting from before.
    kProps.send(_record->packageName, granted.records);
    // The upload has brought the play time up to date, so the occasion is taken anew.
    const GTDataPurchase bought(occasionOf(*_record, plti, lsl, ci1, ci2), pid, price, granted.indexes);
    kPurchases.send(_record->packageName, {bought.toJson()});
}

void GTUser::updatePropNum(int plti, int pid, int pc, int lsl, const PropCounts& relatedProps, int ci1, int ci2) {
    GTDataDay* day = today();
    if (!day)
        return;
    const ReportRecord::Occasion occasion = occasionOf(*_record, plti, lsl, ci1, ci2);
    // The related props come first because the main record lists their numbers. If two of them get
    // 8 and 9, the main one gets 10 and refers to [8, 9].
    RelatedProps related(occasion, relatedProps);
    related.records.push_back(GTDataProp(occasion, pid, pc, related.indexes).toJson());
    if (_isGTStatisticsUser())
        kProps.send(_record->packageName, related.records);
    day->loginGame();
}

void GTUser::userCostGem(int gems) {
    GTDataDay* day = today();
    if (!day)
        return;
    // Negated as a double, because the lowest int has no positive counterpart among the ints. A
    // cost of 5 lowers the balance by 5 and raises the total and the day's spending by 5.
    increase(_record->gemCount, -static_cast<double>(gems));
    increase(_record->totalCostGem, gems);
    increase(day->loginGame().gemsSpent, gems);
    _sendDataToServer();
}

void GTUser::userGotGem(int gems) {
    GTDataDay* day = today();
    if (!day)
        return;
    day->loginGame();
    increase(_record->gemCount, gems);
    _sendDataToServer();
}

void GTUser::userAlterGem(int gems) {
    // An amount of 0 takes neither branch, so it causes no login and no upload. An amount of -5
    // becomes a cost of 5.
    if (gems > 0)
        userGotGem(gems);
    else if (gems < 0)
        userCostGem(gorvan::truncated(-static_cast<double>(gems)));
}

} // namespace gtuser2

/*
 * Sends reports about ad placements and about users with many interstitial clicks. What has been
 * reported is kept in `GorvanFile` and marked only once the reply confirms it, so an unconfirmed
 * report goes out again at a later call.
 */
#include "gorvan_sdk/GorVanClass/Net/GorvanNet.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using engine::Json;

namespace {

void send(NET_ACT act, const std::string& data, GorvanNet::Callback onReply = {}) {
    GorvanNet::getInstance()->sendHttp(act, data, std::move(onReply));
}

gorvan::Query queryOfApp() {
    return gorvan::Query().add("packname", GorvanPlatform::getPackageName());
}

/// The first show of a new day reports how many the last one had.
void countShowOfDay() {
    auto* file = GorvanFile::getInstance();
    const int today = GorvanTool::getIntervalDayForFirstLaunch();
    file->setAdShowForDay(today, file->getAdShowForDay(today) + 1);

    const int lastDay = file->getLastSendAdShowDay();
    // Zero means that no day is marked yet, so there is no earlier day to report and today becomes
    // the mark.
    if (lastDay == 0)
        return file->setLastSendAdShowDay(today);
    if (lastDay == today)
        return;
    // If day 4 is marked and had 7 shows, the first show on day 6 sends 7 and 4, and the reply "1"
    // moves the mark to 6. Until then each further show sends it again.
    send(NET_ACT::AdPositionDay,
         queryOfApp().add("times", file->getAdShowForDay(lastDay)).add("spareDay", lastDay).text(),
         [=](const std::string& reply) {
             if (reply == "1")
                 file->setLastSendAdShowDay(today);
         });
}

} // namespace

void GorvanAdStatistics::sendAdPositionShow(const std::string& placement) {
    if (!_reportsPositions)
        return;
    countShowOfDay();
    // The third show at "home" in this run is sent as "home_3"; the numbering starts again with
    // the next run.
    send(NET_ACT::AdPosition,
         queryOfApp().add("pos", placement + '_' + std::to_string(++_showsByPlacement[placement])).text());
}

void GorvanAdStatistics::sendAdVipUser() {
    constexpr int kVipClicks = 10;
    auto* file = GorvanFile::getInstance();
    if (file->getAdVipUserSend() || file->getTotalInterstitialAdClickNum() < kVipClicks)
        return;
    const Json user = Json::Object{{"pn", GorvanPlatform::getPackageName()}, {"gghm", file->getDeviceId()}};
    send(NET_ACT::AdVipUser, GorvanTool::getInstance()->encrypt(user.dump()), [=](const std::string& reply) {
        if (gorvan::isAcknowledged(reply))
            file->setAdVipUserSend();
    });
}

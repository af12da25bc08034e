#include "gorvan_sdk/GorVanClass/Net/GorvanNet.h"

#include "engine/base/Strings.h"

using namespace engine;

std::span<const GorvanNet::Route> GorvanNet::routes() {
    using enum NET_ACT;
    using gorvan::Gateway;
    constexpr bool kNeedsStatus = true;
    static constexpr Route kRoutes[] = {
        {HouseAdList, Gateway::HouseAd, 1, 5, "/newPush/www/wwwroot/gateway.php?act=106&data=", kNeedsStatus},
        {HouseAdShow, Gateway::HouseAd, 3, 5, "/newPush/www/wwwroot/gateway.php?act=105&data=", kNeedsStatus},
        {HouseAdClick, Gateway::HouseAd, 3, 5, "/newPush/www/wwwroot/gateway.php?act=105&data=", kNeedsStatus},
        {HouseAdTracking, Gateway::AdTracking, 3, 5, "/adtrack/www/wwwroot/push/tracking.php?", kNeedsStatus},
        {UserInfo, Gateway::OtherServices, 1, 5, "/other/www/wwwroot/gateway.php?act=501&data="},
        {GameOutInfo, Gateway::OtherServices, 1, 5, "/other/www/wwwroot/gateway.php?act=502&data="},
        {PlayLevelInfo, Gateway::OtherServices, 1, 5, "/other/www/wwwroot/gateway.php?act=503&data="},
        {ServerConfig, Gateway::AdsAccount, 1, 5, "/adsaccount/www/gateway.php?act=105&data="},
        {AdPosition, Gateway::OtherServices, 1, 5, "/other/www/wwwroot/testAdPos.php?"},
        {AdPositionDay, Gateway::OtherServices, 1, 5, "/other/www/wwwroot/testAdPosDay.php?"},
        {LevelRecordByGet, Gateway::AppFloor, 1, 5,
         "/appfloor/selfpush/gameframe/www/wwwroot/gateway.php?act=203&data=["},
        {LevelRecord, Gateway::AppFloor, 1, 5, "/appfloor/selfpush/gameframe/www/wwwroot/gateway.php"},
        {Replay, Gateway::AppFloor, 1, 5, "/appfloor/selfpush/gameframe/www/wwwroot/gateway.php"},
        {AdVipUser, Gateway::OtherServices, 1, 5, "/other/www/wwwroot/gateway.php?act=301&data="},
        {RetentionTime, Gateway::Retention, 1, 3, "/remain/www/wwwroot/gateway.php?act=303&data=1&test=1"},
        {RetentionDaily, Gateway::Retention, 1, 5, "/remain/www/wwwroot/gateway.php?act=305&data=["},
        {RetentionByGet, Gateway::Retention, 1, 5, "/remain/www/wwwroot/gateway.php?act=304&data=", kNeedsStatus},
        {Retention, Gateway::Retention, 3, 5, "/remain/www/wwwroot/gateway.php"},
    };
    return kRoutes;
}

GorvanNet::GorvanNet() : GatewaySender(routes()) {
    _downloader.onProgress = [this](const DownloadTask& task, std::int64_t, std::int64_t received,
                                    std::int64_t expected) {
        const float percent = expected > 0 ? static_cast<float>(received * 100) / static_cast<float>(expected) : 0;
        reportDownload(task.url, format("DOWNLOAD_PROGRESS%.2f", percent));
    };
}

void GorvanNet::post(NET_ACT act, std::string data, Callback onResult) {
    send(HttpRequest::Method::Post, act, std::move(data), std::move(onResult));
}

void GorvanNet::post(NET_ACT act, std::string data, Callback onResult, int retries, int retryDelay) {
    send({HttpRequest::Method::Post, act, std::move(data), std::move(onResult), retries, retryDelay});
}

void GorvanNet::postDelayTime(NET_ACT act, std::string data, Callback onResult, int retries, int retryDelay) {
    sendLater({HttpRequest::Method::Post, act, std::move(data), std::move(onResult), retries, retryDelay});
}

#include "gorvan_sdk/GorVanClass/Net/GameToolNet.h"

#include "gorvan_sdk/GorVanClass/Base/Scrambler.h"

namespace scrambler = gorvan::scrambler;

std::span<const GameToolNet::Route> GameToolNet::routes() {
    using enum NET_ACT;
    using gorvan::Gateway;
    constexpr bool kNeedsStatus = true;
    static constexpr Route kRoutes[] = {
        {Statistics, Gateway::Statistics, 3, 5, "/statistics/www/wwwroot/gateway.php?act=109&data=", kNeedsStatus},
        {Attribution, Gateway::AdTracking, 3, 5, "/adtrack/www/wwwroot/gateway.php?act=114"},
        {AttributionIgnore, Gateway::AdTracking, 3, 5, "/adtrack/www/wwwroot/gateway.php?act=112"},
        {AttributionLog, Gateway::Retention, 3, 5, "/remain/www/wwwroot/gateway.php?act=307"},
        {DailyRecord, Gateway::Statistics, 0, 5, "/statistics/www/wwwroot/gateway.php?act=113&data=", kNeedsStatus},
        {Props, Gateway::Statistics, 3, 5, "/statistics/www/wwwroot/gateway.php?act=111&data="},
        {Purchase, Gateway::Statistics, 3, 5, "/statistics/www/wwwroot/gateway.php?act=114&data="},
        {NetworkCheck, Gateway::Statistics, 3, 5, "/statistics/www/wwwroot/gateway.php?act=115&data="},
    };
    return kRoutes;
}

std::string GameToolNet::randomString(int length) {
    constexpr std::string_view kAlphabet = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::string text;
    while (std::ssize(text) < length)
        text += kAlphabet[randomInt(0, kAlphabet.size() - 1)];
    return text;
}

std::string GameToolNet::encrypt(const std::string& text) {
    return scrambler::scramble(text, [] { return randomString(1).front(); });
}

std::string GameToolNet::decrypt(const std::string& text) {
    return scrambler::unscramble(text);
}

std::string GameToolNet::gzip(const std::string& text) {
    return scrambler::gzip(text.c_str());
}

std::string GameToolNet::UnGzip(const std::string& data) {
    return scrambler::inflate(data);
}

/*
 * Plays the auction server: it takes the units that the game offers for Google, Meta and Amazon
 * and gives a winning bid for each. answerBids checks the request, then passes one Bids object
 * through the three networks in turn, which fill the same result list and share its price cycle.
 * Each bid has a win and a loss address that lead back to this server, where answerNotice checks
 * that the game has filled in their macros.
 */
#include "desktop/server/Server.h"
#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace standin {
namespace {

/// The stand-in's own; a real server has another.
constexpr char kCheckTemplate[] = "%s+%lld";
// Any other type counts as an interstitial when the price is chosen.
constexpr int kGoogleBanner = 4;
constexpr int kGoogleVideo = 3;

// A usual eCPM of each format.
constexpr double kBannerPrice = 0.8;
constexpr double kInterstitialPrice = 10;
constexpr double kVideoPrice = 20;

/// Every unit wins at the server. The prices go up and down from request to request, so that the game's own auctions
/// are sometimes won and sometimes lost.
class Bids {
public:
    // Starting at the request's index shifts the price cycle by one from each request to the next.
    // As an unsigned number it gives a valid remainder even for a negative index.
    explicit Bids(int requestIndex) : _turn(static_cast<unsigned>(requestIndex)) {}

    // The turn moves on with every unit, whatever its network. In request 1 a first banner gets
    // 0.8 * 0.5 = 0.4 and an interstitial after it 10 * 1 = 10; in request 2 the same two get 0.8
    // and 7.5.
    void add(const Json& placement, double usualPrice, const std::string& winMacros) {
        constexpr double kShares[] = {1.5, 0.5, 1, 0.75};
        // The paths must stay in step with the notice routes in addRoutes. The "${...}" parts go
        // out unfilled on purpose: the game has to put the values in before it calls the address.
        const std::string url = Server::getInstance()->address() + "/notice/";
        const std::string unit = "?unit=" + placement.asString();
        results.emplace_back(Json::Object{
            {"placement_id", placement},
            {"status", "win"},
            {"bid_price", usualPrice * kShares[_turn++ % std::size(kShares)]},
            {"bid_adm", "sample markup"},
            {"bid_nurl", url + "win" + unit + winMacros},
            {"bid_lurl", url + "loss" + unit + "&reason=${AUCTION_LOSS}&price=${AUCTION_PRICE}"},
            {"price_ratio", 1},
        });
    }

    Json::Array results;

private:
    unsigned _turn;
};

void bidForGoogle(Request& request, Bids& bids) {
    for (const Json& point : request.json["google_bid_points"].asArray()) {
        request.require(point, {"points_index", "isReuseInPool", "id", "ad_type", "ext", "imp", "test", "timestamp_gen",
                                "timing", "repeated_request"});
        request.require(point["ext"], {"gdem_signals"});
        request.require(point["imp"][0], {"tagid"});
        const int type = point["ad_type"].asInt();
        // Both sides are yes or no, so this catches a banner without the member as well as another
        // type with it.
        if (point["imp"][0].contains("banner") != (type == kGoogleBanner))
            request.complain("a banner, and only a banner, has a size");
        const double price = type == kGoogleBanner  ? kBannerPrice
                             : type == kGoogleVideo ? kVideoPrice
                                                    : kInterstitialPrice;
        bids.add(point["imp"][0]["tagid"], price, "&price=${AUCTION_MIN_TO_WIN}");
    }
}

void bidForMeta(Request& request, Bids& bids) {
    const Json& meta = request.json["meta_placements"];
    // A request may come without Meta units; its members are demanded only if the object is there.
    if (!meta.isNull())
        request.require(meta, {"app_id", "ifa", "coppa", "dnt", "buyer_uid", "placement_info"});
    for (const Json& point : meta["placement_info"].asArray()) {
        request.require(point, {"placement_id", "ad_format", "meta_bound_price", "repeated_request"});
        const Json& format = point["ad_format"];
        const double price = format == "banner"           ? kBannerPrice
                             : format == "rewarded_video" ? kVideoPrice
                                                          : kInterstitialPrice;
        bids.add(point["placement_id"], price, "&price=${AUCTION_PRICE}&phase=${PHASE}");
    }
}

void bidForAmazon(Request& request, Bids& bids) {
    for (const Json& point : request.json["amazon_bid_points"].asArray()) {
        request.require(point, {"placement_id", "slot_size", "encoded_price_points"});
        // Amazon's points are told apart by their size alone, so there is no price for video. The
        // win address gets no macros and thus no price.
        bids.add(point["placement_id"], point["slot_size"] == "320x50" ? kBannerPrice : kInterstitialPrice, "");
    }
}

Reply answerBids(Request& request) {
    const Json& body = request.json;
    request.require(body, {"api_version", "project_id", "user_id", "bundle", "bundle_version", "user_reg_timestamp",
                           "timestamp", "validation", "request_index", "timing_type", "inter_price", "inter_platform",
                           "rv_price", "rv_platform", "banner_price", "banner_platform", "ua"});
    // "%lld" needs exactly a long long, which std::int64_t is not on every platform.
    const auto second = static_cast<long long>(body["timestamp"].asInt64());
    // User "u1" at second 100 must send the MD5 of "u1+100". The game gets the same template
    // through the setting below, so both sides change together.
    if (body["validation"] != GorvanTool::getMD5(format(kCheckTemplate, body["user_id"].asString().c_str(), second)))
        request.complain("its check value is wrong");

    Bids bids(body["request_index"].asInt());
    // The order matters for prices: an added Google unit moves each Meta and Amazon unit one step
    // on in the cycle.
    bidForGoogle(request, bids);
    bidForMeta(request, bids);
    bidForAmazon(request, bids);
    if (bids.results.empty())
        request.complain("it offers no unit");
    return Reply::json(Json::Object{{"results", bids.results}});
}

Reply answerNotice(Request& request) {
    // Looks at the raw payload, so a macro left in any parameter is found.
    if (request.payload.find("${") != std::string::npos)
        request.complain("a macro was not filled in");
    return Reply::ok();
}

void addRoutes(Server& server) {
    server.addSetting({"deployment", "bid_check_template", kCheckTemplate});
    server.addSetting({"s2s_bidding", "firebase_project_id", "stand-in"});
    server.addRoute({
        .name = "bids",
        .method = Method::Post,
        .path = "/bids/",
        .form = Form::Json,
        .answer = answerBids,
        .describe = [](const Request& request) { return "request " + request.json["request_index"].dump(); },
    });
    // One handler serves both outcomes; the path tells them apart.
    for (const std::string outcome : {"win", "loss"}) {
        server.addRoute({
            .name = outcome + " notice",
            .path = "/notice/" + outcome,
            .form = Form::Query,
            .answer = answerNotice,
            .describe =
                [](const Request& request) { return request.parameter("unit") + " at " + request.parameter("price"); },
        });
    }
}

// Hands addRoutes over during static initialization; nothing else here refers to it.
const Service service(addRoutes);

} // namespace
} // namespace standin

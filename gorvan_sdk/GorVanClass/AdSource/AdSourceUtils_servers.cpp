// Attribution's four exchanges with servers.

#include "gorvan_sdk/GorVanClass/AdSource/AdSourcePlatformUtils.h"
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/GoogleConversions.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/UnityEventManager.h"
#include "gorvan_sdk/GorVanClass/AdSource/IDFATool.h"
#include "gorvan_sdk/GorVanClass/AdSource/ReferrerParser.h"
#include "gorvan_sdk/GorVanClass/Analytics/KivGoogleAnalytics.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Net/GameToolNet.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

#include <utility>

using namespace engine;

namespace adsource {
namespace {

/// The Java side writes it. Our own gateway knows the device by this one.
const gorvan::Setting<std::string> kAdvertisingId{"adsource_idfa"};

constexpr int kMostFirstOpenAttempts = 4;

/// The columns of a match. The short form lacks creative, country and price.
enum Column {
    kChannel,
    kSubChannel,
    kCreative,
    kCountry,
    kPrice,
    kCampaign,
    kGameRid,
    kGameId,
    kInstallTime,
    kColumns
};
constexpr std::size_t kShortMatch = 6;

void setState(ADSOURCE_NET_TYPE request, ADSOURCE_NET_STATE state) {
    AdSourceNetStates::getInstance()->onNetStateChanged(request, state);
}

bool isUnderWay(ADSOURCE_NET_TYPE request) {
    return !AdSourceNetStates::getInstance()->isNetNeedSend(request);
}

bool hasGateway(NET_ACT act) {
    return !GameToolNet::getInstance()->getUrl(act).empty();
}

void send(ADSOURCE_NET_TYPE request, NET_ACT act, const Json::Object& data, GameToolNet::Callback onReply) {
    setState(request, NET_STATE_SENDING);
    GameToolNet::getInstance()->sendHttp(act, gorvan::bracketedData(data), std::move(onReply));
}

/// Ends the request; whether the gateway has acknowledged it.
bool settle(ADSOURCE_NET_TYPE request, const std::string& reply) {
    const bool isAcknowledged = gorvan::isAcknowledged(reply);
    setState(request, isAcknowledged ? NET_STATE_DONE : NET_STATE_FAILED);
    return isAcknowledged;
}

/// In the long form; empty when the reply has neither.
std::vector<std::string> columnsOf(const Json& data) {
    std::vector<std::string> columns;
    for (const Json& column : data.asArray())
        columns.push_back(column.asString());
    if (columns.size() == kShortMatch)
        columns.insert(columns.begin() + kCreative, kColumns - kShortMatch, "");
    return columns.size() == kColumns ? columns : std::vector<std::string>();
}

} // namespace

void AdSourceUtils::callGoogleS2SAPI() {
    const auto* config = GorvanAppConfig::getInstance();
    if (!config->isRequestGoogleS2S() || _googleS2SAttempts >= kMostFirstOpenAttempts ||
        !isDue(GoogleS2SApi, NET_GOOGLE_S2S))
        return;
    setState(NET_GOOGLE_S2S, NET_STATE_SENDING);
    SendFirstOpenEvent(config->getGoogleS2SDeviceToken(), config->getGoogleS2SLinkId(),
                       [this](const AdMobResponseEvent* event) { googleS2SAPICallback(event); });
}

void AdSourceUtils::googleS2SAPICallback(const AdMobResponseEvent* event) {
    ++_googleS2SAttempts;
    if (event->GetResultType() == FAILED_TYPE)
        return setState(NET_GOOGLE_S2S, NET_STATE_DONE);
    finish(GoogleS2SApi, NET_GOOGLE_S2S);
    if (event->GetResultType() == ATTRIBUTED_TYPE)
        receiveAdSource("google_s2s_api", create<AdSource>(AdSourceValues{._fromType = GoogleS2SApi,
                                                                          ._channel = event->GetChannel(),
                                                                          ._subChannelFrom = event->GetSubchannel(),
                                                                          ._subChannelCreative = event->GetMaterial(),
                                                                          ._country = event->GetCountry(),
                                                                          ._price = event->GetPrice()}));
}

void AdSourceUtils::callS2SApi() {
    const std::string advertisingId = kAdvertisingId.get();
    if (!isDue(ServerToServer, NET_S2S) || advertisingId.empty())
        return;
    kivAnalytics::KivGoogleAnalytics::getInstance()->onGotUserIDFA(advertisingId);
    if (!hasGateway(NET_ACT::Attribution))
        return;
    AdSourceData::getInstance()->addAndSaveLog("callS2SApi_start");
    const Json::Object device{{"ia", advertisingId},
                              {"pn", GorvanPlatform::getPackageName()},
                              {"ud", GorvanFile::getInstance()->getRandomUUID()}};
    send(NET_S2S, NET_ACT::Attribution, device, [this](const std::string& reply) { takeMatch(reply); });
}

void AdSourceUtils::takeMatch(const std::string& reply) {
    if (!gorvan::isAcknowledged(reply))
        return setState(NET_S2S, NET_STATE_FAILED);
    const std::vector<std::string> match = columnsOf(Json::parse(reply)["data"]);
    // A gateway that speaks another form is not asked again in this run: the request stays under way.
    if (match.empty())
        return;

    if (!match[kChannel].empty())
        receiveAdSource("s2s", create<AdSource>(AdSourceValues{._fromType = ServerToServer,
                                                               ._channel = match[kChannel],
                                                               ._subChannelFrom = match[kSubChannel],
                                                               ._subChannelCreative = match[kCreative],
                                                               ._country = match[kCountry],
                                                               ._price = readPrice(match[kPrice]),
                                                               ._campaignId = match[kCampaign]}));
    auto* conversions = UnityEventManager::GetUnityEventManager();
    conversions->saveInstallTime(string2Int(match[kInstallTime]));
    conversions->SaveActData(match[kCampaign], match[kGameRid], match[kGameId]);
    conversions->SendSessionEventByAuto();
    AdSourceData::getInstance()->addAndSaveLog("callS2SApi_finish", reply);
    finish(ServerToServer, NET_S2S);
}

void AdSourceUtils::ignoreS2SUser() {
    auto* data = AdSourceData::getInstance();
    if (data->isIgnoreS2SRequestSent() || isUnderWay(NET_IGNORE_S2S) || !hasGateway(NET_ACT::AttributionIgnore) ||
        _currentSource->getPriority() <= AdSource::getPriorityByFromType(ServerToServer))
        return;
    const std::string channel = data->getSource(ServerToServer)->_channel;
    const std::string advertisingId = kAdvertisingId.get();
    if (channel.empty() || advertisingId.empty())
        return;

    data->addAndSaveLog("ignoreS2SUser_start");
    const Json::Object match{{"cn", channel}, {"ia", advertisingId}, {"pn", GorvanPlatform::getPackageName()}};
    send(NET_IGNORE_S2S, NET_ACT::AttributionIgnore, match, [data](const std::string& reply) {
        data->addAndSaveLog("ignoreS2SUser_finish", reply);
        if (settle(NET_IGNORE_S2S, reply))
            data->onIgnoreS2SRequestSent();
    });
}

void AdSourceUtils::sendLogs() {
    if (AdSourceData::getInstance()->isLogSynched() || !hasGateway(NET_ACT::AttributionLog))
        return;
    if (isUnderWay(NET_SEND_LOG)) {
        _logResendPending = true;
        return;
    }
    const std::string advertisingId = IDFATool::getInstance()->getIDFAForUnity();
    if (advertisingId.empty())
        return;
    const int serverLoginDate = GorvanPlatform::getLongForKey("ReturnServerLoginDate2", 0);
    if (serverLoginDate == 0)
        return AdSourcePlatformUtils::requestServerDate();

    const Json::Object sources{{"i", snapshot(serverLoginDate, advertisingId)},
                               {"p", GorvanPlatform::getPackageName()}};
    send(NET_SEND_LOG, NET_ACT::AttributionLog, sources, [this](const std::string& reply) {
        if (settle(NET_SEND_LOG, reply) && !std::exchange(_logResendPending, false))
            AdSourceData::getInstance()->setLogSynched(true);
    });
}

/// One row of the gateway's table, with columns that are no longer filled.
Json::Array AdSourceUtils::snapshot(std::int64_t serverLoginDate, const std::string& advertisingId) const {
    const auto* data = AdSourceData::getInstance();
    Json::Array row{serverLoginDate, GorvanFile::getInstance()->getRandomUUID(), advertisingId};
    const auto addCampaign = [&](const AdSource* source) {
        row.insert(row.end(), {source->_subChannelFrom, source->_subChannelCreative, source->_country, source->_price});
    };
    const auto addChannelAndCampaign = [&](const AdSource* source) {
        row.push_back(source->_channel);
        addCampaign(source);
    };
    addChannelAndCampaign(_currentSource);
    row.insert(row.end(), {"", "", "", ""});
    addCampaign(data->getSource(FacebookApi));
    addChannelAndCampaign(data->getSource(ServerToServer));
    addCampaign(data->getSource(ReferrerBroadcast));
    addCampaign(data->getSource(GoogleReferrerApi));
    row.push_back("");
    return row;
}

} // namespace adsource

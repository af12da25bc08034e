/*
 * Builds and sends the retention requests: the full report, the daily record of the last day of
 * use, and the question for the gateway's date. The date comes first: without it `sendRequest`
 * asks for it instead and the daily record is not sent, and the reply with the date then starts
 * the report. What has been delivered is marked in the reply handlers, only on acknowledgement, so
 * a lost request leaves its data to go out again.
 */
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Net/GorvanNet.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GatewayBody.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/PlatformLong.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/ServerSendController.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/AdFigures.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <utility>

using namespace gorvan;
using engine::Json;

namespace {

constexpr auto kThrottle = ServerSendController::SERVER_TYPE::Retention;

const PlatformLong kServerLoginDate{"ReturnServerLoginDate2"};
const PlatformValue<int> kDeviceInfoSent{"c01_sdi"};
const PlatformValue<int> kDeviceIdSent{"c0_isgif"};

std::string wrapped(Json::Array values) {
    return Json(Json::Object{{"i", std::move(values)}, {"p", GorvanPlatform::getPackageName()}})
        .dump(Json::Layout::Spaced);
}

} // namespace

bool GorvanRetained::isSendDeviceInfoFinished() const {
    return kDeviceInfoSent.get() != 0;
}

bool GorvanRetained::isSendGoogleIdFinished() const {
    return kDeviceIdSent.get() != 0;
}

Json::Array GorvanRetained::describeDevice() const {
    // Five empty texts keep the later values of `describeUser` in their places.
    if (isSendDeviceInfoFinished())
        return Json::Array(5, "");
    const std::string country = GorvanPlatform::getCountryCode();
    return {GorvanPlatform::getDeviceName(), GorvanPlatform::getDeviceResolution(),
            GorvanTool::getCurrentLanguageCode(), country.empty() ? GorvanPlatform::getDeviceCountryCode() : country,
            GorvanPlatform::getAndroidVersion()};
}

/// Never empty before it is acknowledged.
std::string GorvanRetained::reportedDeviceId() const {
    if (isSendGoogleIdFinished())
        return {};
    const std::string id = GorvanFile::getInstance()->getDeviceId();
    return id.empty() ? GorvanTool::getInstance()->encrypt({}) : id;
}

int GorvanRetained::getServerLoginDate() const {
    return kServerLoginDate.get();
}

/// The gateway knows these 76 values by their places.
Json::Array GorvanRetained::describeUser() const {
    constexpr std::array<int, 11> kReserved{};
    auto* file = GorvanFile::getInstance();
    const auto* source = adsource::AdSourceUtils::getInstance();
    const auto* user = gtuser2::GTUser::getInstance();
    Json::Array values;
    // A braced list has no type to deduce, so `More` falls back to `Json::Array`; arrays keep
    // their own type.
    const auto add = [&]<class More = Json::Array>(const More& more) {
        values.insert(values.end(), more.begin(), more.end());
    };

    add({file->getRandomUUID(), getServerLoginDate()});
    add(loadReturnArray());
    add({_firstVersionCode, GorvanPlatform::getAppVersion()});
    add(describeDevice());
    add({source->getCurrentChannel(), reportedDeviceId(), source->getCurrentSubChannelFrom(),
         source->getCurrentSubChannelCreative(), source->getCurrentCountry(), source->getCurrentPrice(),
         ad::AdWorthUtils::getInstance()->getUserCountry()});
    // Zeros for places 27 to 37. All blocks but `adFigures` come to 52 values, which leaves 24 of
    // the 76 for that one.
    add(kReserved);
    add(adFigures());
    add({user->getUserTotalUseCount(), user->getUserTotalUseDays(), thousandths(user->getUserTotalPaySum()),
         user->getUserTotalPayCount(), user->getUserTotalCostGems(), user->getUserTotalGotGems()});
    add({file->gLSN(), file->gLFN(), file->gASSN(), file->getTotalInterstitialAdClickNum(), _totalMemory,
         file->getGameTotalTimeSec(), file->getMaxLevel(), file->getTotalAdShowNum(), _userGroup});
    return values;
}

void GorvanRetained::sendRequest(bool updateReturnArray) {
    constexpr int kAct = 304;
    // A report held back here is not queued; the next resume, pause or network event tries again.
    if (!ServerSendController::getInstance()->isSendCheckOk(kThrottle))
        return;
    if (getServerLoginDate() == 0)
        return saveTimeForServer();
    // Must come before `describeUser`, which reads the stored array, so that the report carries
    // today's bit. The bit stays if the request fails and goes with a later report.
    if (updateReturnArray)
        createReturnArray();
    const auto takeReply = [this, updateReturnArray](const std::string& reply) {
        if (!isAcknowledged(reply))
            return;
        // The acknowledged report held the device's description and its id unless they were
        // already marked, so both can be left out from now on.
        for (const auto* sent : {&kDeviceInfoSent, &kDeviceIdSent})
            if (sent->get() == 0)
                sent->set(1);
        // Only a report that was to mark the day settles it; one sent on a network change leaves
        // it due.
        if (updateReturnArray)
            setSendDay();
        // The gap counts from the acknowledgement, so an unanswered request does not delay the
        // next.
        ServerSendController::getInstance()->onSendSuccess(kThrottle);
    };
    GorvanNet::getInstance()->post(NET_ACT::Retention, gatewayBody(kAct, wrapped(describeUser())), takeReply);
}

void GorvanRetained::sendEverydayRequest() {
    if (getServerLoginDate() == 0)
        return;
    // Fixed before sending, so a reply after midnight notes the day of the request.
    const int today = UtcDay::today().number;
    const int lastDay = getLastLoginDay();
    // Moves the last day onto the gateway's clock: a first answer at 1000000 and a last day 3 days
    // after the first launch give 1259200. The double keeps the product from overflowing an int.
    const double lastDayOnServer =
        getServerLoginDate() + static_cast<double>(getIntervalLoginDayForDay(lastDay)) * kSecondsPerDay;
    const std::string report =
        wrapped({today, lastDayOnServer, getUseSecForDay(lastDay), getLoginNumForDay(lastDay), _userGroup});
    const auto takeReply = [this, today](const std::string& reply) {
        if (isAcknowledged(reply))
            setLastLoginDay(today);
    };
    GorvanNet::getInstance()->sendHttp(NET_ACT::RetentionDaily, report + "]&test=1", takeReply);
}

void GorvanRetained::saveTimeForServer() {
    // Allows one question at a time; further calls return until the reply has been handled.
    if (std::exchange(_isAskingForDate, true))
        return;
    // The mark is taken back last: a reply without a date must not lead straight to the next question.
    const auto takeReply = [this](const std::string& reply) {
        kServerLoginDate.set(Json::parse(reply)["data"].asInt());
        sendRequest(true);
        _isAskingForDate = false;
    };
    GorvanNet::getInstance()->sendHttp(NET_ACT::RetentionTime, {}, takeReply);
}

/*
 * Fetches floor prices from a service as levels start, and passes them to AdWorthUtils by ad id.
 * onLevelStart checks the limits and sends the request; takeReply decodes the answer, fills
 * _floors and saves it. A reply may hold one floor per format, a list of floors by ad id, or both.
 * The saved table is read back when the controller is constructed.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthRequestController.h"

#include "engine/base/Clock.h"
#include "engine/base/Codecs.h"
#include "gorvan_sdk/GorVanClass/Base/Days.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/Fetch.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/Mediation.h"
#include "gorvan_sdk/GorVanClass/Config/Deployment.h"
#include "gorvan_sdk/GorVanClass/Net/Query.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using namespace engine;
using namespace gorvan;

namespace ad {
namespace {

const Setting<std::string> kSavedFloors{"AdWorthRequestController_SaveKey_AdEcpmMap"};

// Zero is a valid floor; a negative number or a value that isn't a number is not, and callers skip
// it.
bool isFloor(const Json& value) {
    return value.isNumber() && isPrice(value.asFloat()) && value.asFloat() >= 0;
}

void _setEcpmDataByID(const std::string& adId, float floor) {
    // A unit may have no ad id, and a floor can't be filed under an empty one.
    if (!adId.empty())
        AdWorthUtils::getInstance()->setEcpmForAdKey(adId, floor);
}

} // namespace

AdWorthRequestController::AdWorthRequestController() : _floors(parsePriceTable(kSavedFloors.get())) {}

void AdWorthRequestController::onLevelStart(int level) {
    if (!mediation::isInitialised() || !isCanRequest(level))
        return;
    // Noted before the request goes out, so a request that fails also counts towards the waiting
    // time and the levels.
    _lastRequestAt = Clock::monotonicSeconds();
    _lastRequestLevel = level;
    sendRequestForEcpm("smaato");
}

bool AdWorthRequestController::isCanRequest(int level) const {
    // All three must hold: a known country, enough time and enough levels since the last request.
    // Both distances must be exceeded, not just reached. The first request has no time to compare
    // with, and a last level of 0 or less doesn't hold it back.
    return !AdWorthUtils::getInstance()->getUserCountry().empty() &&
           (!_lastRequestAt || Clock::monotonicSeconds() - *_lastRequestAt > kSecondsBetweenRequests) &&
           (_lastRequestLevel <= 0 || level - _lastRequestLevel > kLevelsBetweenRequests);
}

void AdWorthRequestController::sendRequestForEcpm(const std::string& network) {
    Query query;
    query.add("country", AdWorthUtils::getInstance()->getUserCountry());
    query.add("packagename", GorvanPlatform::getPackageName());
    fetch(Deployment::getInstance()->ecpmService, "/getsmaatoecpm.php?" + query.text(),
          [=, this](const std::string& reply) { takeReply(network, reply); });
}

void AdWorthRequestController::takeReply(const std::string& network, const std::string& reply) {
    // Any other text without floors is not the service's: a hotel's network answers with its sign-in page.
    if (reply.empty())
        return _checkPlatformAdIsExist();
    const Json floors = Json::parse(asText(base64Decode(reply)));
    // Returning here leaves the floors in force and the saved table as they were.
    if (!floors.isObject())
        return;
    // The order matters: _parseAdFloor clears the table before it fills it, so the floors by ad id
    // have the last word when a reply brings both kinds.
    _setDataFromServer(network, floors);
    if (floors.contains("floor_prices"))
        _parseAdFloor(floors["floor_prices"]);
    kSavedFloors.set(toText(_floors));
}

void AdWorthRequestController::_setDataFromServer(const std::string& network, const Json& floors) {
    for (const AdShowType format : kAdShowTypes) {
        const std::string word = getAdshowTypeString(format);
        if (!isFloor(floors[word]))
            continue;
        // One value goes to two places: into the table under a key such as "smaato_" plus the
        // format's word, and below to the first unit of that network in this format, if there is
        // one.
        const float floor = _floors[network + '_' + word] = floors[word].asFloat();
        const auto units = mediation::unitsOf(format);
        if (const auto unit = std::ranges::find(units, network, &mediation::Unit::network); unit != units.end())
            _setEcpmDataByID(unit->adId, floor);
    }
}

void AdWorthRequestController::_parseAdFloor(const Json& floorPrices) {
    // Clears first, so that an id absent from the new list doesn't keep its old floor in the
    // table. Run after the loop, it would wipe the new entries.
    _checkPlatformAdIsExist();
    for (const AdShowType format : kAdShowTypes)
        for (const auto& [adId, floor] : floorPrices[getAdshowTypeString(format) + 's'].asObject())
            if (isFloor(floor))
                _setEcpmDataByID(adId, _floors[adId] = floor.asFloat());
}

void AdWorthRequestController::_checkPlatformAdIsExist() {
    for (const AdShowType format : kAdShowTypes)
        for (const mediation::Unit& unit : mediation::unitsOf(format))
            if (!unit.adId.empty() && (unit.network == "pangle" || unit.network == "smaato"))
                AdWorthUtils::getInstance()->withdraw(unit.adId);
    _floors.clear();
}

} // namespace ad

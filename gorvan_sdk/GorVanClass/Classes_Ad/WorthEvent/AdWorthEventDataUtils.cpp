#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/AdWorthEventDataUtils.h"

#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/WorthEvent/TextLists.h"
#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"
#include "gorvan_sdk/GorVanClass/Tool/Stopwatches.h"

using namespace engine;
using namespace gorvan;

namespace ad::event {
namespace {

const Setting<int> kFirstDay20Mins{"isHaveEventRecordForFirstDay20Mins"};
const Setting<int> kWorthLevel1{"ud_key_adShowInter_total5"};
const Setting<int> kWorthLevel2{"ud_key_adShowInter_totalx3"};
const Setting<int> kWorthLevel3{"ud_key_adShowInter_totalx8"};
const Setting<float> kPre20Average{"adwedu_pre_20_inter_avg_ecpm"};
const Setting<int> kInterDue{"adwedu_inter_ad_should_show_count"};
const Setting<int> kInterDueOnline{"adwedu_inter_ad_net_should_show_count"};
const Setting<int> kInterShown{"adwedu_inter_ad_show_count"};
const Setting<std::string> kDailyWorth{"adwdu_daily_worth"};
const Setting<std::string> kAdShowInfo{"adwedu_adshow_info_in_mins"};
const Setting<float> kPurchaseIncrease{"adwedu_purchase_increase_value"};
const Family<Setting<float>, int> kMaxRequestEcpm{"max_ad_request_ecpm_%d"};

constexpr int kLastDayOfFirstWeek = 6;

float shareOfDueInterstitials(const Setting<int>& count, float beforeTheFirst) {
    const int due = kInterDue.get();
    return due > 0 ? static_cast<float>(count.get()) / static_cast<float>(due) : beforeTheFirst;
}

void appendItem(std::string& list, char separator, const std::string& item) {
    list += list.empty() ? item : separator + item;
}

template <class Table>
Table namedTable(const std::map<std::string, Table>& tables, const std::string& name, const std::string& complaint) {
    QZASSERT(tables.contains(name), complaint);
    return tables.contains(name) ? tables.at(name) : Table();
}

} // namespace

void AdWorthEventDataUtils::_init() {
    _todayLogin.onInit();
    updateCommonValue();
    videoShowCount = 0; // Until the first tick.
    firstDay20MinsRecord = kFirstDay20Mins.get();
    googleS2SDeviceToken = GorvanAppConfig::getInstance()->getGoogleS2SDeviceToken();
    googleS2SLinkId = GorvanAppConfig::getInstance()->getGoogleS2SLinkId();
    _copyWorthKeyToNewKeyWorkOnlyOnce(0, 6);
    _dailyWorth = string2Vector<float>(kDailyWorth.get(), '*');
    readAdShowInfo();
    pre20InterAvgEcpm = kPre20Average.get();
}

void AdWorthEventDataUtils::onPause() {
    _saveAdShowInfoMap();
    _todayLogin.onPause();
}

void AdWorthEventDataUtils::_saveAdShowInfoMap() const {
    std::string entries;
    for (const auto& [adType, shows] : _adShowInfo)
        appendItem(entries, ',', format("%d_%d_%0.3f", adType, shows.count, shows.worth));
    kAdShowInfo.set(entries);
}

void AdWorthEventDataUtils::readAdShowInfo() {
    for (const std::string& entry : split1(kAdShowInfo.get(), ",")) {
        const std::vector<std::string> fields = split1(entry, "_");
        if (fields.size() != 3)
            continue;
        const Shows shows{string2Int(fields[1]), string2Float(fields[2])};
        _adShowInfo[static_cast<AdType>(string2Int(fields[0]))] = shows;
        increase(adShowInfoTotal, shows.count);
    }
}

void AdWorthEventDataUtils::updateCommonValue() {
    const auto* statistic = AdWorthStatistic::getInstance();
    gameTotalTimeSec = sumOf(GorvanFile::getInstance()->getGameTotalTimeSec(),
                             GorvanTool::getInstance()->getIntervalTimeForStart(stopwatch::kGame));
    hoursSinceFirstLaunch = GorvanTool::getIntervalSecForFirstLaunch() / 3600;
    interShowCountExceptGorvan = statistic->adShowExceptGorvan(AdShowType::Interstitial);
    bannerShowCount = statistic->adShow(AdShowType::Banner);
    videoShowCount = statistic->adShow(AdShowType::Video);
}

void AdWorthEventDataUtils::addUserOldTotalAdWorthNum(float price) {
    _addUserOldTotalWorth(price);
    _updateDailyWorth(price);
    _updateInterAvgEcpmUSDPre20();
}

void AdWorthEventDataUtils::_updateDailyWorth(float price) {
    constexpr int kLastRecordedDay = 7;
    const int day = GorvanTool::getIntervalDayForFirstLaunchUTC();
    if (day < 0 || day > kLastRecordedDay)
        return;
    _dailyWorth.resize(std::max<std::size_t>(_dailyWorth.size(), day + 1));
    _dailyWorth[day] += price;
    kDailyWorth.set(vector2StringNoParen(_dailyWorth, '*'));
}

void AdWorthEventDataUtils::_updateInterAvgEcpmUSDPre20() {
    const auto* statistic = AdWorthStatistic::getInstance();
    const int shows = statistic->adShow(AdShowType::Interstitial);
    if (shows < 1 || shows > 20)
        return;
    pre20InterAvgEcpm = statistic->adWorth(AdShowType::Interstitial) / static_cast<float>(shows);
    kPre20Average.set(pre20InterAvgEcpm);
}

float AdWorthEventDataUtils::sumOfFirstWeek(int divisor) const {
    const int lastDay = std::min(GorvanTool::getIntervalDayForFirstLaunchUTC(), kLastDayOfFirstWeek);
    float sum = 0;
    for (int day = 0; day <= lastDay && day < std::ssize(_dailyWorth); ++day)
        sum += _dailyWorth[day] / static_cast<float>(divisor);
    return sum;
}

float AdWorthEventDataUtils::getSumOfTheDailyValueComponentsUSD() const {
    const int daysLeft = std::max(kLastDayOfFirstWeek - GorvanTool::getIntervalDayForFirstLaunchUTC(), 0) + 1;
    return sumOfFirstWeek(daysLeft) / kWorthPerDollar;
}

void AdWorthEventDataUtils::countAdshowNumForEvent() {
    constexpr int kDecidingShow = 19;
    constexpr int kEnoughShows = 10;
    const auto* statistic = AdWorthStatistic::getInstance();
    if (kWorthLevel1.get() > 0 || statistic->adShowExceptGorvan(AdShowType::Interstitial) != kDecidingShow)
        return;
    const int high = statistic->adInterstitialShowNum(AdWorthLevel::High);
    const int aboveLow = high + statistic->adInterstitialShowNum(AdWorthLevel::Middle);
    std::vector<Settings::Change> earned{kWorthLevel1.to(1)};
    if (aboveLow >= kEnoughShows)
        earned.push_back(kWorthLevel2.to(1));
    if (high >= kEnoughShows)
        earned.push_back(kWorthLevel3.to(1));
    Settings::getInstance()->setTogether(std::move(earned));
}

int AdWorthEventDataUtils::getUserWorthLevel() const {
    return kWorthLevel3.get() > 0 ? 3 : kWorthLevel2.get() > 0 ? 2 : kWorthLevel1.get() > 0 ? 1 : 0;
}

void AdWorthEventDataUtils::addAdShowInfoInMins(AdType adType, float price) {
    increase(_adShowInfo[adType].count);
    _adShowInfo[adType].worth += price;
    increase(adShowInfoTotal);
}

std::map<std::string, std::string> AdWorthEventDataUtils::getAdShowInfoInMins() {
    std::map<std::string, std::string> report;
    for (const auto& [adType, shows] : _adShowInfo) {
        const std::string word = getAdshowTypeString(adType);
        appendItem(report[word + "_type"], ';', std::to_string(adType));
        appendItem(report[word + "_count"], ';', std::to_string(shows.count));
        appendItem(report[word + "_value"], ';', format("%0.3f", shows.worth));
    }
    clearAdShowInfoInMins();
    return report;
}

void AdWorthEventDataUtils::clearAdShowInfoInMins() {
    _adShowInfo.clear();
    adShowInfoTotal = 0;
}

void AdWorthEventDataUtils::interShouldShow() {
    kInterDue.add(1);
    kInterDueOnline.add(GorvanPlatform::isNetworkAvailable() ? 1 : 0);
}

void AdWorthEventDataUtils::interShow() {
    kInterShown.add(1);
}

float AdWorthEventDataUtils::getInterShowRate() const {
    return shareOfDueInterstitials(kInterShown, -1);
}

float AdWorthEventDataUtils::getUserNetworkingRate() const {
    return shareOfDueInterstitials(kInterDueOnline, 0);
}

float AdWorthEventDataUtils::getMaxAdRequestEcpm(AdShowType format) const {
    return kMaxRequestEcpm(static_cast<int>(format)).get();
}

void AdWorthEventDataUtils::setMaxAdRequestEcpm(AdShowType format, float ecpm) {
    if (ecpm > getMaxAdRequestEcpm(format))
        kMaxRequestEcpm(static_cast<int>(format)).set(ecpm);
}

void AdWorthEventDataUtils::updatePurchaseIncreaseValue(float price) {
    kPurchaseIncrease.add(price);
}

void AdWorthEventDataUtils::updatetLastStartLevelTimeStampSeconds() {
    _lastStartLevelSec = GorvanTool::getIntervalSecForFirstLaunch();
}

void AdWorthEventDataUtils::addSpecificDayMinPlayMinutesConfigs(const std::string& name, std::map<int, int> minutes) {
    _specificDayMinPlayMinutesConfigs[name] = std::move(minutes);
}

void AdWorthEventDataUtils::addPlayTimeRatioOfDay1Configs(const std::string& name, std::map<int, float> ratios) {
    _playTimeRatioOfDay1Configs[name] = std::move(ratios);
}

std::map<int, int> AdWorthEventDataUtils::getSpecificDayMinPlayMinutesConfig(const std::string& name) const {
    return namedTable(_specificDayMinPlayMinutesConfigs, name, "不存在的 specificDayMinPlayMinutes key!");
}

std::map<int, float> AdWorthEventDataUtils::getPlayTimeRatioOfDay1Config(const std::string& name) const {
    return namedTable(_playTimeRatioOfDay1Configs, name, "不存在的 playTimeRatioOfDay1 key!");
}

float AdWorthEventDataUtils::getCountryWorth(const std::string& countryCode) {
    static constexpr std::pair<float, std::string_view> kCosts[] = {
        {1.35f, "JP"},
        {1.2f, "US"},
        {1.05f, "CH"},
        {1.02f, "AU"},
        {0.96f, "CA"},
        {0.81f, "DE AT"},
        {0.77f, "GB"},
        {0.75f, "HK"},
        {0.72f, "NZ"},
        {0.67f, "NO"},
        {0.63f, "SG"},
        {0.61f, "DK"},
        {0.6f, "KR"},
        {0.56f, "SE"},
        {0.54f, "FR"},
        {0.47f, "BE"},
        {0.46f, "TW ZA"},
        {0.43f, "NL"},
        {0.4f, "IL"},
        {0.37f, "FI"},
        {0.36f, "ES"},
        {0.34f, "CZ"},
        {0.33f, "IT"},
        {0.32f, "PL"},
        {0.3f, "MO"},
        {0.29f, "IE LU AE"},
        {0.27f, "SK"},
        {0.26f, "PR"},
        {0.25f, "MT PT"},
        {0.23f, "MY"},
        {0.22f, "KW"},
        {0.21f, "GR"},
        {0.19f, "HU"},
        {0.18f, "ID RU"},
        {0.17f, "PA TH SA"},
        {0.16f, "SI LV MX EE"},
        {0.15f, "UY CY AR CL QA"},
        {0.14f, "CR"},
        {0.13f, "BR RO BG"},
        {0.12f, "CO PH LT OM PE"},
        {0.11f, "BH"},
        {0.1f, "TR NG"},
        {0.09f, "PY"},
        {0.08f, "IN GT KE GH VN"},
        {0.07f, "MM GE EC"},
        {0.06f, "JO DO ET LK MA LB UA UZ SV MD"},
        {0.05f, "KZ AM PK BY HN BD EG BO"},
        {0.04f, "DZ AZ KH VE IQ KG"},
        {0.03f, "TN"},
    };
    if (countryCode.size() != 2 || countryCode.find(' ') != countryCode.npos)
        return 0;
    for (const auto& [cost, countries] : kCosts)
        if (countries.find(countryCode) != countries.npos)
            return cost;
    return 0;
}

} // namespace ad::event

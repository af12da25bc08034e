/*
 * Builds prop and purchase records and turns them into JSON and back. The constructor combines the
 * caller's occasion with the highest level, time zone and clock read at that moment. Each kind
 * draws its number from its own stored counter, so numbering goes on across runs and a prop and a
 * purchase may share a number.
 */
#include "gorvan_sdk/GorVanClass/Statistics/User/ReportRecords.h"

#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/DeviceIdUtils.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using engine::Json;

namespace gtuser2 {
namespace {

const gorvan::Setting<int> kLastPropIndex{"user_data_gt_autIndex_prop_202"};
const gorvan::Setting<int> kLastPurchaseIndex{"user_data_gt_autIndex_purchase_202"};

// Serves both reading and writing, so an integer field missing here would be neither sent nor
// restored.
constexpr std::pair<const char*, int ReportRecord::*> kIntegers[] = {
    {"pltid", &ReportRecord::pltid}, {"pid", &ReportRecord::pid}, {"ci1", &ReportRecord::ci1},
    {"ci2", &ReportRecord::ci2},     {"flt", &ReportRecord::flt}, {"lsl", &ReportRecord::lsl},
    {"cml", &ReportRecord::cml},     {"cdi", &ReportRecord::cdi}, {"ptm", &ReportRecord::ptm},
    {"lth", &ReportRecord::lth},     {"pt", &ReportRecord::pt},   {"ai", &ReportRecord::ai},
};

} // namespace

// Play time is cut to whole minutes: 150 seconds give 2.
ReportRecord::ReportRecord(const Occasion& occasion, int item, std::vector<int> related, int autoIndex)
    : pltid(occasion.pltid), pid(item), ci1(occasion.ci1), ci2(occasion.ci2), flt(occasion.firstLoginTime),
      lsl(occasion.lsl), cml(GorvanUserData::getInstance()->getMaxLevel()), cdi(occasion.dayIndex),
      ptm(occasion.playSeconds / 60), lth(GorvanPlatform::getLocalTimeZoneHour()), pt(getTime()), ai(autoIndex),
      gais(std::move(related)) {}

// Restores the integers and the related numbers only. The device id and UUID are not fields;
// toJsonWith looks them up anew each time.
ReportRecord::ReportRecord(const Json& record) {
    for (const auto& [key, member] : kIntegers)
        this->*member = record[key].asInt();
    for (const Json& index : record["gais"].asArray())
        gais.push_back(index.asInt());
}

Json ReportRecord::toJsonWith(const std::string& key, const Json& value) const {
    Json::Object record{{key, value},
                        {"gais", gais},
                        {"deviceId", DeviceIdUtils::getDeviceId()},
                        {"randomUUID", GorvanFile::getInstance()->getRandomUUID()}};
    for (const auto& [name, member] : kIntegers)
        record.emplace(name, this->*member);
    return record;
}

// Constructing a new prop uses up a number even if the record is never sent, so gaps can occur.
GTDataProp::GTDataProp(const Occasion& occasion, int item, int count, std::vector<int> related)
    : CreatedRecord(occasion, item, std::move(related), kLastPropIndex.add(1)), pc(count) {}

GTDataPurchase::GTDataPurchase(const Occasion& occasion, int item, float price, std::vector<int> related)
    : CreatedRecord(occasion, item, std::move(related), kLastPurchaseIndex.add(1)), pm(price) {}

} // namespace gtuser2

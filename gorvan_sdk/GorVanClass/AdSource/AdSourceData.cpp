/*
 * Keeps attribution state in stored settings, with the records as JSON text and the progress marks
 * as flags. Nothing is cached here: each getter asks its setting, and a record is built anew on
 * every read, so changes to a returned one last only if it is saved again. The latest answer of
 * each source and the winning answer are separate entries; saving one does not update the other.
 */
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceData.h"

#include "engine/base/Log.h"
#include "gorvan_sdk/GorVanClass/Base/Utf8.h"
#include "gorvan_sdk/GorVanClass/Store/Stored.h"

using namespace engine;
using gorvan::Family;
using gorvan::Setting;

namespace adsource {
namespace {

// The source's number becomes part of the key, asd213_b1_5 for Adjust, so renumbering the enum
// would detach what is already stored. The default "{}" lacks the required members and therefore
// reads as an unset record.
const Family<Setting<std::string>, int> kLatestSource{"asd213_b1_%d", "{}"};
const Setting<std::string> kWinningSource{"asd213_z1", "{}"};
const Family<Setting<bool>, int> kIsFinished{"asd213_c1_%d"};
const Setting<bool> kIsIgnoreAcknowledged{"asd213_a1"};
// Counts as synched until something clears it, so a first run has nothing to send.
const Setting<bool> kIsSynched{"asd213_d1", true};
const Setting<std::string> kTrace{"adsource_logs2"};

// Tested before a line is appended, so the trace can grow past it: 1999 bytes plus a separator of
// 5 and a line of 506 make 2510.
constexpr std::size_t kFullTrace = 2000;
constexpr std::size_t kLongestTraceLine = 500;

AdSource* read(const Setting<std::string>& stored) {
    std::string error;
    auto* source = autoreleased<AdSource>();
    source->initWithJsonObject(Json::parse(stored.get(), &error));
    if (!error.empty())
        log::warn("The stored install source %s is damaged and counts as unknown", stored.key.c_str());
    return source;
}

} // namespace

AdSource* AdSourceData::getSource(AdSourceFromType type) const {
    return read(kLatestSource(type));
}

void AdSourceData::saveAdSource(const AdSource* source) {
    kLatestSource(source->_fromType).set(Json(source->toJson()).dump());
}

AdSource* AdSourceData::getMaxPrioritySource() const {
    return read(kWinningSource);
}

void AdSourceData::saveMaxPrioritySource(const AdSource* source) {
    kWinningSource.set(Json(source->toJson()).dump());
}

bool AdSourceData::isSourceRequestFinished(AdSourceFromType type) const {
    return kIsFinished(type).get();
}

void AdSourceData::setSourceReuestFinished(AdSourceFromType type) {
    kIsFinished(type).set(true);
}

bool AdSourceData::isIgnoreS2SRequestSent() const {
    return kIsIgnoreAcknowledged.get();
}

void AdSourceData::onIgnoreS2SRequestSent() {
    kIsIgnoreAcknowledged.set(true);
}

bool AdSourceData::isLogSynched() const {
    return kIsSynched.get();
}

void AdSourceData::setLogSynched(bool synched) {
    kIsSynched.set(synched);
}

std::string AdSourceData::getSourceLogString() const {
    return kTrace.get();
}

void AdSourceData::addAndSaveLog(const std::string& line) {
    const std::string trace = kTrace.get();
    if (trace.size() >= kFullTrace)
        return;
    kTrace.set(trace + "@@_@@" + line);
    // Reached only when the line was kept; a dropped line leaves the flag as it was.
    setLogSynched(false);
}

void AdSourceData::addAndSaveLog(const std::string& key, const std::string& value) {
    const std::string line = key + "@_@" + value;
    // A line over 500 bytes keeps at most 499 and gains the 7 of the suffix, hence up to 506. The
    // overload for a whole line does not shorten it.
    addAndSaveLog(line.size() > kLongestTraceLine ? gorvan::firstBytes(line, kLongestTraceLine - 1) + "_cutted" : line);
}

} // namespace adsource

/*
 * Keeps play seconds per day in a growing array, with today's figure repeated under a small
 * running key. addSeconds changes the array in memory and stores only the running key and its day;
 * save stores the whole array and sets the running key to 0. After a kill, recoverUnsaved merges
 * the two, and has to run before addSeconds overwrites the key.
 */
#include "gorvan_sdk/GorVanClass/Statistics/History/PlayDays.h"

#include "engine/base/Log.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/NumberList.h"

#include <numeric>

using engine::Json;

namespace gorvan {

DaySeries::DaySeries(const std::string& key) : _text{key} {
    const std::string text = _text.get();
    const Json stored = Json::parse(text);
    if (!text.empty() && !stored.isArray())
        engine::log::warn("The stored history %s is damaged and starts anew", key.c_str());
    for (const Json& value : stored.asArray())
        if (_values.size() <= kLastDay)
            _values.push_back(value.asInt());
}

void DaySeries::save() const {
    _text.set('[' + numberlist::join(_values) + ']');
}

// Skipped days become 0: reaching 6 after 3 adds 4, 5 and 6. The reference holds until the series
// next grows.
int& DaySeries::reach(int day) {
    if (!contains(day))
        _values.resize(day + 1);
    return _values[day];
}

int DaySeries::lastUsedBefore(int day) const {
    const auto earlier = before(day);
    for (int index = static_cast<int>(earlier.size()) - 1; index >= 0; --index)
        if (earlier[index] > 0)
            return index;
    return day;
}

int DaySeries::sum() const {
    // The 0.0 makes the addition run in double, so the running total cannot overflow an int.
    return truncated(std::accumulate(_values.begin(), _values.end(), 0.0));
}

PlayDays::PlayDays(const std::string& seriesKey, const std::string& runningKey, int today)
    : _seconds(seriesKey), _running{runningKey}, _runningDay{runningKey + "_Day", -1}, _today(today) {
    _seconds.reach(_today);
}

void PlayDays::recoverUnsaved(int lastPlayedDay) {
    const int day = _runningDay.exists() || lastPlayedDay != _today ? _runningDay.get() : _today;
    int& seconds = _seconds.reach(_seconds.contains(day) ? day : _seconds.lastUsedBefore(_today));
    // The larger value wins, since both may cover the same play: 240 saved and 300 running give
    // 300, not 540.
    seconds = std::max(seconds, _running.get());
}

void PlayDays::addSeconds(int seconds) {
    increase(_seconds.reach(_today), seconds);
    engine::Settings::getInstance()->setTogether({_running.to(secondsToday()), _runningDay.to(_today)});
}

bool PlayDays::advanceTo(int day) {
    if (day <= _today)
        return false;
    _today = day;
    _seconds.reach(_today);
    // The running key is about to speak of the new day, and would no longer cover the old one.
    save();
    return true;
}

void PlayDays::save() const {
    _seconds.save();
    _running.set(0);
}

} // namespace gorvan

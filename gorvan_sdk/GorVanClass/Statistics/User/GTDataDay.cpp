/*
 * Keeps one day's figures in memory and turns them into a line of text and back. The constructor
 * reads what toJsonString writes: commas separate the fields, "|" the items of a list and "*" the
 * parts of an item, so reader and writer have to change together. Changes go through loginGame,
 * which marks the day as used, and the methods for placements reach it by way of placement.
 */
#include "gorvan_sdk/GorVanClass/Statistics/User/GTDataDay.h"

#include "engine/base/Strings.h"
#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/NumberList.h"

using gorvan::increase;
using gorvan::numberlist::join;

namespace gtuser2 {
namespace {

constexpr std::size_t kFields = 14;
// Stands for a list without items, so that its field is not blank in the line.
constexpr char kEmptyList[] = "N";

/// One item of a list: parts with "*" between them.
struct Item {
    std::vector<std::string> parts;

    // A missing part reads as 0, so a shorter item still loads.
    int operator[](std::size_t index) const { return index < parts.size() ? string2Int(parts[index]) : 0; }
};

std::vector<Item> readList(const std::string& field) {
    std::vector<Item> items;
    if (field != kEmptyList)
        for (const std::string& item : split1(field, "|"))
            if (!item.empty())
                items.push_back({split1(item, "*")});
    return items;
}

std::string writeList(const auto& items, const auto& writeItem) {
    std::string text;
    for (const auto& item : items)
        text += (text.empty() ? "" : "|") + writeItem(item);
    return text.empty() ? kEmptyList : text;
}

/// The separators of the day's text are taken out of the name.
std::string _checkPlacementName(std::string name) {
    // A name such as "shop|1" would otherwise break into two items when read back. Names that
    // differ only in these characters share one entry.
    std::erase_if(name, [](char c) { return c == '*' || c == '|' || c == ','; });
    return name;
}

std::string writeLevel(const GTDataDay::Level& level) {
    return join({level.number, static_cast<int>(level.end), level.seconds}, '*');
}

std::string writeInterruptedLevel(const GTDataDay::Level& level) {
    return join({level.number, static_cast<int>(level.end)}, '*');
}

std::string writePlacement(const std::pair<const std::string, GTDataDay::AdPlacement>& entry) {
    const auto& [name, counts] = entry;
    return name + '*' +
           join({counts.shouldDisplay, counts.shouldDisplayOnline, counts.displays, counts.clicks,
                 counts.houseAdDisplays},
                '*');
}

// The leading 1 is the login mark that the constructor looks for. Eight whole numbers, three
// figures on payments and gems, and three lists make up the fourteen fields.
std::string writeDay(const GTDataDay::Figures& day) {
    return join({1, day.gameSeconds, day.uses, day.starts, day.wins, day.fails, day.replays, day.quits}) +
           engine::format(",%.3f,%d,%d,", day.paid, day.purchases, day.gemsSpent) + writeList(day.levels, writeLevel) +
           ',' + writeList(day.placements, writePlacement) + ',' +
           writeList(day.interruptedLevels, writeInterruptedLevel);
}

} // namespace

GTDataDay::GTDataDay(const std::string& text) {
    const Item day{split1(text, ",")};
    if (day.parts.size() != kFields)
        return;
    _hasLogin = day[0] == 1;
    _figures = {day[1], day[2], day[3], day[4], day[5], day[6], day[7], string2Float(day.parts[8]), day[9], day[10]};
    // Seconds are taken only from an item of exactly three parts, as in "7*1*95": level 7, won, 95
    // seconds.
    for (const Item& level : readList(day.parts[11]))
        _figures.levels.push_back({level[0], LevelEnd{level[1]}, level.parts.size() == 3 ? level[2] : 0});
    for (const Item& counts : readList(day.parts[12]))
        _figures.placements[counts.parts[0]] = {counts[1], counts[2], counts[3], counts[4], counts[5]};
    for (const Item& level : readList(day.parts[13]))
        _figures.interruptedLevels.push_back({level[0], LevelEnd{level[1]}});
}

std::string GTDataDay::toJsonString() const {
    return _hasLogin ? writeDay(_figures) : "";
}

GTDataDay::Figures& GTDataDay::loginGame() {
    _hasLogin = true;
    return _figures;
}

// The entry is created with zero counts on first use, and the day is marked as used even if the
// caller then changes nothing.
GTDataDay::AdPlacement& GTDataDay::placement(const std::string& name) {
    return loginGame().placements[_checkPlacementName(name)];
}

void GTDataDay::shouldDisplayPlacement(const std::string& name) {
    increase(placement(name).shouldDisplay, 1);
}

void GTDataDay::netShouldDisplayPlacement(const std::string& name) {
    increase(placement(name).shouldDisplayOnline, 1);
}

void GTDataDay::cancelDisplayPlacement(const std::string& name) {
    // The count stops at 0, so a cancel without an earlier request cannot make it negative.
    if (int& count = placement(name).shouldDisplay; count >= 1)
        --count;
}

void GTDataDay::hasDisplayPlacement(const std::string& name) {
    increase(placement(name).displays, 1);
}

void GTDataDay::clickPlacement(const std::string& name) {
    increase(placement(name).clicks, 1);
}

void GTDataDay::gorvanDisplayPlacement(const std::string& name) {
    increase(placement(name).houseAdDisplays, 1);
}

} // namespace gtuser2

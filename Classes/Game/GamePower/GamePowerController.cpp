/*
 * Keeps the player's item counts and the armed item, and answers questions about an item from its
 * type number: icon name, price, coins. The item lists come from GamePower.plist, while counts go
 * to the settings when savePowerData() is called.
 */
#include "Classes/Game/GamePower/GamePowerController.h"

#include "engine/base/Strings.h"
#include "engine/files/Plist.h"
#include "engine/files/Settings.h"

using namespace engine;

namespace {

/// By type.
constexpr std::array kNameWords = {"",       "aim", "more", "rainbow", "cure",   "bomb", "quake",  "angel",
                                   "change", "x2",  "back", "pdoom",   "create", "fire", "dragon", "threeBomb",
                                   "snake",  "",    "life", "flash",   "fire",   "bomb", "snake"};

// The entries are keyed "1", "2" and so on. Asking for them by number gives a list in that order,
// but the keys must have no gap, since the number of entries sets the last key asked for.
ValueVector readPowerList(std::string_view name) {
    const Value entries = readPlist("GamePower.plist")[name];
    ValueVector list;
    for (size_t number = 1; number <= entries.asValueMap().size(); ++number)
        list.push_back(entries[std::to_string(number)]);
    return list;
}

} // namespace

GamePowerController* GamePowerController::getInstance() {
    static auto* instance = new GamePowerController;
    return instance;
}

std::string GamePowerController::getIconName(int type) {
    // A type outside the table gets an empty word. One word can serve two types, because the bar
    // types have their own pattern: "fire" gives "_bar_fire_up.png" among them and
    // "_power_icon_fire.png" elsewhere.
    const char* word = type >= 0 && type < std::ssize(kNameWords) ? kNameWords[type] : "";
    return type >= power::kBarFlash && type <= power::kBarSnake ? format("_bar_%s_up.png", word)
                                                                : format("_power_icon_%s.png", word);
}

ValueMap GamePowerController::getGamePowerDataDic(int type) const {
    return {{"icon", getIconName(type)}};
}

void GamePowerController::savePowerData() {
    // A type that was never counted is written as 0, since looking it up creates an entry of 0.
    for (int type = power::kAimLine; type <= power::kSnake; ++type)
        Settings::getInstance()->setInt(format("powerNum_%d", type), getPowerNumForType(type));
    Settings::getInstance()->flush();
}

ValueVector GamePowerController::getInPowerArray() const {
    return readPowerList("in");
}

ValueVector GamePowerController::getOutPowerArray() const {
    return readPowerList("out");
}

float GamePowerController::getUnitPriceForType(int type) const {
    switch (type) {
    case power::kAimLine: return 14;
    case power::kRainbow: return 11;
    case power::kSwap: return 6;
    case power::kDragon: return 97;
    default: return 0;
    }
}

int GamePowerController::getOutPowerCoin(int index) const {
    constexpr std::array kCoins = {2500, 2000, 1000, 4500, 1000, 1250, 4500, 2000, 2500, 500, 5000, 5000, 1250};
    // The index counts from 1: 1 gives 2500 and 13 gives 1250, while 0 or 14 falls back to 1000.
    return index >= 1 && index <= std::ssize(kCoins) ? kCoins[index - 1] : 1000;
}

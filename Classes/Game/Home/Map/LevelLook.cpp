/*
 * Turns a level number into the names of the timelines it plays, and answers whether a level
 * exists, is open and how many stars it has. The constructor settles the kind once; the name
 * getters then only join a base name and a suffix.
 */
#include "Classes/Game/Home/Map/LevelLook.h"

#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/GameApplication.h"

#include <algorithm>
#include <array>

namespace {

/// The level that introduces the lucky box has a look of its own.
constexpr int kChangeLevel = 7;

// Indexed by `Kind`, so the order must follow the enum up to `kChange`.
constexpr std::array kButtonNames{"normal", "diamond", "rotate", "box", "change"};
constexpr std::array kOverlayNames{"openNormal", "openDiamond", "openRotate", "openBox", "openChange"};

} // namespace

LevelLook::LevelLook(int level) {
    if (!levelExists(level))
        return;
    const int kind = MMapData::getInstance()->getMapLevelType(level);
    // Tested first, so this level's look wins over its kind in the table.
    if (level == kChangeLevel)
        _kind = kChange;
    else if (kind >= kNormal && kind <= kBox)
        _kind = static_cast<Kind>(kind);
}

std::string LevelLook::buttonTimeline(const char* suffix) const {
    // `kDiamond` with suffix "2" gives "diamond2".
    return _kind == kNone ? "" : kButtonNames[_kind] + std::string(suffix);
}

std::string LevelLook::overlayTimeline(const char* suffix) const {
    return _kind == kNone ? "" : kOverlayNames[_kind] + std::string(suffix);
}

bool levelExists(int level) {
    return level >= 0 && level < MMapData::getInstance()->getMaxLevel();
}

int existingLevel(int level) {
    // With 100 levels, 100 becomes 99. The lower bound is applied last, so an empty table gives 0
    // and not -1.
    return std::max(std::min(level, MMapData::getInstance()->getMaxLevel() - 1), 0);
}

bool isLevelOpen(int level) {
    return levelExists(level) &&
           (GameApplication::getIsLevelAllOpen() || !MPlayerData::getInstance()->getUserLevel(level)->getIsLock());
}

int lastLevel() {
    return MPlayerData::getInstance()->getLastLevel();
}

int savedStars(int level) {
    return MPlayerData::getInstance()->getUserLevel(level)->getStars();
}

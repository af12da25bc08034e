/*
 * Starts a level for the computer player, with chance seeded before the level is entered so that
 * its set-up repeats too.
 */
#include "tests/support/desktop/AutoPlay.h"

#include "Classes/Game/Model/MMapData.h"

using namespace desktop;

namespace support {

ComputerPlayer AutoPlay::enter(int number, Style style, uint64_t seed, const std::string& grid) {
    engine::Random::fixSeed(seed);
    enterLevel(tick, number, grid);
    return {tick, style, seed};
}

int AutoPlay::levelCount() {
    return MMapData::getInstance()->getMaxLevel();
}

} // namespace support

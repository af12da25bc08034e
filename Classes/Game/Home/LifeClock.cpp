/*
 * Works out refills from the time that has run since the stored start, so lives also grow while
 * the game is not running. No timer is kept here; callers have to ask.
 */
#include "Classes/Game/Home/LifeClock.h"

#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "engine/base/Strings.h"

#include <algorithm>
#include <cstdint>

namespace lifeClock {
namespace {

constexpr int kPeriod = MPlayerData::kSecondsPerLife;

/// Negative when the clock was set back.
int64_t secondsRun() {
    const MPlayerData* player = MPlayerData::getInstance();
    return player->turn2Second() - player->getLifeTime();
}

} // namespace

bool isFull() {
    return MPlayerData::getInstance()->getLife() >= MPlayerData::kMaxLife;
}

void refill() {
    const int64_t periods = secondsRun() / kPeriod;
    // A clock that was set back gives zero or fewer periods and so grants nothing.
    if (isFull() || periods < 1)
        return;
    MPlayerData* player = MPlayerData::getInstance();
    // In this order, because the last missing life stops the clock.
    player->setLifeTime(player->getLifeTime() + periods * kPeriod);
    player->addLife(static_cast<int>(std::min<int64_t>(periods, MPlayerData::kMaxLife)));
}

void showCountdown(engine::Label* minutes, engine::Label* seconds) {
    // Lies between 1 and a full period while time runs forward. With a period of 100 seconds and
    // 30 run, 70 are left, shown as 01 and 10.
    const int left = isFull() ? 0 : kPeriod - static_cast<int>(secondsRun() % kPeriod);
    screen::setText(minutes, engine::format("%02d", left / 60));
    screen::setText(seconds, engine::format("%02d", left % 60));
}

} // namespace lifeClock

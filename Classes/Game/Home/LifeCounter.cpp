/*
 * Drives the lives counter from a tick that arrives once a second: due lives are granted, the
 * refill display is switched when its state turns, and the tick is posted on to other listeners. A
 * counter that is not in its place skips all but the posting. The shown count is kept apart from
 * the real lives, so that animations can raise it step by step.
 */
#include "Classes/Game/Home/LifeCounter.h"

#include "Classes/Game/Home/LifeClock.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/ScreenKit.h"
#include "engine/base/NotificationCenter.h"
#include "engine/base/Strings.h"
#include "engine/text/Label.h"
#include "engine/ui/ControlButton.h"

using namespace engine;

namespace {

void postTick() {
    NotificationCenter::getInstance()->post(lifeClock::kTickNotification);
}

} // namespace

LifeCounter::LifeCounter() {
    bindMember("spAdd", _plusMark);
    bindMember("btn", _addButton);
    bindMember("lbLife", _count);
    bindMember("lbMinute", _minutes);
    bindMember("lbDot", _separator);
    bindMember("lbSecond", _seconds);
    bindMember("lbNum", _gain);
    bindControl("onLifeAddClick", &LifeCounter::onLifeAddClick);
    resetShownCount();
}

void LifeCounter::updateTime() {
    if (!_inPlace) {
        postTick();
        return;
    }
    // Comes before the test for full lives, so that a life granted now already ends the countdown
    // in this tick.
    lifeClock::refill();
    const bool refilling = !lifeClock::isFull();
    // The exchange stores the new state and returns the old one. Later ticks that find the same
    // state leave the nodes alone.
    if (std::exchange(_refillShown, refilling) != std::optional(refilling))
        showRefill(refilling);
    if (refilling) {
        lifeClock::showCountdown(_minutes, _seconds);
        postTick();
    }
}

void LifeCounter::updateInfo() {
    if (_inPlace)
        refresh();
    else
        postTick();
}

void LifeCounter::updateInfoManual() {
    refresh();
}

// Switches the refill display whatever the last tick has found, and does not touch the state noted
// there.
void LifeCounter::refresh() {
    screen::setNumber(_count, MPlayerData::getInstance()->getLife());
    lifeClock::showCountdown(_minutes, _seconds);
    showRefill(!lifeClock::isFull());
}

void LifeCounter::showRefill(bool shown) {
    screen::setEnabled(_addButton, shown);
}

void LifeCounter::showCountdown(bool shown) {
    screen::setVisible({_minutes, _separator, _seconds, _plusMark}, shown);
}

void LifeCounter::playGain(const std::string& timeline, int count) {
    screen::setText(_gain, format("+%d", count));
    iPlayAnim(timeline);
}

int LifeCounter::addShownCount(int count) {
    setShownCount(_shownCount + count);
    return _shownCount;
}

void LifeCounter::setShownCount(int count) {
    _shownCount = count;
    screen::setNumber(_count, count);
    // Only hides the mark. A lower count does not bring it back; the caller has to do that.
    if (count == MPlayerData::kMaxLife)
        screen::setVisible(_plusMark, false);
}

void LifeCounter::resetShownCount() {
    _shownCount = MPlayerData::getInstance()->getLife();
}

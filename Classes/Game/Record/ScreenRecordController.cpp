/*
 * Records a level's steps and outcome values as base-62 text, and reads such text back to play the
 * steps again. For recording, levelStart() comes first, createStepData() opens a step, the setters
 * fill the newest one and levelEnd() builds the text. For playback, parsing fills the same lists,
 * reset() rewinds the positions, and playStart() and playNextStep() time each shot. The text is a
 * head, one '@'-ended list for each kind of outcome, and the steps with a last '@'; writer and
 * readers must agree on order and widths.
 */
#include "Classes/Game/Record/ScreenRecordController.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Record/RecordText.h"
#include "Classes/Scene/MNorGameScene.h"
#include "engine/base/Scheduler.h"

using namespace engine;

namespace {

constexpr char kListEnd = '@';
constexpr size_t kHeadLength = 7;
constexpr int kBrokenLevelType = -1;
constexpr const char* kShotTimer = "shot";

std::string digits(int value, size_t width) {
    return CoreFunc::convert10To62(value, static_cast<int>(width));
}

} // namespace

ScreenRecordController* ScreenRecordController::getInstance() {
    static auto* instance = new ScreenRecordController;
    return instance;
}

void ScreenRecordController::clearLists() {
    _steps.clear();
    // Only the values go; the playback positions are rewound by reset().
    for (Outcomes& outcomes : _outcomes)
        outcomes.values.clear();
}

void ScreenRecordController::levelStart(int levelType, int level) {
    _levelType = levelType;
    _level = level;
    _result = _extraShots = 0;
    _usesSwap = _usesAimLine = false;
    clearLists();
}

void ScreenRecordController::createStepData() {
    _steps.emplace_back(StepData::create());
}

void ScreenRecordController::setStepDataAimLineArray(const Vec2& start, const Vec2& end) {
    // Without an open step the call does nothing, and the same holds for the other step setters.
    if (!_steps.empty())
        _steps.back()->setAimLineArray(start, end);
}

void ScreenRecordController::setStepDataShootPoint(const Vec2& cell) {
    if (!_steps.empty())
        _steps.back()->setShootPoint(cell);
}

void ScreenRecordController::setStepDataShootBubbleArray(int index, int id) {
    if (!_steps.empty())
        _steps.back()->setShootBubbleArray(index, id);
}

void ScreenRecordController::stepDataEnd() {
    if (!_steps.empty())
        _steps.back()->shoot();
}

std::string ScreenRecordController::levelEnd(int result) {
    // Same order as in readHead(). Extra shots are capped so that they fit one digit: 70 is
    // written as 61.
    std::string text = digits(_levelType, 1) + digits(_level, 2) + digits(result, 1) + digits(_usesAimLine, 1) +
                       digits(_usesSwap, 1) + digits(std::min(_extraShots, kLargestRecordDigit), 1);
    for (const Outcomes& outcomes : _outcomes) {
        for (const int value : outcomes.values)
            text += digits(value, outcomes.width);
        text += kListEnd;
    }
    // The last step is left out: of three steps, two are written. Adding 1 to i, instead of
    // subtracting 1 from the unsigned size, keeps an empty list from wrapping round.
    for (size_t i = 0; i + 1 < _steps.size(); ++i)
        text += _steps[i]->toString();
    return text + kListEnd;
}

bool ScreenRecordController::parseScreenRecordData(const std::string& text) {
    if (text.empty())
        return false;
    clearLists();
    RecordReader reader(text);
    // The order matters, as each part starts where the one before it stopped reading.
    if (readHead(reader) && readOutcomes(reader) && readSteps(reader))
        return true;
    // The lists may be half filled by now, so the type marks the record as unusable.
    _levelType = kBrokenLevelType;
    return false;
}

int ScreenRecordController::parseScreenRecordDataWithErrorMode(const std::string& text, int levelType) {
    if (text.empty())
        return kEmptyText;
    clearLists();
    // Reads through a temporary reader, so parseScreenRecordData() still starts at the first
    // character. On a mismatch the lists are already empty and _levelType holds the text's type.
    _levelType = RecordReader(text).number(1);
    if (_levelType != levelType)
        return kOtherLevelType;
    return parseScreenRecordData(text) ? kParsed : kBrokenText;
}

bool ScreenRecordController::readHead(RecordReader& reader) {
    // Checked up front because take() hands out a shorter field when the text runs out.
    if (reader.remaining() < kHeadLength)
        return false;
    _levelType = reader.number(1);
    _level = reader.number(2);
    _result = reader.number(1);
    _usesAimLine = reader.number(1) == 1;
    _usesSwap = reader.number(1) == 1;
    _extraShots = reader.number(1);
    return true;
}

bool ScreenRecordController::readOutcomes(RecordReader& reader) {
    for (Outcomes& outcomes : _outcomes) {
        // skip() also consumes the mark, which leaves the reader at the next list. A text that
        // ends without the mark fails the length check below.
        while (!reader.skip(kListEnd)) {
            if (reader.remaining() < outcomes.width)
                return false;
            outcomes.values.push_back(reader.number(outcomes.width));
        }
    }
    return true;
}

bool ScreenRecordController::readSteps(RecordReader& reader) {
    // Whole steps plus the closing mark must remain: three steps leave three times the step length
    // plus 1, hence a remainder of 1.
    if (reader.remaining() % StepData::kTextLength != 1)
        return false;
    while (!reader.skip(kListEnd)) {
        StepData* step = StepData::createForData(reader.take(StepData::kTextLength));
        if (!step)
            return false;
        _steps.emplace_back(step);
    }
    return true;
}

void ScreenRecordController::reset() {
    // A shot still waiting would otherwise go off in the rewound playback.
    Scheduler::getInstance()->unschedule(this, kShotTimer);
    _stepPosition = 0;
    for (Outcomes& outcomes : _outcomes)
        outcomes.position = 0;
}

StepData* ScreenRecordController::currentStep() const {
    return hasCurrentStep() ? _steps[_stepPosition].get() : nullptr;
}

void ScreenRecordController::playStart() {
    // Past the last step there is nothing to schedule, and so the chain of shots ends.
    if (const StepData* step = currentStep())
        shootAfter(static_cast<float>(step->getShootTimeSce()));
}

void ScreenRecordController::playNextStep() {
    ++_stepPosition;
    playStart();
}

void ScreenRecordController::shootAfter(float seconds) {
    Scheduler::getInstance()->schedule(
        this, kShotTimer, [this](float) { shootBubble(); }, Timing::once(seconds));
}

void ScreenRecordController::shootBubble() {
    MShooterLayer* launcher = stage::launcher();
    // The launcher or the playback may be gone by the time the timer fires; returning here sets no
    // new timer.
    if (!launcher || !isPlayingBack() || !hasCurrentStep())
        return;
    // Recorded times are whole seconds of processor time, mostly far less than the player waited. A shot refused now
    // would end the playback, and whoever watches it wants to see each turn to its end.
    if (!launcher->canShoot() || !stage::scene()->getAgenda().isEmpty() || !MBubbleMng::getInstance()->isMoveFinish())
        return shootAfter(0);
    // There is no real touch in a playback, hence the null.
    launcher->onTouchEnded(nullptr);
}

// Past the last step this gives kNoBubble, and the three getters below give a default Vec2, so a
// caller need not check for a step first.
int ScreenRecordController::getStepDataShootBubbleId(int index) const {
    return hasCurrentStep() ? currentStep()->getShootBubble(index) : StepData::kNoBubble;
}

Vec2 ScreenRecordController::getStepDataAimLineStartPoint() const {
    return hasCurrentStep() ? currentStep()->getAimLineStartPoint() : Vec2();
}

Vec2 ScreenRecordController::getStepDataAimLineEndPoint() const {
    return hasCurrentStep() ? currentStep()->getAimLineEndPoint() : Vec2();
}

Vec2 ScreenRecordController::getStepDataShootPoint() const {
    return hasCurrentStep() ? currentStep()->getShootPoint() : Vec2();
}

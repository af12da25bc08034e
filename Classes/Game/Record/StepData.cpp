/*
 * Measures one shot and converts it to and from a fixed text of 17 base-62 digits. A recorded step
 * starts its clock in `init()`, is filled by the setters, stopped by `shoot` and written by
 * `toString`; a replayed one is filled from the text at once. Both directions must keep the same
 * order and widths: time 1, bubbles 3, line start 3 + 3, line end 2 + 2, cell 1 + 2.
 */
#include "Classes/Game/Record/StepData.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/Record/RecordText.h"
#include "engine/base/Clock.h"

using namespace engine;

namespace {

constexpr int kLoadedBubbles = 3;
constexpr int kNoBubbleCode = 60;
constexpr int kFirstPowerCode = 11;
// The order belongs to the record format: the ids take the codes 11 to 16 by position, so moving
// one changes what existing texts mean.
constexpr std::array<int, 6> kPowerIds = {BubbleId::Fire,       BubbleId::Rainbow, BubbleId::Bomb,
                                          BubbleId::Earthquake, BubbleId::Snake,   BubbleId::Bomb2};

/// A coordinate is written as (value - offset) * steps, in `width` digits.
struct Coordinate {
    double offset;
    double steps;
    int width;

    std::string write(float value) const {
        return CoreFunc::convert10To62(static_cast<int>(std::lround((value - offset) * steps)), width);
    }
    float read(RecordReader& reader) const { return static_cast<float>(reader.number(width) / steps + offset); }
};

// Three digits hold 0 to 238327, so the start can lie from 295 to 533.327 in thousandths: 320.5 is
// written as 25500. The end keeps whole points only.
constexpr Coordinate kStartX{295, 1000, 3};
constexpr Coordinate kStartY{215, 1000, 3};
constexpr Coordinate kEndX{-150, 1, 2};
constexpr Coordinate kEndY{0, 1, 2};

constexpr int kLastColumn = 11;
constexpr int kLastRow = 500;

int64_t processorSeconds() {
    return Clock::processorTicks() / Clock::kProcessorTicksPerSecond;
}

} // namespace

StepData* StepData::create() {
    return engine::create<StepData>();
}

StepData* StepData::createForData(std::string_view text) {
    return engine::create<StepData>(text);
}

bool StepData::init() {
    _createdAt = processorSeconds();
    return true;
}

bool StepData::init(std::string_view text) {
    if (text.size() != kTextLength)
        return false;
    RecordReader reader(text);
    _shootTime = reader.number(1);
    for (int position = 0; position < kLoadedBubbles; ++position) {
        if (const int code = reader.number(1); code != kNoBubbleCode)
            _bubbleIds.push_back(getBubbleIdForPackId(code));
    }
    // Braces evaluate their parts from left to right, which reads x before y; the arguments of a
    // plain function call have no such fixed order.
    _aimStart = {kStartX.read(reader), kStartY.read(reader)};
    _aimEnd = {kEndX.read(reader), kEndY.read(reader)};
    _cell = {reader.number(1), reader.number(2)};
    return _cell.x >= 0 && _cell.x <= kLastColumn && _cell.y >= 0 && _cell.y <= kLastRow;
}

std::string StepData::toString() {
    // A shot within the first second counts as 1, and the limited time stays in the step.
    _shootTime = std::clamp<int64_t>(_shootTime, 1, kLargestRecordDigit);
    std::string text = CoreFunc::convert10To62(static_cast<int>(_shootTime), 1);
    for (int position = 0; position < kLoadedBubbles; ++position) {
        const int id = getShootBubble(position);
        text += CoreFunc::convert10To62(id == kNoBubble ? kNoBubbleCode : getPackIdForBubbleId(id), 1);
    }
    text += kStartX.write(_aimStart.x) + kStartY.write(_aimStart.y) + kEndX.write(_aimEnd.x) + kEndY.write(_aimEnd.y);
    return text + CoreFunc::convert10To62(static_cast<int>(_cell.x), 1) +
           CoreFunc::convert10To62(static_cast<int>(_cell.y), 2);
}

// An id that is not in the table is its own code. It must therefore keep clear of 11 to 16, which
// read back as power bubbles, and of 60, which reads back as no bubble.
int StepData::getPackIdForBubbleId(int id) {
    const auto found = std::ranges::find(kPowerIds, id);
    return found == kPowerIds.end() ? id : kFirstPowerCode + static_cast<int>(found - kPowerIds.begin());
}

int StepData::getBubbleIdForPackId(int packId) {
    const int index = packId - kFirstPowerCode;
    return index >= 0 && index < std::ssize(kPowerIds) ? kPowerIds[index] : packId;
}

void StepData::shoot() {
    _shootTime = std::abs(processorSeconds() - _createdAt);
}

void StepData::setShootBubbleArray(int index, int id) {
    // Inserts rather than overwrites: 7 set at index 0 of {5} gives {7, 5}. An index beyond the
    // end appends.
    _bubbleIds.insert(_bubbleIds.begin() + std::clamp<ptrdiff_t>(index, 0, std::ssize(_bubbleIds)), id);
}

int StepData::getShootBubble(int index) const {
    return index >= 0 && index < std::ssize(_bubbleIds) ? _bubbleIds[index] : kNoBubble;
}

void StepData::setAimLineArray(const Vec2& start, const Vec2& end) {
    _aimStart = start;
    _aimEnd = end;
}

/*
 * Checks the text form of a recorded level in both directions, and how the reader treats damaged
 * texts. One sample text ties the tests together: the first writes it call by call, the second
 * reads the same values back, and the others break or mutate it. The recorder is a singleton that
 * keeps its state between calls, so each level has to be started, or a text parsed, before values
 * are taken from it.
 */
#include "Classes/Game/Record/ScreenRecordController.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

const std::string kTwoShots = "00C101325@@102@0P@3@43B56VE3tw8sBI509z2yy00000000IKA0N@";

ScreenRecordController& recorder() {
    return *ScreenRecordController::getInstance();
}

// Records one shot into the step that is already open, then opens the next one. The caller must
// therefore have created the first step. The clock moves before the step ends, so that the seconds
// count towards this shot.
void shoot(int seconds, std::vector<int> ids, Vec2 start, Vec2 end, Vec2 cell) {
    Clock::advance(seconds);
    recorder().setStepDataAimLineArray(start, end);
    recorder().setStepDataShootPoint(cell);
    for (int position = 0; const int id : ids)
        recorder().setStepDataShootBubbleArray(position++, id);
    recorder().stepDataEnd();
    recorder().createStepData();
}

} // namespace

TEST(RecordText, WritesALevel) {
    support::freshStage();
    recorder().levelStart(0, 12);
    recorder().setIsUseSwopBubble(true);
    recorder().setAddShootBubbleNum(3);
    recorder().createStepData();
    recorder().setRandomNormalColorId(2);
    recorder().setRandomNormalColorId(5);
    for (const int outcome : {1, 0, 2})
        recorder().setEarthquakeNum(outcome);
    recorder().setCreateBubbleIdx(25);
    recorder().setCreateBubbleId(3);
    shoot(4, {3, 109, 5}, {320, 230}, {400, 700}, {5, 9});
    // Leaves the ranges on purpose: the reader gets the start back as (295, 215) and the end's x
    // as -150. With one id given, the other positions read as -1.
    shoot(75, {2}, {290.4, 214}, {-200.6, 1136}, {10, 23});
    EXPECT_EQ(recorder().levelEnd(ScreenRecordController::kWon), kTwoShots);

    // Uses the same recorder again; nothing of the first level may appear in the new text. The
    // step that was created but never ended leaves no trace either.
    recorder().levelStart(1, 62);
    recorder().setIsUseAimLine(true);
    recorder().setAddShootBubbleNum(100);
    recorder().createStepData();
    EXPECT_EQ(recorder().levelEnd(ScreenRecordController::kQuit), "110310z@@@@@@");
}

TEST(RecordText, ReadsALevel) {
    ASSERT_TRUE(recorder().parseScreenRecordData(kTwoShots));
    EXPECT_TRUE(recorder().isUseSwopBubble());
    EXPECT_FALSE(recorder().isUseAimLine());
    EXPECT_EQ(recorder().getAddShootBubbleNum(), 3);
    // The colours come back in the order in which they were recorded; when the two are used up,
    // the answer is 0.
    for (const int colour : {2, 5, 0, 0})
        EXPECT_EQ(recorder().getRandomNormalColorId(), colour);
    EXPECT_EQ(recorder().getCreateBubbleIdx(), 25);
    EXPECT_EQ(recorder().getStepDataShootBubbleId(1), 109);
    EXPECT_EQ(recorder().getStepDataAimLineStartPoint(), Vec2(320, 230));
    EXPECT_EQ(recorder().getStepDataAimLineEndPoint(), Vec2(400, 700));
    EXPECT_EQ(recorder().getStepDataShootPoint(), Vec2(5, 9));
    EXPECT_TRUE(recorder().isNextStep());

    recorder().playNextStep();
    EXPECT_EQ(recorder().getStepDataShootBubbleId(1), -1);
    EXPECT_EQ(recorder().getStepDataAimLineStartPoint(), Vec2(295, 215));
    EXPECT_EQ(recorder().getStepDataAimLineEndPoint(), Vec2(-150, 1136));
    EXPECT_FALSE(recorder().isNextStep());

    // Rewinds both cursors, that of the colours and that of the steps, without parsing again.
    recorder().reset();
    EXPECT_EQ(recorder().getRandomNormalColorId(), 2);
    EXPECT_EQ(recorder().getStepDataShootBubbleId(0), 3);
}

TEST(RecordText, RejectsBrokenTexts) {
    // Five closed lists and nothing after them. A text needs whole steps of 17 characters and then
    // an end mark.
    const std::string head = "00C1013@@@@@";
    for (const std::string& text : {
             std::string("00C1"), std::string("00C101325@@1"), std::string("00C1013@@@0"), head,
             head + "43B56VE3tw8sBI50@",   // a step of 16
             head + "43B56VE3tw8sBI5090@", // of 18
             head + "43B56VE3tw8sBIC09@",  // column 12
             head + "43B56VE3tw8sBI585@",  // row 501
             head + "43B56VE3tw8sBI5090",  // no end mark
         }) {
        // Gives the recorder a valid level type first, so that the -1 below must come from the
        // failed parse.
        recorder().levelStart(0, 1);
        EXPECT_FALSE(recorder().parseScreenRecordData(text)) << text;
        EXPECT_EQ(recorder().getLevelType(), -1) << text;
    }
    EXPECT_EQ(recorder().parseScreenRecordDataWithErrorMode("", 0), 0);
    // The same good text gives 6 with 0 and 2 with 1, so the second argument takes part in the
    // verdict.
    EXPECT_EQ(recorder().parseScreenRecordDataWithErrorMode(kTwoShots, 1), 2);
    EXPECT_EQ(recorder().parseScreenRecordDataWithErrorMode(head, 0), 5);
    EXPECT_EQ(recorder().parseScreenRecordDataWithErrorMode(kTwoShots, 0), 6);
}

TEST(RecordText, BearsMutations) {
    // The fixed seed makes a failing round repeatable.
    Random chance(3);
    for (int round = support::longRun(2000, 200000); round > 0; --round) {
        // One round in four may cut the text short. At least one character stays, because the
        // changes below need a position to pick.
        std::string text = kTwoShots.substr(0, chance.below(4) == 0 ? chance.between(1, 55) : 55);
        for (int change = chance.between(1, 3); change > 0; --change)
            text[chance.below(static_cast<int>(text.size()))] =
                static_cast<char>(chance.below(3) ? chance.below(256) : '@');
        if (recorder().parseScreenRecordData(text)) {
            // A mutated text may still be accepted, but then its first cell must lie within column
            // 11 and row 500, the limits from the test above.
            const Vec2 cell = recorder().getStepDataShootPoint();
            ASSERT_TRUE(Rect(0, 0, 11, 500).contains(cell)) << text;
        }
        // Done in each round, so that autoreleased objects do not pile up over a long run.
        drainAutoreleasePool();
    }
}

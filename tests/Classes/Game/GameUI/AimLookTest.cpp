/*
 * Checks the look of aiming: the dotted lines, the broad bands of the super line and the poses of
 * the costume. The lines are given hand-made paths and a time step, and the positions of their
 * visible dots are compared with worked-out points. The bands are counted among the line's
 * children and in the renderer's statistics. The costume is driven by the number of shots left and
 * by how long its aiming pose has run.
 */
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/CosPlayRole.h"
#include "Classes/Game/GameUI/Shooter/MEFXAimLine.h"
#include "Classes/Game/GameUI/Shooter/MoveAimLine.h"
#include "Classes/Game/GameUI/Shooter/MoveSuperLine.h"
#include "Classes/Game/Model/GameModel.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "tests/support/Classes/RunningGame.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;
using testing::SizeIs;

namespace {

class AimLook : public RunningGame {
protected:
    // Keeps the order of the children and leaves out hidden dots. Rounding to whole units lets the
    // points be compared exactly.
    static std::vector<Vec2> dotsOf(const Node* line) {
        std::vector<Vec2> shown;
        for (const Node* dot : line->getChildren()) {
            if (dot->isShown())
                shown.emplace_back(std::round(dot->getPositionX()), std::round(dot->getPositionY()));
        }
        return shown;
    }
};

} // namespace

TEST_F(AimLook, DotsKeepTheirSpacingRoundCornersAndFlow) {
    MoveAimLine* line = MoveAimLine::create(MoveAimLine::frameNameFor(139), 2);
    // The last point appears twice, so the path ends in a segment without length that must not
    // disturb the spacing.
    const std::vector<Vec2> path = {{0, 0}, {100, 0}, {100, 55}, {100, 55}};
    line->updateAimLine(path, 0);
    // Dots lie 30 apart along the whole path, not per segment: the fifth, at 120, is 20 past the
    // corner at 100, and the sixth, at 150, is 50 past it. The path is 155 long, so there is no
    // seventh.
    EXPECT_THAT(dotsOf(line),
                ElementsAre(Vec2(0, 0), Vec2(30, 0), Vec2(60, 0), Vec2(90, 0), Vec2(100, 20), Vec2(100, 50)));
    // A quarter of a second moves each dot by 15. The next quarter completes 30, one full spacing,
    // so the pattern looks as it did at the start.
    line->updateAimLine(path, 0.25f);
    EXPECT_THAT(dotsOf(line), ElementsAre(Vec2(15, 0), Vec2(45, 0), Vec2(75, 0), Vec2(100, 5), Vec2(100, 35)));
    line->updateAimLine(path, 0.25f);
    EXPECT_EQ(dotsOf(line).front(), Vec2(0, 0));
    // An empty path has to hide the dots of the path before.
    line->updateAimLine({}, 0);
    EXPECT_THAT(dotsOf(line), SizeIs(0));
}

TEST_F(AimLook, CreepingDotsSkipASegmentTooShortForOne) {
    MEFXAimLine* line = MEFXAimLine::Layer();
    const std::vector<Vec2> path = {{0, 0}, {80, 0}, {80, 20}, {80, 70}};
    line->updateAimLine(path, 0.25f);
    // Adds no time, so the dots are read as they stand after a quarter of a second in all.
    line->updateAimLine(path, 0);
    // In the first segment the dots are 40 apart. The segment from (80, 0) to (80, 20) gets none,
    // and the next dot lies 8 into the last segment.
    EXPECT_THAT(dotsOf(line), ElementsAre(Vec2(20, 0), Vec2(60, 0), Vec2(80, 28), Vec2(0, 0)));
}

TEST_F(AimLook, BandsAreDrawnForTheFirstTwoSegments) {
    auto* line = create<MoveSuperLine>();
    Director::getInstance()->getRunningScene()->addChild(line);
    const auto bandsShown = [line] {
        // The line's first four children are its bands, two for each segment; span::first needs at
        // least four children to exist.
        return std::ranges::count_if(std::span(line->getChildren()).first(4), &Node::isVisible);
    };
    // Three segments are given, but only the first two have bands, which makes four.
    line->setLinePosition(std::vector<Vec2>{{320, 230}, {609, 500}, {29, 1000}, {200, 1100}}, 3);
    EXPECT_EQ(bandsShown(), 4);
    tick();
    // The product is 384, and the test asks for at least that many vertices, so the bands are
    // really drawn and not just marked visible.
    EXPECT_GT(Director::getInstance()->getRenderer().getStatistics().vertices, 4u * 24 * 4 - 1);
    // A path of one segment must also hide the second pair left from the call before.
    line->playLineGrowAnim(std::vector<Vec2>{{320, 230}, {320, 900}}, 110, 0.5f);
    runFor(1);
    EXPECT_EQ(bandsShown(), 2);
}

TEST_F(AimLook, TheCostumeEndsItsAimingPoseByHowFarItCame) {
    launch();
    goToMap();
    CosPlayRole* costume = CosPlayRole::LoadFromSBXI(1, CosPlayRole::kNormal);
    ASSERT_TRUE(costume);
    Director::getInstance()->getRunningScene()->addChild(costume);

    // Here the aiming pose is cut off as soon as it starts, so the costume goes straight to a
    // resting pose: nervous with 7 shots left, normal with 11 and also with none.
    for (const auto& [shots, after] : {std::pair{7, "nervous"}, {11, "normal"}, {0, "normal"}}) {
        screen::game()->setStepNum(shots);
        costume->playSbxAnim("shoot");
        costume->playShootEnd();
        EXPECT_TRUE(screen::isPlaying(costume, after)) << shots;
    }

    costume->playSbxAnim("shoot");
    // Once the aiming pose has run to its end, it is answered by shootEnd, and only then comes a
    // resting pose. The extra tenth of a second carries the test past the end of each animation.
    runFor(costume->getAnimTime("shoot") + 0.1f);
    costume->playShootEnd();
    EXPECT_TRUE(screen::isPlaying(costume, "shootEnd"));
    runFor(costume->getAnimTime("shootEnd") + 0.1f);
    EXPECT_TRUE(screen::isPlaying(costume, "normal") || screen::isPlaying(costume, "normal1"));
}

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/AnimationController.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/base/Random.h"
#include "tests/support/Classes/TextBoard.h"

namespace {

/// Level texts that no editor would write: any kinds in any cells, overlapping, and then damaged.
class DamagedLevels : public support::TextBoard {
protected:
    int drawId() {
        const int ids[]{_random.below(3),           _random.below(3),          _random.below(100),
                        _random.between(100, 174),  _random.between(100, 174), _random.between(200, 210),
                        _random.between(1000, 1280)};
        return ids[_random.below(std::size(ids))];
    }

    std::string drawLevelText() {
        std::string text = "00AA0BB0K@@";
        for (int cell = 0; cell < 90; ++cell)
            text += CoreFunc::convert10To62(_random.between(11, 98), 2) + CoreFunc::convert10To62(drawId(), 2);
        // Past the header, so that the level keeps its cells; and no separator of levels.
        for (int damage = 0; damage < 3; ++damage)
            text[_random.between(11, text.size() - 1)] = "0129@^ -\xff"[_random.below(9)];
        return text.substr(0, text.size() - _random.below(8));
    }

    /// A free cell under a bubble or the ceiling.
    engine::Vec2 drawFreeCell() {
        engine::Vec2 cell{_random.below(10), 1};
        while (board().getBubbleWithGrid(cell))
            ++cell.y;
        return cell;
    }

    int drawShot() {
        const int blasts[]{101, 109, 110, 111, 112, 139, 151, 152, 161, 168, 170};
        return _random.below(5) == 0 ? blasts[_random.below(std::size(blasts))] : _random.below(3);
    }

    /// At rest, the screen shows the bubbles of the board and no others.
    static void expectSoundBoard() {
        int buddies = 0;
        for (const auto [index, bubble] : board().getBubbleMap()) {
            SCOPED_TRACE(testing::Message() << "id " << bubble->getID() << " in cell " << index);
            ASSERT_TRUE(bubble->getParent() && bubble->isVisible());
            ASSERT_FALSE(bubble->isExplode() || bubble->isWaitExplode());
            buddies += MBubble::holdsBuddy(bubble->getID());
        }
        for (engine::Node* node : stage::gameLayer()->getRotationLayer()->getChildren()) {
            const auto* bubble = dynamic_cast<MBubble*>(node);
            // One that never had a cell is the likeness of a bubble on its way to a far row.
            if (bubble && bubble->getCellIndex() >= 0) {
                EXPECT_TRUE(bubble->isOnGrid()) << "id " << bubble->getID() << " haunts " << bubble->getCellIndex();
            }
        }
        EXPECT_EQ(stage::gameLayer()->getDropLayer()->getChildrenCount(), 0);
        EXPECT_EQ(board().getNumOfBuddyBubbles(), buddies);
    }

    engine::Random _random{2024};
};

TEST_F(DamagedLevels, CanBePlayedWithoutWaitingForATurnsEffects) {
    for (int level = 0; level < support::longRun(8, 150); ++level) {
        const std::string text = drawLevelText();
        SCOPED_TRACE(text);
        loadText(text, Judged::No);
        for (int shot = 0; shot < 8; ++shot) {
            land(drawShot(), drawFreeCell());
            support::tick(_random.below(40));
        }
        ASSERT_NO_FATAL_FAILURE(settle());
        support::runFor(2);
        ASSERT_NO_FATAL_FAILURE(expectSoundBoard());
    }
}

} // namespace

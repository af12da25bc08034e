/*
 * Feeds short level texts to MMapData and checks the cells, targets, steps, queue and candidate
 * groups it reads from them, then how patches, packaged files and level sets replace one another.
 * LevelFiles puts the texts where the game looks for them. MMapData is one shared instance, and
 * getBubbles() also fills the queue of bubbles to shoot, so a level has to be read before its
 * queue is.
 */
#include "tests/support/Classes/LevelFiles.h"

#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "engine/files/FileUtils.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

class LevelText : public testing::Test {
protected:
    /// "index:id" of each cell below the ceiling.
    std::string cellsOf(int level) {
        std::string text;
        for (const BubbleRecord& cell : levels.getBubbles(level)) {
            // Ceiling cells are marked invalid. In the first test the level has 13 cells, of which
            // 0 to 10 are ceiling, so just 11 and 12 are listed.
            if (!cell.isInvalid)
                text += (text.empty() ? "" : " ") + std::to_string(cell.index) + ":" + std::to_string(cell.id);
        }
        return text;
    }

    std::vector<int> queue() {
        std::vector<int> ids;
        // Taking an id removes it, and a negative one means that the queue is empty. A second call
        // therefore finds nothing until getBubbles() fills the queue again.
        for (int id; (id = levels.getNextShootBubbleId()) >= 0;)
            ids.push_back(id);
        return ids;
    }

    support::LevelFiles files;
    MMapData& levels = *MMapData::getInstance();
};

TEST_F(LevelText, GivesTargetsStepsQueueAndCells) {
    files.repeat("30WH1^0K3@1l@@0B^0C1eXY\n", 6);
    EXPECT_EQ(cellsOf(0), "11:0 12:102");
    EXPECT_EQ(levels.getBubbles(0).size(), 13u);
    EXPECT_EQ(levels.getLevelType(), 3);
    EXPECT_THAT(levels.getTargetScores(0), ElementsAre(1000, 2001, 3844));
    EXPECT_EQ(levels.getStepsNum(0), 20);
    EXPECT_EQ(levels.getStepsNum(4), 30) << "the fifth level has thirty whatever it says";
    EXPECT_THAT(queue(), ElementsAre(3, 109));
    EXPECT_THAT(queue(), ElementsAre());
    levels.getBubbles(0);
    EXPECT_THAT(queue(), ElementsAre(3, 109));
}

TEST_F(LevelText, ADamagedTextGivesWhatCanBeReadOrSaysWhyNot) {
    struct Case {
        const char* text;
        const char* cells;
        int complaints;
    };
    // Damage at the end costs as little as possible: a last cell without its id is dropped and the
    // one before it stays, while an unreadable id becomes 0. The last text yields no cells, yet no
    // complaint either.
    for (const Case& c : {Case{"", "", 1}, Case{"0123", "", 1}, Case{"*05@7", "", 1}, Case{"*0@@0B010C", "11:1", 0},
                          Case{"*0zzzzzzzzzzzz@@0B!?", "11:0", 0}, Case{"1*@@0B01", "", 0}}) {
        files.repeat(c.text, 1);
        // A new capture for each case, made after the text is written, so that the count covers
        // this reading alone.
        const support::LogCapture log;
        EXPECT_EQ(cellsOf(0), c.cells) << c.text;
        EXPECT_EQ(log.countOf("Level 1 has no bubbles"), c.complaints) << c.text;
    }
    // Levels before the first or past the last give no cells instead of failing.
    for (const int level : {-1, 57, 99'900})
        EXPECT_EQ(cellsOf(level), "") << level;
}

TEST_F(LevelText, OnlyWhatIsDamagedInAPatchGivesWayToThePackagedFile) {
    auto* utils = engine::FileUtils::getInstance();
    const std::string package = utils->makeTemporaryFolder() + "/packaged_levels/";
    utils->createFolder(package);
    // This folder is searched after the one LevelFiles writes to, so a patch wins where both have
    // the file.
    utils->addSearchPath(package, false);
    std::string packaged;
    // The packaged cells have id 1 and the patched ones id 2, so the id tells which file a level
    // came from.
    for (int level = 0; level < 6; ++level)
        packaged += "&00K@@0B01=";
    utils->writeFile(package + "level1.txt", packaged);
    utils->writeFile(package + "levelType.txt", "&");

    files.write("levelType.txt", "\n");
    EXPECT_EQ(levels.getMaxLevel(), 6);

    struct Case {
        const char* patch;
        const char* cells;
    };
    // Unreadable leftovers after a whole cell, as in the second patch, do no harm. An unreadable
    // cell or missing steps, as in the third and fourth, bring back the packaged level, but for
    // that level alone.
    const Case cases[]{
        {"&00K@@0B02", "11:2"},  {"&00K@@0B02C~ ", "11:2"}, {"&00K@@0B!2", "11:1"},
        {"*0@@0B02", "11:1"},    {"*0@@0B02", "11:2"}, // The fifth has its thirty steps whatever it says.
        {"&00K@@0B020", "11:1"},                       // The end of the file is missing.
    };
    std::string patch;
    // The separator goes between levels and not after the last, so the sixth patch ends with the
    // file itself.
    for (const Case& c : cases)
        patch += (patch.empty() ? "" : "=") + std::string(c.patch);
    files.write("level1.txt", patch);
    for (int level = 0; const Case& c : cases) {
        EXPECT_EQ(cellsOf(level), c.cells) << "level " << level;
        // The level is raised here, in its last use of the round, because the check above still
        // needs it.
        EXPECT_TRUE(levels.isPlayable(level++));
    }
    // FileUtils is shared, so without this line later tests would find the packaged levels too.
    utils->removeSearchPath(package);
}

TEST_F(LevelText, ALevelSetReplacesTheLevelsThatItHas) {
    files.repeat("*0@@0B01", 201);
    files.write("levelType.txt", "32b*" + std::string(188, '0') + "\n");
    std::string second;
    // The set's one level file covers levels 100 to 149, with id 2 in place of the 1 that all
    // levels of the first set have.
    for (int level = 100; level < 150; ++level)
        second += "*0@@0B02=";
    files.write("2level2.txt", second);
    files.write("2levelType.txt", "3" + std::string(149, '1'));
    EXPECT_EQ(levels.getMaxLevel(), 201);
    EXPECT_EQ(levels.getMapLevelType(0), 0) << "boxes are shown only in other sets";
    EXPECT_EQ(levels.getMapLevelType(4), 1);

    MapLevelController::getInstance()->setGameLevelType(2);
    // Drops the texts already read. Otherwise levels from the first set could still be served
    // after the switch.
    levels.unloadFiles();
    EXPECT_EQ(levels.getMapLevelType(0), 3);
    EXPECT_EQ(cellsOf(99), "11:1") << "the set has no first file";
    EXPECT_EQ(cellsOf(149), "11:2");
    EXPECT_EQ(cellsOf(150), "11:1") << "beyond the set";
    // Asked once more after a level that came from the first set, it has to come from the chosen
    // set again.
    EXPECT_EQ(cellsOf(100), "11:2");
}

TEST_F(LevelText, AGroupTableYieldsOneWeightedCandidateAGroup) {
    // Group 10 offers candidate 1 with weight 0 and candidate 2 with weight 5, and group 11 offers
    // just candidate 3. That leaves a single possible outcome in each, so the checks do not depend
    // on chance.
    files.repeat("*0"
                 "0A"
                 "0100"
                 "0205"
                 "@"
                 "0B"
                 "0301"
                 "@@rest",
                 1);
    EXPECT_EQ(levels.getCandidateGroup(0), 28);
    EXPECT_THAT(levels.bigIdToIds(10), ElementsAre(1, 2));
    EXPECT_EQ(levels.getChosenCandidate(10), 2);
    EXPECT_EQ(levels.getChosenCandidate(11), 3);
}

} // namespace

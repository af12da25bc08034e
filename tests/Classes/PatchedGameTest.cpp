/*
 * Lets a local update server hand patches and values to the running game and checks that they take
 * effect, can be withdrawn and cannot leave the game unplayable. The fixture routes the network to
 * that server and names it as the update host. A test publishes something, sends the player away
 * and back so that the game asks again, and then reads levels, pictures, rules and values. The
 * second group breaks files of one kind at a time and expects the packaged ones to step in.
 */
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/GameApplication.h"
#include "desktop/server/Server.h"
#include "desktop/server/Updates.h"
#include "engine/base/Clock.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/text/Label.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdRule.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "tests/support/Classes/RunningGame.h"
#include "tests/support/gorvan_sdk/Phone.h"
#include "tools/level/LevelCompiler.h"

#include <gmock/gmock.h>

using namespace engine;
using standin::Updates;

namespace {

// One group with an empty condition, whose rule set stops the preloading of videos; the packaged
// rules do not stop it.
constexpr char kRulesWithoutVideos[] =
    R"({"version": "2", "groups": [{"name": "calm", "ruleSets": ["quiet"], "condition": {}}],
    "ruleSet": {"quiet": {"StopPreload": {"adShowType": ["VIDEO"]}}}})";

struct PatchedGame : support::RunningGame {
    FileUtils& files = *FileUtils::getInstance();
    Updates& updates = *Updates::getInstance();

    PatchedGame() {
        standin::Server::getInstance()->takeOverNetwork();
        support::Phone::configure("hot_update", "host", standin::Server::getInstance()->address());
    }

    /// The player returns after long enough for the game to ask again.
    void comeBack() {
        // The clock moves while the game is in the background, so the return looks like one after
        // a long absence. The final half second gives the requests and their answers time to run.
        app->applicationDidEnterBackground();
        Clock::advance(1200);
        app->applicationWillEnterForeground();
        app->applicationDidBecomeActive();
        support::runFor(0.5f);
    }

    // Entering the level anew is what makes the game read its file again, so the result shows
    // whichever version is in force.
    int stepsOfLevel(int number) {
        enterLevel(number);
        return GameModelController::getInstance()->getLevelBubbleSum();
    }
};

/// Which of the packaged files a patch breaks.
struct BrokenPatch : PatchedGame, testing::WithParamInterface<const char*> {};

} // namespace

TEST_F(PatchedGame, APatchChangesPictureLevelRulesAndValuesUntilItIsTakenBack) {
    const auto logoSize = [] { return Sprite::create("start_logo.png")->getContentSize(); };
    const auto videosAreStopped = [] { return ad::AdRule::getInstance()->stopPreload(ad::AdShowType::Video); };
    // The packaged values are noted first, to be compared again after the patch has been
    // withdrawn.
    const int steps = stepsOfLevel(1);
    support::runFor(0.5f);
    const Size logo = logoSize();
    ASSERT_FALSE(videosAreStopped());

    // Replaces only the text before the first '=', which is the record of level 1; the records
    // after it stay as they are.
    std::string levels = files.readText("level1.txt");
    levels.replace(0, levels.find('='), tools::compileLevel("steps 77\nstars 100 200\n1 1 1 1 1 1 1 1 1 1 1\n"));
    updates.publishPatch("event", 1,
                         {{"start_logo.png", files.readText("blank.png")},
                          {"level1.txt", levels},
                          {"ad_rule.json", kRulesWithoutVideos}});
    updates.publishValues("luck", {{"OPEN_NORMAL_BOX", "int", "5"}});
    comeBack();
    // Levels count from 0 here, so index 0 is level 1, which is still open from before the patch.
    EXPECT_EQ(MMapData::getInstance()->getStepsNum(0), steps) << "the level that is being played stays as it is";
    EXPECT_EQ(stepsOfLevel(1), 77);
    EXPECT_EQ(logoSize(), Sprite::create("blank.png")->getContentSize());
    EXPECT_TRUE(videosAreStopped());
    EXPECT_EQ(GamePowerLuckController::getInstance()->getOpenBoxTime(), 5);

    // Withdrawing takes effect only at the next return, when the game asks the server again.
    updates.withdrawPatch("event");
    comeBack();
    EXPECT_EQ(stepsOfLevel(1), steps);
    EXPECT_EQ(logoSize(), logo);
    EXPECT_FALSE(videosAreStopped());
}

TEST_P(BrokenPatch, GivesWayToThePackagedFilesUntilTheNextIsFetched) {
    Updates::Files broken;
    for (const char* folder : {"assets/", "assets/fonts/", "assets/Trovik_BT/"}) {
        for (const std::string& path : files.listFolder(folder)) {
            // Paths are listed with the packaged root, but the game asks for files without it, so
            // it is cut off to make the patch's names match.
            const std::string name = path.substr(FileUtils::kPackagedRoot.size());
            // MatchesRegex must match the whole name: "level.*txt" takes level1.txt but no file in
            // a subfolder. The first 40 bytes are kept so that a file still begins as its format
            // should, and then turns into rubbish.
            if (testing::Value(name, testing::MatchesRegex(GetParam())))
                broken[name] = files.readText(name).substr(0, 40) + "\xFF\xFF\xFF\xFF broken";
        }
    }
    // A pattern that matched no file would let the test pass without having broken anything.
    ASSERT_FALSE(broken.empty());
    updates.publishPatch("bad", 1, broken, Updates::Packing::Zipped);
    // The patch is in place before the game reads its first file, as at every start after the one that fetched it.
    // The save spaces come first, or they would move it away.
    DataSave::getInstance();
    auto* hotUpdate = QZHotUpdate::HotUpdateController::getInstance();
    support::runFor(0.5f);

    launch();
    // Shows that the broken contents really are what the game reads, and not the packaged ones.
    ASSERT_EQ(files.readText(broken.begin()->first), broken.begin()->second);
    enterLevel(2);
    support::skip(6, 0.1f);
    const GameModel* game = GameModelController::getInstance()->getGameModel();
    const int steps = game->getStepNum();
    // The tap fires a shot, and the step it costs proves that the level can be played.
    support::tap(Vec2{300, 700});
    support::skip(2, 0.05f);
    EXPECT_EQ(game->getStepNum(), steps - 1);
    EXPECT_GT(create<Label>("Level 2", "fonts/title.font")->getContentSize().width, 0);

    // Version 2 contains none of the broken names, so once it has replaced version 1 those files
    // come from the package again.
    updates.publishPatch("bad", 2, {{"mended", "yes"}});
    comeBack();
    EXPECT_EQ(hotUpdate->getCurrentHotUpdatePatchInfo(), "bad:2");
    EXPECT_NE(files.readText(broken.begin()->first), broken.begin()->second);
}

// Each pattern is a run of its own, ranging from a single scene file to all files of a kind.
INSTANTIATE_TEST_SUITE_P(Files, BrokenPatch,
                         testing::Values("LOADING.nimbrel", "(Main|MHome|MLevel)Layer.nimbrel", "(Map|Life).*nimbrel",
                                         ".*nimbrel", "level.*txt", ".*png", ".*plist", "ad.*json", ".*json",
                                         ".*(font|tf)", ".*(material|vert|frag|sh|gray.txt)", ".*(rb|xml)"));

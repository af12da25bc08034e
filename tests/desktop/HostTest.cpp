/*
 * Pins down how the desktop host reads its command line, fits the world into a window, paces its
 * frames and guards its data folder. The first three tests compare plain functions with worked
 * values. The last one starts a whole game in a child process, because the lock it checks is meant
 * to keep two processes apart.
 */
#include "desktop/App.h"
#include "desktop/FolderLock.h"
#include "desktop/FramePace.h"
#include "desktop/Letterbox.h"
#include "desktop/Options.h"
#include "engine/files/FileUtils.h"

#include <gmock/gmock.h>

using namespace desktop;
using namespace engine;
using Line = std::vector<std::string>;

TEST(Options, AreReadOrRefusedWithWhatIsWrong) {
    const auto options = Options::parse(Line{"--no-game", "--size", "720x1600", "--seed", "7", "--language", "de"});
    EXPECT_EQ(options.displaySize, Size(720, 1600));
    EXPECT_EQ(options.seed, 7u);
    EXPECT_EQ(options.language, "de");
    EXPECT_FALSE(options.startsGame);
    // The height is kept and the width cut to three quarters of it: 1080 * 3 / 4 = 810.
    EXPECT_EQ(Options::parse(Line{"--size", "1920x1080"}).displaySize, Size(810, 1080)) << "wider than any layout";

    const std::pair<Line, const char*> refused[] = {
        {{"--fast"}, "unknown option --fast; the options are:\n  --"},
        {{"--data"}, "--data needs its DIR"},
        {{"--seed", "1st"}, "\"1st\" is not a whole number"},
        {{"--size", "640"}, "not a size"},
        {{"--size", "0x100"}, "not a size"},
    };
    for (const auto& [line, reason] : refused)
        EXPECT_THAT([&] { Options::parse(line); },
                    testing::ThrowsMessage<std::invalid_argument>(testing::HasSubstr(reason)));
}

TEST(Letterbox, KeepsTheShapeAndFindsTheWorldPointUnderTheMouse) {
    const Size world(640, 1136);
    // The smaller of 1000 / 640 and 568 / 1136 is the scale, here 0.5. That gives a picture of
    // 320x568, and (1000 - 320) / 2 = 340 is left on either side.
    EXPECT_EQ(letterbox({1000, 568}, world), Rect(340, 0, 320, 568));
    EXPECT_EQ(letterbox({320, 1000}, world), Rect(0, 216, 320, 568));
    // Window y runs down and world y runs up, so the picture's top left corner is world (0, 1136).
    EXPECT_EQ(toWorld({340, 0}, {1000, 568}, world), Vec2(0, 1136));
    EXPECT_EQ(toWorld({160, 784}, {320, 1000}, world), Vec2(320, 0));
    // Points in the bars are not clamped to the world: 100 lies left of 340 and gives a negative
    // x.
    EXPECT_LT(toWorld({100, 300}, {1000, 568}, world).x, 0);
}

TEST(FramePace, IsWholeRefreshesOfTheDisplayAtMostTheGamesInterval) {
    // On 144 Hz two refreshes make 72 frames a second; three would make 48 and exceed the
    // interval. A 59 Hz display still counts as 60, while at 50 Hz or an unknown rate of 0 the
    // wanted pace stays.
    const std::tuple<float, int, float> cases[] = {
        {60, 60, 60},  {60, 59, 59},    {60, 75, 75}, {60, 90, 90}, {60, 144, 72},
        {60, 240, 60}, {30, 75, 37.5f}, {60, 50, 60}, {60, 0, 60},
    };
    for (const auto& [wanted, refreshRate, expected] : cases)
        EXPECT_FLOAT_EQ(1 / frameSeconds(1 / wanted, refreshRate), expected) << refreshRate;
}

TEST(DataFolderDeathTest, ASecondGameOnItIsRefusedUntilTheFirstHasEnded) {
    const Options options{.dataFolder = FileUtils::getInstance()->makeTemporaryFolder()};
    const auto startAnotherGame = [&] {
        try {
            App(options, App::Mode::Scripted);
        } catch (const std::runtime_error& refusal) {
            // EXPECT_EXIT matches its text against the child's stderr, so the reason has to be
            // printed there.
            std::fputs(refusal.what(), stderr);
            std::_Exit(EXIT_FAILURE);
        }
        std::_Exit(EXIT_SUCCESS);
    };
    // The first child's hold on the folder ends with its process, so the parent can take the lock
    // on the next line.
    EXPECT_EXIT(startAnotherGame(), testing::ExitedWithCode(EXIT_SUCCESS), "");
    lockDataFolder(options.dataFolder);
    EXPECT_EXIT(startAnotherGame(), testing::ExitedWithCode(EXIT_FAILURE), "another game is running");
}

/*
 * Moves the running game straight to a chosen state by writing to its singletons, then lets frames
 * pass until the scenes have followed. Entering a level checks the number, returns to the map,
 * lays a grid over the level's file if there is one, and starts a new game model. Marking levels
 * as won changes the player data without a frame. Callers count levels from 1, the code below that
 * from 0.
 */
#include "desktop/player/Shortcuts.h"

#include "Classes/Game/Guide/GuideLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "engine/base/Clock.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "tools/level/LevelCompiler.h"

#include <stdexcept>

using namespace engine;

namespace desktop {
namespace {

constexpr double kPatienceSeconds = 60;
constexpr int kLevelsPerFile = 100;
constexpr const char* kLegend =
#include "desktop/legend.inc"
    ;

void requireLevel(int number) {
    if (const int count = MMapData::getInstance()->getMaxLevel(); number < 1 || number > count)
        throw std::invalid_argument(format("the levels are numbered from 1 to %d", count));
}

/// Hides the file of the level behind one that holds the grid; without a grid, hides nothing.
void overlayLevel(int level, const std::string& grid) {
    // The folder is made once a run and emptied on each call, so that the grid of an earlier call
    // is gone first.
    auto* files = FileUtils::getInstance();
    static const std::string folder = files->makeTemporaryFolder() + "/levels/";
    files->removeSearchPath(folder);
    files->removeFolder(folder);
    if (!grid.empty()) {
        // The legend comes last, so that errors count the grid's own lines.
        const std::string text = tools::compileLevel(grid + '\n' + kLegend);
        std::string content;
        // A file holds 100 levels, each closed by "=", so the grid is repeated up to the place
        // where this level is looked up. Level 249, counted from 0, gives 50 copies in level3.txt.
        for (int place = 0; place <= level % kLevelsPerFile; ++place)
            content += text + '=';
        files->createFolder(folder);
        files->writeFile(folder + format("level%d.txt", level / kLevelsPerFile + 1), content);
        files->addSearchPath(folder, true);
    }
    // This happens without a grid too, or the files read for the last one could outlive its
    // folder.
    MMapData::getInstance()->unloadFiles();
}

void goToMap(const Tick& tick) {
    auto* scenes = TzSceneMng::getInstance();
    MMainUsedScene* scene = scenes->getUIScene();
    if (scenes->getGameScene())
        scenes->openUIIslandScene();
    // The map is left alone until its scene runs and the loading layer is gone.
    tickUntil(
        tick, [=] { return scene->isRunning() && !scene->getLoadingLayer(); }, "loading does not end");
    if (scene->getMainLayer())
        scene->openHomeLayerConfig();
    tick();
}

} // namespace

void tickUntil(const Tick& tick, const std::function<bool()>& condition, const std::string& complaint) {
    // The condition is tested before the first tick, so no frame passes if it holds already.
    for (const double end = Clock::wallSeconds() + kPatienceSeconds; !condition(); tick()) {
        if (Clock::wallSeconds() > end)
            throw std::runtime_error(complaint);
    }
}

void tickFor(const Tick& tick, double seconds) {
    for (const double end = Clock::wallSeconds() + seconds; Clock::wallSeconds() < end;)
        tick();
}

void passLevels(int count, int stars) {
    requireLevel(count);
    if (stars < 1 || stars > 3)
        throw std::invalid_argument("a level is won with 1 to 3 stars");
    MPlayerData* player = MPlayerData::getInstance();
    for (int level = 0; level < count; ++level) {
        MPlayerLevel* record = player->getUserLevel(level);
        record->setIsLock(false);
        record->setStars(stars);
        // The target scores are indexed from 0: a level won with 3 stars gets the score at index
        // 2.
        record->setHighScore(MMapData::getInstance()->getTargetScores(level)[stars - 1]);
        player->savePlayerData(level, record);
    }
    player->setLastEnterLevel(count - 1);
}

void enterLevel(const Tick& tick, int number, const std::string& grid) {
    if (!TzSceneMng::getInstance()->getUIScene())
        throw std::invalid_argument("the game has not been started");
    // Checked before anything changes, so that a wrong number leaves the game where it is.
    requireLevel(number);
    const int level = number - 1;
    if (MPlayerData::getInstance()->getLastLevel() < level)
        MPlayerData::getInstance()->unLockLevel(number);
    goToMap(tick);
    overlayLevel(level, grid);
    // The level's cards are about other bubbles than the grid's.
    if (!grid.empty())
        GuideLevelController::getInstence()->setIsGuideLevelFinished(MMapData::getInstance()->getGuideLevelType(level),
                                                                     true);

    auto* game = GameModelController::getInstance();
    game->newGameModel();
    game->setLevelName(number);
    game->setLevel(level);
    TzSceneMng::getInstance()->startMainGame();
    tick();
}

} // namespace desktop

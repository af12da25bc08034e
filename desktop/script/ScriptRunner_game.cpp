/*
 * Carries out the script commands that enter a level, change saved state, or act on the board and
 * its bubbles. Each command checks its words and throws std::invalid_argument where they don't
 * fit. Those that take game time, entering a level and playing shots, don't return at once: they
 * are handed a ticker and step the app through it until they are done. The cell commands work
 * directly on the MBubbleMng singleton and need a running level, which toCell makes sure of.
 */
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "desktop/App.h"
#include "desktop/player/ComputerPlayer.h"
#include "desktop/script/ScriptRunner.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"

#include <filesystem>

using namespace engine;

namespace desktop {
namespace {

/// One of the first levels, but not the very first, which has hints of its own.
constexpr int kNumberOfGrids = 4;

// The text alone picks the type: "true" is stored as a bool, "12" as an int and "abc" as a string.
// A setting that is read as a string can't be given a number this way.
void store(const std::string& key, const std::string& value) {
    Settings* settings = Settings::getInstance();
    if (value == "true" || value == "false")
        settings->setBool(key, value == "true");
    else if (const auto number = tryNumber<int>(value))
        settings->setInt(key, *number);
    else
        settings->setString(key, value);
}

// Takes the first two words as column and row, so callers with a leading word pass
// `words.subspan(1)`. Row 0 is refused although columns start at 0.
Vec2 toCell(Words words) {
    if (!stage::scene())
        throw std::invalid_argument("no level is running");
    const Vec2 cell{toNumber<int>(words[0]), toNumber<int>(words[1])};
    if (cell.x < 0 || cell.x >= MMap::kColumns || cell.y < 1 || cell.y >= MMap::kRows)
        throw std::invalid_argument("columns count from 0 to 10, rows from 1");
    return cell;
}

} // namespace

// The function holds `this`, so it must not outlive the runner. The end is looked for before the
// frame, so a game that ends during one tick throws at the next call.
std::function<void()> ScriptRunner::ticker() {
    return [this] {
        if (_app.hasEnded())
            throw std::runtime_error("the game has ended itself");
        tick();
    };
}

// A lone number names a level of the game. With a second word the first is a file even if it looks
// like a number: `level 12 7` reads the grid from a file named 12 and plays it as level 7.
void ScriptRunner::level(Words words) {
    if (const auto number = tryNumber<int>(words[0]); number && words.size() == 1)
        return enterLevel(ticker(), *number);
    // Relative to the script's own folder, not the working directory; an absolute path replaces
    // that folder.
    const auto path = std::filesystem::absolute(_scriptPath).parent_path() / words[0];
    const std::string grid = FileUtils::getInstance()->readText(path);
    if (grid.empty())
        throw std::invalid_argument(path.string() + " is missing or empty");
    enterLevel(ticker(), words.size() > 1 ? toNumber<int>(words[1]) : kNumberOfGrids, grid);
}

// Three kinds of key: `levels` and `lives` go through the game's own functions, and any other key
// goes to the settings as it stands.
void ScriptRunner::save(Words words) {
    if (words[0] == "levels")
        return passLevels(toNumber<int>(words[1]), words.size() > 2 ? toNumber<int>(words[2]) : 3);
    if (words.size() > 2)
        throw std::invalid_argument("only `levels` takes a second value");
    if (words[0] != "lives")
        return store(words[0], words[1]);
    // Losing them starts the wait for the next one.
    MPlayerData* player = MPlayerData::getInstance();
    // Filled up first, because the loss below is counted from kMaxLife. `lives 0` takes all of
    // them away again; a number at or above the maximum leaves the player full.
    player->setLife(MPlayerData::kMaxLife);
    if (const int lost = MPlayerData::kMaxLife - toNumber<int>(words[1]); lost > 0)
        player->subLife(lost);
}

void ScriptRunner::play(Words words) {
    if (words.size() > 1 && words[1] != "random")
        throw std::invalid_argument("after the shots comes nothing or `random`");
    if (!stage::launcher())
        throw std::invalid_argument("no level is running");
    const auto style = words.size() > 1 ? ComputerPlayer::Style::Random : ComputerPlayer::Style::Careful;
    ComputerPlayer player(ticker(), style, Random::freshSeed());
    if (words[0] == "end") {
        player.playToEnd();
        return;
    }
    // The player waits for its first turn even with 0 shots. After that, shoot() says whether
    // another turn follows, so a level that finishes early ends the loop before the count is used
    // up.
    int shots = toNumber<int>(words[0]);
    for (bool goesOn = player.waitForTurn(); goesOn && shots > 0; --shots)
        goesOn = player.shoot();
}

// Puts a bubble straight into a cell, with no aiming or flight. Both refusals come before the
// first change to the board.
void ScriptRunner::land(Words words) {
    MBubbleMng* board = MBubbleMng::getInstance();
    const Vec2 cell = toCell(words.subspan(1));
    if (board->getBubbleWithGrid(cell))
        throw std::invalid_argument("the cell is taken");
    MBubble* shot = MBubLoader::matchBubble(toNumber<int>(words[0]));
    if (!shot)
        throw std::invalid_argument("no bubble has that id");
    // The bubble has to be in the grid before validateBubble() runs, so keep this order.
    board->updateRestingOffset();
    board->shootStartBubblesLogic();
    board->preAddBubbleWithGrid(shot, cell);
    board->validateBubble();
}

void ScriptRunner::cover(Words words) {
    MBubbleMng* board = MBubbleMng::getInstance();
    const Vec2 cell = toCell(words.subspan(1));
    MBubble* bubble = board->getBubbleWithGrid(cell);
    if (!bubble)
        throw std::invalid_argument("the cell is empty");
    if (words[0] == "snow") {
        bubble->initSnow(true);
    } else if (words[0] == "spider") {
        bubble->setSpdr(true);
    } else if (words[0] == "chain") {
        // Held by any lock on its row.
        bubble->addChainMaster(-1);
        bubble->setChainType(BubbleId::ChainHorizontal, true);
    } else if (words[0] == "smog") {
        // Unlike the other covers this one puts another bubble in the cell, so `bubble` must not
        // be used after it.
        bubble->replaceOnGrid(MBubLoader::matchBubble({.id = BubbleId::Smog, .smogType = 1}));
    } else if (words[0] == "marker") {
        bubble->setIsBombVisible(true);
    } else {
        throw std::invalid_argument("there is no such cover");
    }
}

} // namespace desktop

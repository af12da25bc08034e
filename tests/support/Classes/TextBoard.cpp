/*
 * Turns text into a level, lands shots on its board directly, and prints what became of each
 * bubble as text again. A landing takes a snapshot of the board by cell index, settling notes on
 * each frame which of those bubbles have begun to go, and the outcome joins these notes with the
 * bubbles still in place. The snapshot is replaced at each landing and emptied at each load, so an
 * outcome covers the last shot only.
 */
#include "tests/support/Classes/TextBoard.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Scene/MNorGameScene.h"
#include "engine/base/Strings.h"
#include "engine/draw/Sprite.h"
#include "tools/level/LevelCompiler.h"

#include <sstream>

using namespace engine;

namespace support {

namespace {

using Grid = std::vector<std::vector<std::string>>;

// There is at least one row, even for empty text. A "/" must stand between blanks to part rows:
// "1/2" is a single word.
Grid parse(const std::string& text) {
    Grid rows(1);
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word == "/")
            rows.emplace_back();
        else
            rows.back().push_back(word);
    }
    return rows;
}

std::string print(const Grid& rows, const char* rowSeparator) {
    std::string text;
    for (const auto& row : rows) {
        // Addresses are compared, not contents, so a row or word equal to the first still gets its
        // separator.
        text += &row == &rows.front() ? "" : rowSeparator;
        for (const std::string& word : row)
            text += (&word == &row.front() ? "" : " ") + word;
    }
    return text;
}

// A bubble counts as going once it has left its parent, or the node that shows it is hidden or has
// grown beyond its normal size. That node is the item's when there is an item or no bubble sprite.
bool hasBegunToGo(const MBubble* bubble) {
    const Node* look =
        bubble->getItem() || !bubble->getBubbleSprite() ? bubble->getItemNode() : bubble->getBubbleSprite();
    return !bubble->getParent() || !look->isVisible() || look->getScale() > 1;
}

} // namespace

void TextBoard::load(const std::string& grid, Judged judged) {
    Grid rows = parse(grid);
    for (size_t row = 0; row < rows.size(); ++row) {
        for (size_t column = 0; column < rows[row].size(); ++column) {
            if (std::string& word = rows[row][column]; word.starts_with('*')) {
                _shotId = std::stoi(word.substr(1));
                // Row 0 of the board is the ceiling, so text rows move down by one: in "1 1 2 /
                // *1" the shot lands at column 0 of row 2. The marked cell itself is loaded empty.
                _shotCell = {column, row + 1};
                word = ".";
            }
        }
    }
    loadText(tools::compileLevel(format("steps %d\nstars 100 1000\n", Steps) + print(rows, "\n")), judged);
}

void TextBoard::loadText(const std::string& levelText, Judged judged) {
    _fates.clear();
    launch();
    _levels.repeat(levelText, LevelIndex + 3);
    // Only the first load goes through the map. Later ones restart the session in the scene that
    // is there, which then reads the new text.
    if (!stage::scene()) {
        enterLevel(LevelIndex + 1);
    } else {
        game().newGameModel();
        game().setLevel(LevelIndex);
        session().restart();
    }
    // With the session already ended, a turn is not judged, and a small board can be cleared
    // without leaving the level.
    if (judged == Judged::No)
        session().setGameStatus(GameCenterController::GameStatus::Ended);
}

void TextBoard::land(int id, Vec2 cell) {
    board().updateRestingOffset();
    board().shootStartBubblesLogic();
    board().preAddBubbleWithGrid(MBubLoader::matchBubble(id)->copy(), cell);
    // The snapshot falls between adding the shot and resolving the turn: earlier it would miss the
    // shot, later the bubbles that the turn takes off the grid. Its references keep those bubbles
    // alive for observe.
    _fates.clear();
    for (const auto [index, bubble] : board().getBubbleMap())
        _fates[index] = {bubble};
    board().validateBubble();
}

void TextBoard::observe(float seconds) {
    for (auto& [index, fate] : _fates) {
        // The first sign of going is final, so the time stays that of the frame it was first seen
        // in.
        if (fate.way || fate.bubble->isOnGrid())
            continue;
        if (fate.bubble->getParent() == stage::gameLayer()->getDropLayer())
            fate = {fate.bubble, 'v', seconds};
        else if (hasBegunToGo(fate.bubble))
            fate = {fate.bubble, 'x', seconds};
    }
}

void TextBoard::settle() {
    constexpr int longestTurn = 20 * 60;
    // The turn goes on while a bubble below the ceiling is not yet valid, a bubble on the board is
    // hidden, the scene's agenda holds something, or a bubble from the snapshot is off the grid
    // but still has a parent.
    const auto isBusy = [this] {
        const auto leaving = [](const auto& entry) {
            return entry.second.bubble->getParent() && !entry.second.bubble->isOnGrid();
        };
        const auto arriving = [](const auto& entry) {
            return entry.first >= MMap::kColumns && !entry.second->isValid();
        };
        for (const auto entry : board().getBubbleMap()) {
            if (arriving(entry) || !entry.second->isVisible())
                return true;
        }
        return !stage::scene()->getAgenda().isEmpty() || std::ranges::any_of(_fates, leaving);
    };
    // An action's first frame takes no time.
    for (int frame = 0; frame == 0 || (stage::scene() && isBusy()); ++frame) {
        ASSERT_LT(frame, longestTurn) << "the turn does not end";
        tick();
        if (stage::scene())
            observe(static_cast<float>(frame) * frameTime);
    }
}

void TextBoard::shoot(int id, Vec2 cell) {
    land(id, cell);
    settle();
}

std::string TextBoard::describe(int index, const std::string& expected) const {
    constexpr float rounding = 0.001f;
    if (const MBubble* bubble = board().getBubbleMap().at(index))
        return expected == "?" ? expected : std::to_string(bubble->getID());
    const auto found = _fates.find(index);
    if (found == _fates.end())
        return ".";
    const Fate& fate = found->second;
    if (!fate.way)
        return "leaving";
    // Returns the expected word itself when it holds, so that the texts compare equal. "x" fits
    // any time; "x0.18" fits a start from 0.18 s to one frame later, as a change is only seen at
    // the next frame, with 0.001 s to spare for rounding.
    if (expected[0] == fate.way) {
        const float late = expected.size() == 1 ? 0 : fate.seconds - std::stof(expected.substr(1));
        if (late > -rounding && late < frameTime + rounding)
            return expected;
    }
    return format("%c%.3f", fate.way, fate.seconds);
}

std::string TextBoard::outcome(const std::string& expected) const {
    Grid rows = parse(expected);
    // Covers whichever reaches further, the board and its snapshot or the expected text, so a
    // bubble nobody expected shows up as well.
    const int lastIndex = std::max(_fates.empty() ? 0 : _fates.rbegin()->first, board().getBubbleMap().keyLimit());
    for (int index = MMap::kColumns; index < std::max<int>(lastIndex + 1, MMap::kColumns * (rows.size() + 1));
         ++index) {
        const size_t row = index / MMap::kColumns - 1;
        const size_t column = index % MMap::kColumns;
        const bool mentioned = row < rows.size() && column < rows[row].size();
        const std::string word = describe(index, mentioned ? rows[row][column] : ".");
        // Empty cells beyond the expected text are left out, which lets a test write short rows.
        // Anything else there widens the grid, with "." in the gaps.
        if (!mentioned && word == ".")
            continue;
        rows.resize(std::max(rows.size(), row + 1));
        rows[row].resize(std::max(rows[row].size(), column + 1), ".");
        rows[row][column] = word;
    }
    return print(rows, " / ");
}

} // namespace support

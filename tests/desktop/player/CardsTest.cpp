/*
 * Checks the tutorial cards against the game they explain. Cards are read from an XML source as
 * turns: a small board, a shot, the fate of each cell and the steps gained. Each turn is rebuilt
 * as a level grid, shot by the app and compared cell by cell. Other tests see to it that no level
 * brings a class of bubble before a card has shown it, and that cards follow one another in a
 * level.
 */
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Guide/GuideLevelController.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MMapData.h"
#include "desktop/script/NodeQuery.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "tests/support/desktop/AutoPlay.h"

#include <pugixml.hpp>

#include <iterator>
#include <set>
#include <sstream>

using namespace engine;

namespace {

constexpr int kRows = 4;
/// A card's board is narrower than the real one, and lies in its middle.
constexpr int kFirstColumn = 2;
// The cards are dealt out by index over this many test parameters, so that the groups can run as
// separate tests.
constexpr int kGroups = 4;

// Place is column and row on the real board. Before and fate are words from the source: a leading
// digit means a bubble id, "@" in before marks where the shot lands, and "-" as fate means no
// change of its own.
struct Cell {
    Vec2 place;
    std::string before;
    std::string fate;
};

// Gain is text because it holds either the change in steps, such as "2", or the word "lose".
struct Turn {
    int shot;
    std::string gain;
    std::vector<Cell> cells;
};

struct Card {
    std::string topic;
    bool isExact;
    std::vector<Turn> turns;
};

// Takes one turn from the stream and leaves the rest for the next call. Each row comes as all its
// before words, then all its fate words. Rows of 7 and 6 alternate, so a turn has 7 + 6 + 7 + 6 =
// 26 cells and 52 words.
std::vector<Cell> readCells(std::istream& words) {
    std::vector<Cell> cells;
    for (int row = 1; row <= kRows; ++row) {
        const int width = row % 2 ? 7 : 6;
        for (int column = 0; column < width; ++column)
            words >> cells.emplace_back(Cell{.place = {kFirstColumn + column, row}}).before;
        // The last cells are the row just read. The span is made only after the row is complete,
        // since adding cells may move the vector's storage.
        for (Cell& cell : std::span(cells).last(width))
            words >> cell.fate;
    }
    return cells;
}

std::vector<Card> readCards() {
    pugi::xml_document source;
    source.load_file(CARDS_SOURCE);
    std::vector<Card> cards;
    for (const pugi::xml_node element : source.first_child().child("define").children("Card")) {
        Card& card = cards.emplace_back(element.attribute("topic").value(), element.attribute("exact").as_bool(true));
        std::istringstream shots(element.attribute("shots").value()), gains(element.attribute("gains").value()),
            turns(element.attribute("turns").value());
        // The shots decide how many turns there are. If the gains run out, the failed read leaves
        // "0" in place.
        for (int shot; shots >> shot;)
            gains >> card.turns.emplace_back(shot, "0", readCells(turns)).gain;
    }
    return cards;
}

/// Without the state after its point; `None` for a word that is no bubble.
int idOf(const std::string& word) {
    // stoi stops at the point, so "12.3" gives 12. An empty word has no digit in front and gives
    // None.
    return std::isdigit(word[0]) ? std::stoi(word) : BubbleId::None;
}

// A stated fate wins. Without one, the landing cell holds the shot and the others keep what they
// had.
int idAfter(const Cell& cell, const Turn& turn) {
    return cell.fate != "-" ? idOf(cell.fate) : cell.before == "@" ? turn.shot : idOf(cell.before);
}

// A hidden bubble and an empty place both give None, so they compare equal to a word that is no
// bubble.
int idOnBoard(Vec2 place) {
    const MBubble* bubble = MBubbleMng::getInstance()->getBubbleWithGrid(place);
    return bubble && bubble->getID() != BubbleId::Hidden ? bubble->getID() : BubbleId::None;
}

/// With a buddy out of the way, so that the level goes on.
std::string gridOf(const Turn& turn) {
    std::string grid = "steps 20";
    for (const Cell& cell : turn.cells) {
        // Pads the card's rows to the width of the board with two empty places on either side: 2 +
        // 7 + 2 = 11 and 2 + 6 + 2 = 10. At the start of a later row the text first closes the row
        // before it. The buddy stands in the first column of row 1.
        if (cell.place.x == kFirstColumn)
            grid += cell.place.y == 1 ? "\nB0 ." : " . .\n. .";
        grid += idOf(cell.before) == BubbleId::None ? " ." : format(" %d", idOf(cell.before));
    }
    return grid + " . .";
}

/// Bubbles of one class follow one rule. A random colour is plain.
std::string classOf(int id) {
    const MBubble* bubble = MBubLoader::matchBubble(id == BubbleId::RandomColor ? BubbleId::Plain : id);
    return typeid(*bubble).name();
}

class Cards : public support::AutoPlay {
protected:
    void showTurn(const Turn& turn) {
        // If the last turn left the board just as this one begins, play goes on in the same game;
        // otherwise a new level is entered with the turn's grid.
        const auto isThere = [](const Cell& cell) { return idOnBoard(cell.place) == idOf(cell.before); };
        if (!stage::launcher() || !std::ranges::all_of(turn.cells, isThere))
            enter(9, Style::Careful, 1, gridOf(turn)).waitForTurn();
        const int shots = screen::game()->getStepNum();
        // Relies on the turn having a cell marked "@", as the result of the search is used
        // unchecked.
        const Vec2 landing = std::ranges::find(turn.cells, "@", &Cell::before)->place;
        ASSERT_EQ(app.play(format("land %d %.0f %.0f", turn.shot, landing.x, landing.y)), "");
        // Lets pops and falls come to rest before the board is read.
        desktop::tickFor(tick, 3);

        for (const Cell& cell : turn.cells)
            EXPECT_EQ(idOnBoard(cell.place), idAfter(cell, turn))
                << "column " << cell.place.x << ", row " << cell.place.y;
        EXPECT_EQ(screen::game()->getIsOver() ? "lose" : std::to_string(screen::game()->getStepNum() - shots),
                  turn.gain);
    }
};

class CardsOfGroup : public Cards, public testing::WithParamInterface<int> {};

} // namespace

TEST_F(Cards, ShowEveryKindInTheLevelThatBringsIt) {
    const std::vector<Card> cards = readCards();
    enter(1, Style::Careful, 1);
    // The card of the first level has these two.
    std::set<std::string> explained{classOf(BubbleId::Plain), classOf(BubbleId::Buddy)};

    // Goes through the levels in order, adding what a level's own cards show before looking at its
    // bubbles. A card may thus come in the same level as its bubble, but not later.
    for (int level = 0; level < levelCount(); ++level) {
        const Value& steps =
            GuideLevelController::getInstence()->getTutorial(MMapData::getInstance()->getGuideLevelType(level));
        // Steps are numbered from 1 without gaps; the first missing number ends the tutorial.
        for (int step = 1; steps.contains(format("step%d", step)); ++step) {
            const auto card = std::ranges::find(cards, steps[format("step%d", step)]["anim"].asString(), &Card::topic);
            if (card == cards.end())
                continue;
            for (const Cell& cell : card->turns.front().cells) {
                if (idOf(cell.before) != BubbleId::None)
                    explained.insert(classOf(idOf(cell.before)));
            }
        }
        for (const BubbleRecord& cell : MMapData::getInstance()->getBubbles(level)) {
            if (cell.id != BubbleId::Hidden) {
                // The insert succeeds only for a class not seen so far, which is the failure. As
                // the class is then in the set, it is reported once and not for each bubble.
                EXPECT_FALSE(explained.insert(classOf(cell.id)).second)
                    << "level " << level + 1 << " brings " << cell.id << " without a card";
            }
        }
    }
}

// The first tap comes too early and leaves the card standing; after another second the same tap
// brings the next card in the same layer. Playing on closes the layer and marks the tutorial as
// finished.
TEST_F(Cards, FollowOneAnotherAndComeOnce) {
    ASSERT_EQ(
        app.play("level 14\n until GuideLevelLayer02\n wait 0.5\n expect \"Pop these to get extra shots!\"\n"
                 "tap 320 500\n expect \"Pop these to get extra shots!\"\n wait 1\n"
                 "tap 320 500\n wait 0.5\n expect \"Pop these to get extra shots!\" gone\n expect GuideLevelLayer02\n"
                 "play 0\n expect GuideLevelLayer02 gone"),
        "");
    EXPECT_TRUE(GuideLevelController::getInstence()->isGuideLevelFinished(10014));
}

TEST_P(CardsOfGroup, ShowWhatTheBoardReallyDoes) {
    const std::vector<Card> cards = readCards();
    // With more cards than groups each group has work, and a source that gave no cards cannot
    // pass.
    ASSERT_GT(cards.size(), size_t(kGroups));
    // Group 1 takes cards 1, 5, 9 and so on.
    for (size_t i = GetParam(); i < cards.size(); i += kGroups) {
        SCOPED_TRACE(cards[i].topic);
        if (!cards[i].isExact)
            continue;
        for (const Turn& turn : cards[i].turns)
            showTurn(turn);
    }
}

INSTANTIATE_TEST_SUITE_P(, CardsOfGroup, testing::Range(0, kGroups));

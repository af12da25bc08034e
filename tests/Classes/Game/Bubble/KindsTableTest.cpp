/*
 * Plays turns from tables: each entry loads a board from text, fires the marked shot and compares
 * what burst, fell, changed or stayed with a second text. In the texts '*' marks the cell and kind
 * of the shot, '.' is an empty cell and '/' starts the next row, counted from the one under the
 * ceiling. In an outcome 'x' is a burst and 'v' a fall, and a number behind either is its time.
 * Entries do not depend on each other, since each starts from its own board.
 */
#include "tests/support/Classes/TextBoard.h"

namespace {

struct Turn {
    const char* rule;
    const char* before;
    const char* after;
    /// How often the shot is fired; the outcome is that of the last time.
    int shots = 1;
};

class KindsTable : public support::TextBoard {
protected:
    // The rule goes into the trace because the entries of a test share one call; without it a
    // failure would not tell which entry broke.
    void play(std::initializer_list<Turn> turns) {
        for (const Turn& turn : turns) {
            SCOPED_TRACE(turn.rule);
            load(turn.before);
            // Later shots go to the same cell of the board that the earlier ones left, so an entry
            // with several shots needs a cell that is free again each time, as next to a bog.
            for (int shot = 0; shot < turn.shots; ++shot)
                shoot();
            expectBoard(turn.after);
        }
    }
};

// clang-format off

TEST_F(KindsTable, Colours) {
    // The family is the last digit, so 2, 22, 32, 1052, 1022 and 12 form one chain. In the third
    // entry the 3 falls 0.088 after the burst at 0.345, and the 4 another 0.041 later. In the
    // fifth the shot touches a 1 and the closed lock 1061, which leaves a chain of two.
    play({
        {"two stay",
         "1 2 / *1",
         "1 2 / 1"},
        {"three burst, the shot first",
         "1     1      2 / *1",
         "x0.18 x0.265 2 / x0"},
        {"what hung from them falls, top first",
         "1 1 1 / *1 . 3 / . . 4",
         "x0.18 x0.265 x0.345 / x0 . v0.433 / . . v0.474"},
        {"coloured families chain by their digit",
         "2 22 32 1052 1022 12 3 / *2",
         "x0.18 x0.265 x0.345 x0.42 x0.49 x0.555 3 / x0"},
        {"a neutral bubble and a closed lock part a chain",
         "1 1061 1 / *1 100 / . 100",
         "1 1061 1 / 1 100 / . 100"},
        {"walls do not chain",
         "141 141 / *141",
         "141 141 / 141"},
    });
}

// The times show which step of a blast reached a cell. A bomb goes at 0.1 and its neighbours at
// 0.267; a second bomb among them carries the blast on to 0.433. A flash needs 0.057 per column
// and crosses gaps: three columns away is 0.1 + 3 * 0.057 = 0.271.
TEST_F(KindsTable, Blasts) {
    play({
        {"a bomb takes its neighbours, but not the ceiling",
         "0 *111 1 2 / 3 4 5",
         "x0.267 x0.1 x0.267 2 / x0.267 x0.267 5"},
        {"a shot sets a bomb off and is spent; bombs set each other off",
         "0 111 111 1 2 / *3",
         "x0.267 x0.1 x0.267 x0.433 2 / x0"},
        {"a fire takes two rings",
         "0 1 2 3 4 / 5 6 0 1 2 / 3 4 *109",
         "0 x0.277 x0.277 x0.277 4 / x0.277 x0.143 x0.143 x0.277 2 / x0.277 x0.143 x0.01"},
        {"a shot that bursts leaves a fire alone",
         "1 1 109 / . *1",
         "x0.265 x0.18 109 / . x0"},
        {"the second fire goes off before the shot is judged",
         "1 1 150 2 3 4 / 1 *1",
         "x0.343 x0.21 x0.01 x0.21 x0.343 4 / x0.343 x0"},
        {"a flash sweeps its row across gaps, and through both skins of a double bubble",
         "0 1 2 3 4 / 5 101 1256 . 1 / . *2",
         "0 1 2 3 4 / x0.157 x0.1 x0.157 . x0.271 / . x0"},
        {"the second flash only peels a double bubble",
         "0 1 2 / 5 *151 1256",
         "0 1 2 / x0.157 x0.1 6"},
        {"the second bomb spares its like",
         "0 152 152 1 / *3",
         "x0.177 x0.01 152 1 / x0"},
        {"a snake climbs straight up",
         "0 1 2 3 / 4 5 6 / . 0 1 / . *139",
         "0 1 x0.667 3 / 4 x0.467 6 / . 0 x0.267 / . x0.1"},
        {"a rainbow takes every chain that it touches",
         "1 1 2 2 3 / . *110",
         "x x x x 3 / . x"},
        {"a bomb that a rainbow takes does not blast",
         "0 111 2 3 / . *110",
         "0 x x 3 / . x"},
        {"a rainbow cannot take iron and bursts alone",
         "102 102 / *110",
         "102 102 / x0"},
        {"a star bursts the shot's colour in the families below 100",
         "106 2 1 22 21 1251 / *1",
         "x0 2 x1 22 x1 1251 / x0"},
    });
}

// In the second entry the fire takes its rings at 0.21 and 0.343, and what it left in the snakes'
// columns goes at 1.41 in the lower row and 1.677 in the upper. Lines that follow a fire keep the
// pace of a flash: 0.957, 1.014, 1.071 and 1.128 are 0.057 apart.
TEST_F(KindsTable, CombinedBlasts) {
    play({
        {"fire",
         "0 1 2 3 4 / . *160",
         "x0.343 x0.21 x0.21 x0.343 4 / . x0.01"},
        {"fire, then three snakes",
         "0 1 2 3 4 / 5 6 0 1 / . 2 3 / . 4 / . *161",
         "x1.677 x1.677 x1.677 3 4 / x1.41 x1.41 x1.41 1 / . x0.343 x0.343 / . x0.21 / . x0.01"},
        {"fire, then three lines",
         "0 1 2 3 4 5 / 0 1 2 3 4 5 / *162",
         "x0.343 x0.343 2 3 4 5 / x0.21 x0.343 x0.957 x1.014 x1.071 x1.128 / x0.01"},
        {"bomb, then a snake that skips what the bomb took",
         "0 1 2 3 / 4 5 6 / . 0 1 / . *163",
         "0 1 x1.377 3 / 4 x1.177 6 / . x0.177 x0.177 / . x0.01"},
        {"bomb and two lines at once",
         "0 1 2 3 / 0 1 2 3 / *164",
         "0 1 2 3 / x0.177 x0.067 x0.124 x0.181 / x0.01"},
        {"three lines, then three snakes",
         "0 1 2 3 / 0 1 2 3 / . *165",
         "x1.01 x1.01 x1.01 3 / x0.067 x0.01 x0.067 x0.124 / . x0.01"},
        {"fires, bombs and a snake in every column",
         "0 1 2 3 4 5 / . . . . . 0 / . . . . . 1 / . . . . . *166",
         "x3.51 x1.21 x1.21 x3.51 x3.51 x3.51 / . . . . . x3.01 / . . . . . x2.677 / . . . . . x0.01"},
        {"fires, bombs and seven lines",
         "0 1 2 3 4 5 / . . . . . 0 / . . . . . 1 / . . . . . *167",
         "x2.428 x1.21 x1.21 x2.257 x2.2 x2.143 / . . . . . x2.043 / . . . . . x1.943 / . . . . . x0.01"},
        {"fires, a snake in every other column and seven lines",
         "0 1 2 3 4 5 / . . . . . 0 / . . . . . 1 / . . . . . *168",
         "x2.61 x3.138 x2.61 x3.024 x2.61 x2.91 / . . . . . x2.81 / . . . . . x2.71 / . . . . . x0.01"},
        {"bombs, a snake in every other column and seven lines",
         "0 1 2 3 4 5 / . . . . . 0 / . . . . . 1 / . . . . . *169",
         "x2.577 x0.277 x0.277 x2.991 x2.577 x2.877 / . . . . . x2.777 / . . . . . x2.677 / . . . . . x0.01"},
        {"the dragon's waves wait for its show",
         "0 1 2 3 / 4 5 6 / . 0 1 / . *170",
         "x6.667 x3.143 x3.01 x3.01 / x3.143 x3.01 x2.81 / . x3.143 x3.01 / . x0.01"},
    });
}

// Anchors need no ceiling: 105, 122 and 132 stay when the row above has burst, and so does what
// hangs from them. Balloons are judged as a connected group: in the last entry the 2 touches one
// of the three and thereby keeps the other two.
TEST_F(KindsTable, ObstaclesAndAnchors) {
    play({
        {"iron falls",
         "1 1 / *1 102 / . . 2",
         "x0.18 x0.265 / x0 v0.353 / . . v0.394"},
        {"stone, sky and gold hold what hangs from them",
         "1 1 1 1 1 1 / *1 105 . 122 . 132 / . . 2 . 3 . 4",
         "x x x x x x / x0 105 . 122 . 132 / . . 2 . 3 . 4"},
        {"a shot wears a sky bubble down",
         "0 122 / *1",
         "0 121 / 1"},
        {"and the next bursts it",
         "0 121 / *1",
         "0 x0.1 / 1"},
        {"a shot pops a balloon",
         "0 / . 208 / . *1 2",
         "0 / . x0 / . x0 v"},
        {"balloons that hold nothing pop after the turn",
         "1 1 1 / *1 . 208 208",
         "x0.18 x0.265 x0.345 / x0 . x0.545 x0.545"},
        {"balloons stay while any of them holds something",
         "0 / *1 . . 208 208 / . . . 208 / . . 2",
         "0 / 1 . . 208 208 / . . . 208 / . . 2"},
    });
}

// Ice joins a chain without counting towards three and without passing it on: shot, 1 and ice make
// two, and a 1 behind ice stays. A double bubble does count: shot, 1 and 1251 are three, and a 1
// is left of the last. A '?' stands for an id that chance decides.
TEST_F(KindsTable, Transformers) {
    play({
        {"ice thaws into the colour, frozen poison into its poison",
         "2 2 103 / *2 130",
         "x0.18 x0.265 2 / x0 22"},
        {"a frozen buddy thaws",
         "2 2 115 / *2",
         "x0.18 x0.265 12 / x0"},
        {"ice and gold do not count towards three",
         "1 103 / *1 132",
         "1 103 / 1 132"},
        {"ice passes no chain on",
         "1 1 103 1 / *1",
         "x0.18 x0.265 1 1 / x0"},
        {"ice thaws before it falls",
         "1 1 1 / *1 . 103",
         "x0.18 x0.265 x0.345 / x0 . x0.42"},
        {"an empty gift leaves its cell empty",
         "1 1 146 / *1 . 2",
         "x0.18 x0.265 x0.345 / x0 . v"},
        {"a blast opens a gift",
         "146 0 / *111",
         "x0.267 x0.267 / x0.1"},
        {"a random bubble turns into another",
         "1 1 200 / *1",
         "x0.18 x0.265 ? / x0"},
        {"a double bubble loses one skin",
         "1 1251 / *1",
         "x0.18 1 / x0"},
        {"a falling lock vanishes where it hangs",
         "1 1 / *1 1062",
         "x0.18 x0.265 / x0 x0.353"},
    });
}

// The order against the match is what differs here. The bog 129 acts first and swallows even a
// shot that would have made three; 205 gets only a shot that stays. After two shots 129 is still
// there, and the third bursts it, so that the 2 beside the shot falls.
TEST_F(KindsTable, HazardsAndSwallowers) {
    play({
        {"pollution takes a shot that stays",
         "137 / *1",
         "137 / 137"},
        {"but none that bursts",
         "1 1 137 / . *1",
         "x0.265 x0.18 137 / . x0"},
        {"smog goes with the shot",
         "0 147 / *1",
         "0 x0 / x0"},
        {"a bog swallows before the match",
         "1 1 129 / . *1",
         "1 1 129 / . x0", 2},
        {"and bursts with the third shot",
         "0 0 129 / . *1 2",
         "0 0 x / . x0 v", 3},
        {"but takes no blast",
         "129 / *111",
         "x0.267 / x0.1"},
        {"the second bog swallows every shot that stays",
         "1 205 / *1",
         "1 205 / x0", 4},
        {"and none that bursts",
         "1 1 205 / . *1",
         "x0.265 x0.18 205 / . x0"},
        {"open spikes swallow",
         "148 / *1",
         "148 / x0"},
        {"closed ones do not",
         "149 / *1",
         "149 / 1"},
        {"air bursts next to a shot",
         "0 135 / *1",
         "0 x0.1 / 1"},
    });
}

// A chained piece carries its colour in the last digit and turns into it once freed: 1162, 1163
// and 1184 become 2, 3 and 4. The 1184 ends the chain, so the 1162 behind it stays bound.
TEST_F(KindsTable, ChainsAndMeteors) {
    play({
        {"a lock goes, and what hung from it a moment later",
         "0 125 / *1 2",
         "0 x0 / x0 v"},
        {"a heart's chain runs to its end piece",
         "1 1071 1162 1163 1184 1162 / *1",
         "x0.18 x0.265 2 3 4 1162 / x0"},
        {"a heart linked to the left leaves its right alone",
         "1 1081 1162 / *1",
         "x0.18 x0.265 1162 / x0"},
        {"chains run along the slants",
         "0 0 1202 0 / 0 1193 0 / 1 1101 / *1",
         "0 0 2 0 / 0 3 0 / x0.18 x0.265 / x0"},
        {"a chained piece in a burst only loses its chain",
         "1 1171 1162 / *1",
         "x0.18 1 1162 / x0"},
        {"a meteor shoots what it may",
         "119 1 2 102 52 1252 3 / *3",
         "x x0.883 x0.883 102 52 1252 3 / x0"},
        {"of up to three targets it keeps none to itself: another meteor among them picks the last again",
         "119 119 1 / *3",
         "x x x1.767 / x0"},
        {"a meteor buddy fires in its turn",
         "119 . . . . 120 . . . 2 / *3",
         "x . . . . x0.1 . . . x1.433 / x0"},
    });
}

// A large bubble has its id in one head cell, and its other cells read 209. A shot that touches
// two cells of a 203 still cracks it once, to 204.
TEST_F(KindsTable, BuddiesAndLargeBubbles) {
    // In the last entry 201 hangs at column 0 of an odd row, where its lower left cell would be
    // column -1, so it covers a single cell below.
    play({
        {"a buddy bursts where others fall; one in stone holds",
         "1 1 1 1 / *1 113 . 114 / . . . . 2",
         "x0.18 x0.265 x0.345 x0.42 / x0 x0.433 . 114 / . . . . 2"},
        {"a flying buddy goes at any shot",
         "0 128 / *1",
         "0 x0.1 / x0"},
        {"a sky buddy takes two",
         "124 123 / *1",
         "123 x0.1 / 1"},
        {"a coin buddy heeds no shot next to it",
         "136 / *1",
         "136 / 1"},
        {"a large buddy goes with all its cells",
         ". 207 / . / . *1",
         ". x0.1 / x0.1 x0.1 / . x0"},
        {"one shot cracks large ice once, however many cells it touches",
         ". / . 203 / . / . *1",
         ". 209 209 / 209 204 209 / . 209 209 / . x0"},
        {"the next breaks it",
         ". 201 / . / . *1",
         ". x0.2 / x0.1 x0.1 / . x0", 2},
        {"a large colour bubble chains through any of its cells",
         "1 1011 / . . *1",
         "x0.265 x0.28 / x0.18 x0.18 x0"},
        {"a large bubble falls as one, with what hangs from any of its cells",
         "1 1 1 1 / *1 . . 1012 / . . . . . 3",
         "x x x x / x0 . . v / . . . x x v"},
        {"a large bubble at the edge covers what there is",
         "201 / . / *1",
         "202 / 209 / x0"},
    });
}

// A dark bubble is its lit form plus 50: the switch 71 turns 51, 61 and 91 into 1, 11 and 41, and
// leaves 52 for its other last digit. A cloud is coloured before the match is judged, so 173, 1
// and the shot make three.
TEST_F(KindsTable, ColourTakersAndOneHitKinds) {
    play({
        {"a switch lights its colour",
         "71 51 61 91 52 / *3",
         "x0.1 1 11 41 52 / x0"},
        {"dark bubbles do not chain",
         "51 61 / *1 91",
         "51 61 / 1 91"},
        {"a cloud takes a colour in time for the match",
         "173 1 / *1",
         "x0.18 x0.265 / x0"},
        {"a cloud next to a burst takes a colour",
         "1 1 173 / *1",
         "x0.18 x0.265 1 / x0"},
        {"artists paint in turn, but no buddy; pollution has no chance",
         "137 138 138 105 4 / *1 12 3",
         "1 1 1 1 4 / 1 12 1"},
        {"an anchor that is painted lets go",
         "0 / . / . . 138 *1 / . . 105 / . . 2",
         "0 / . / . . x v / . . x / . . v"},
        {"step, tool and magnifier go with the shot",
         "172 118 / *1 104",
         "x0 x0 / x0 x0"},
    });
}

// clang-format on

} // namespace

/*
 * Checks that Agenda runs tasks by due time however advance() slices it, with tasks that add
 * others, clear the agenda or ask about what is pending.
 */
#include "Classes/Game/Model/Agenda.h"

#include <gtest/gtest.h>

#include <string>

namespace {

/// Tasks that write their letters; in time they come as "abScd".
class AgendaOfATurn : public testing::Test {
protected:
    // Times count from the task that adds: b is due at 0.2, S at 0.4 and d at 0.5. There d ties
    // with c, which goes first because it was added earlier.
    void addTurn() {
        agenda.add(0.5f, [this] { done += 'c'; });
        agenda.add(0.1f, [this] {
            done += 'a';
            agenda.add(0.4f, [this] { done += 'd'; });
            agenda.add(0.1f, [this] { done += 'b'; });
            agenda.add(0.3f, [this] { done += 'S'; });
        });
    }

    Agenda agenda;
    std::string done;
};

} // namespace

TEST_F(AgendaOfATurn, RunsInOneOrderAtAnyFrameRate) {
    for (const float frame : {0.001f, 1.0f / 60, 0.35f, 5.0f}) {
        done.clear();
        for (addTurn(); !agenda.isEmpty();)
            agenda.advance(frame);
        EXPECT_EQ(done, "abScd") << frame;
    }
}

TEST_F(AgendaOfATurn, MayBeClearedByATask) {
    addTurn();
    // Falls between a at 0.1 and b at 0.2, so b and all later tasks are dropped. The second
    // advance shows that none is left.
    agenda.add(0.15f, [this] { agenda.clear(); });
    agenda.advance(1);
    agenda.advance(1);
    EXPECT_EQ(done, "a");
}

TEST_F(AgendaOfATurn, TellsATaskWhenTheNextChangeIsDueWhateverIsOnlyShownBefore) {
    const auto ask = [this] {
        // Writes tenths of a second: at 0.1 the next change is due at 0.5, hence 4. At 0.5 only a
        // Show task remains, so there is no value and -1 becomes -10.
        done += std::to_string(std::lround(10 * agenda.secondsToNextChange().value_or(-1))) + ' ';
    };
    agenda.add(0.1f, ask, Agenda::Kind::Show);
    agenda.add(
        0.2f, [this] { done += agenda.isShowing() ? "shows " : ""; }, Agenda::Kind::Show);
    agenda.add(0.5f, ask);
    agenda.add(
        0.9f, [] {}, Agenda::Kind::Show);
    agenda.advance(0);
    agenda.advance(2);
    EXPECT_EQ(done, "4 shows -10 ");
    EXPECT_FALSE(agenda.isShowing());
}

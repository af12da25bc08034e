#pragma once

#include <algorithm>
#include <utility>

/// How an attempt at a level ends. It only ever goes on to a later stage, so whatever belongs to a stage is done once.
class LevelOutcome {
public:
    enum class Stage {
        /// The level can still be won, also while more shots are offered.
        Open,
        GivenUp,
        Lost,
        /// Won and saved; the bonus bubbles pop, and what they earn is saved too.
        Won,
        Popped,
        /// The win is reported, and its popup opens.
        Complete,
    };

    bool isDecided() const { return _stage != Stage::Open; }
    bool isPopFinished() const { return _stage >= Stage::Popped; }
    /// Whether the celebration of a win may still raise its stars and score.
    bool isCelebrated() const { return _stage == Stage::Won || _stage == Stage::Popped; }

    /// False when the attempt already has its one end.
    bool decide(Stage end) { return !isDecided() && goOn(end); }
    /// False when the stage has been reached before.
    bool goOn(Stage next) { return std::exchange(_stage, std::max(_stage, next)) < next; }

    /// Bubbles that have fallen report it, which counts once the bonus has popped.
    bool reportDrop() { return _dropFinished = isPopFinished(); }
    bool isDropFinished() const { return _dropFinished; }
    /// In the other course of a win, two reports complete it: of the fallen bubbles, or of its banner.
    bool isSecondReport() { return std::exchange(_reported, true); }

    /// Whether the result belongs into the saves: what raises it later does too, once it has been saved.
    bool isSaved(bool improves) { return _saved |= improves; }

private:
    Stage _stage = Stage::Open;
    bool _dropFinished = false;
    bool _reported = false;
    bool _saved = false;
};

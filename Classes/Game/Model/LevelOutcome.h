#pragma once

#include <algorithm>
#include <utility>

/// Why a game ended before its shots ran out.
enum class MDeadType { None = 0, Plaster = 1, KillBubble = 2 };

enum class LevelEnd { None, GivenUp, Lost, Won };

/// Whether play goes on in an attempt at a level, and how the attempt ends.
class LevelOutcome {
public:
    /// The way through the end only ever goes on, so whatever belongs to a stage is done once.
    enum class Stage {
        Open,
        /// The bonus bubbles of a win have popped.
        Popped,
        /// The end is reported, and its popup opens.
        Complete,
    };

    bool isPlaying() const { return !isDecided() && _play <= Play::Resumed; }
    bool isResumed() const { return _play == Play::Resumed; }
    bool isDecided() const { return _end != LevelEnd::None; }
    bool isWon() const { return _end == LevelEnd::Won; }
    bool isOver() const { return _play == Play::Killed || _stage == Stage::Complete; }
    MDeadType getDeadType() const { return _deadType; }

    bool isPopFinished() const { return _stage >= Stage::Popped; }
    bool isDropFinished() const { return _dropFinished; }
    /// Whether the celebration of a win may still raise its stars and score.
    bool isCelebrated() const { return isWon() && _stage != Stage::Complete; }
    /// Whether the result is in the saves, where all that raises it later belongs too.
    bool isSaved() const { return _saved; }

    /// Out of shots. False when play had ended before.
    bool halt() {
        const bool wasPlaying = isPlaying();
        if (wasPlaying)
            _play = Play::Halted;
        return wasPlaying;
    }
    /// A special rule ends play, though shots are left.
    void kill(MDeadType cause) {
        if (isDecided())
            return;
        _play = Play::Killed;
        _deadType = cause;
    }
    void resume(bool withMoreShots) {
        if (isDecided())
            return;
        _play = withMoreShots ? Play::Resumed : Play::On;
        _deadType = MDeadType::None;
    }
    /// False when the attempt already has its one end.
    bool decide(LevelEnd end) {
        if (isDecided())
            return false;
        _end = end;
        return true;
    }

    /// False when the stage has been reached before.
    bool goOn(Stage next) { return std::exchange(_stage, std::max(_stage, next)) < next; }
    /// Bubbles that have fallen report it, which counts once the bonus has popped.
    bool reportDrop() { return _dropFinished = isPopFinished(); }
    /// In the other course of a win, two reports complete it: of the fallen bubbles, or of its banner. True for the
    /// last.
    bool reportEnd() { return std::exchange(_reported, true); }
    void markSaved() { _saved = true; }

private:
    enum class Play {
        On,
        Resumed,
        /// The last shot is judged, and more shots are offered.
        Halted,
        /// The same, without a judgement.
        Killed,
    };

    Play _play = Play::On;
    LevelEnd _end = LevelEnd::None;
    Stage _stage = Stage::Open;
    MDeadType _deadType = MDeadType::None;
    bool _dropFinished = false;
    bool _reported = false;
    bool _saved = false;
};

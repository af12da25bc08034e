#pragma once

/// Counts lost games for a tutorial mode, and raises the run flag when that mode's turn has come.
class MGuideController {
public:
    enum Type { kOff = 0, kEverySeventh = 1, kFromSeventh = 2, kInLateLevels = 3 };

    // For callers outside this repository.
    static MGuideController* getInstance();

    void setType(int type) { _type = type; }
    void setCbAwardNum(int count) { _awardNum = count; }
    int getCbAwardNum() const { return _awardNum; }
    void setRun(bool run) { _run = run; }
    bool isRun() const { return _run; }
    /// Stored. Nothing is counted without it.
    void setDie(bool die);
    bool isDie() const { return _die; }

    void gameOverCount();
    void gameOverCount(int level);

private:
    MGuideController();

    int _type = kOff;
    int _awardNum = 100;
    int _gameOvers = 0;
    bool _die;
    bool _run = false;
};

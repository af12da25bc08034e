#pragma once

#include "Classes/Game/Bubble/BubbleRecord.h"

#include <array>
#include <map>
#include <string>
#include <vector>

/// The level files, and what is known of the level in play. Levels count from 0.
class MMapData {
public:
    /// Type digits of a level's text that mean something.
    static constexpr int kTypeWithoutCells = 1;
    static constexpr int kTypeFreeFirstBubble = 3;
    /// Free cells under the ceiling that win a level without buddies.
    static constexpr int kMaxBuddyNum = 6;

    static MMapData* getInstance();

    /// Forgets the flags and colours of the level played before, and a file that a patch has hidden since.
    void reset();

    /// Makes sure that the file of a hundred levels which holds this one is loaded.
    void loadGameLevelTxt(int level);
    bool checkHaveGameLevel(int level) const { return !_levelTexts.empty() && _loadedFile == fileOf(level); }
    /// Has the files read again when they are next needed.
    void unloadFiles();
    /// The ceiling and then the level's cells. Starts the level's shooter queue anew.
    std::vector<BubbleRecord> getBubbles(int level);
    std::vector<BubbleRecord> parseFlyLevel(int level);
    /// The scores for one, two and three stars.
    std::array<int, 3> getTargetScores(int level);
    int getStepsNum(int level);
    /// False for a text that is missing, or gives no shots.
    bool isPlayable(int level);
    /// The type digit of the level last given by `getBubbles`.
    int getLevelType(int = 0) const { return _levelType; }
    /// -1 once the queue is used up.
    int getNextShootBubbleId();
    bool isShootBubbleVector() const { return !_shooterQueue.empty(); }
    /// Empty for a level that its file does not hold.
    const std::string& getLevelMapStr(int level);
    std::string loadLevelByFileName(const std::string& name) const;

    void loadGameLevelTypeTxt();
    int getMaxLevel();
    /// What the map shows for a level: 0 normal, 1 diamond, 2 rotate, 3 box.
    int getMapLevelType(unsigned level);

    int getGuideLevelType(int level) const { return level + 10001; }
    int getGuideItemType(int item) const { return item + 20000; }

    /// Three to five colours, drawn once a level.
    const std::vector<int>& getRandomBubbleArray();
    /// The colours of the current level's cells.
    const std::vector<int>& getNormalBubbleId();

    bool getIsHaveBuddyLevel() const { return _hasBuddies; }
    void setIsHaveBuddyLevel(bool value) { _hasBuddies = value; }
    bool getIsRotateLevel() const { return _rotates; }
    void setIsRotateLevel(bool value) { _rotates = value; }
    bool getIsColorLevel() const { return _colorLevel; }
    void setIsColorLevel(bool value) { _colorLevel = value; }
    /// In a level without buddies: the free cells under the ceiling.
    int getBuddyNum() const { return _buddyNum; }
    void setBuddyNum(int count);

    bool getRetryClickIsLastLevel() const { return _retryOnLastLevel; }
    bool getIsCloseClick() const { return _closeClicked; }
    void setIsCloseCLick(bool value) { _closeClicked = value; }
    void setBtnCloseOffset(int offset) { _closeButtonOffset = offset; }

    // For callers outside this repository.
    void setLevelType(char digit);
    const std::vector<int>& getRandomArray() const { return _randomColors; }
    void setRandomArray(std::vector<int> colors) { _randomColors = std::move(colors); }
    void setNormalBubbleIDArr(std::vector<int> colors) { _levelColors = std::move(colors); }
    void addBuddyNum(int count) { setBuddyNum(_buddyNum + count); }
    void subBuddyNum(int count) { setBuddyNum(_buddyNum - count); }
    void setRetryClickIsLastLevel(bool value) { _retryOnLastLevel = value; }
    int getBtnCloseOffset() const { return _closeButtonOffset; }
    /// Reads a level whose body is a table of groups and picks a candidate of each; answers where the table ends.
    int getCandidateGroup(int level);
    /// The cells of such a level: none.
    std::vector<BubbleRecord> parseCandidateLevel(int) const { return {}; }
    std::vector<int> bigIdToIds(int group) const;
    /// The candidate picked for a group; -1 if there is none.
    int getChosenCandidate(int group) const;
    /// Runs the loader over one level, or over all for a level below 1.
    void testGamePower(int level);

private:
    MMapData() = default;

    /// The level set's own file where that set reaches the level, else the default one.
    std::string fileOf(int level) const;

    std::string _loadedFile;
    std::string _loadedPath;
    std::vector<std::string> _levelTexts;
    std::string _mapKinds;
    std::string _mapKindsOfSet;
    int _levelType = 0;
    std::vector<int> _shooterQueue;
    size_t _queuePosition = 0;
    std::vector<int> _randomColors;
    std::vector<int> _levelColors;
    std::map<int, std::vector<int>> _candidates;
    std::map<int, int> _chosenCandidates;
    int _buddyNum = 0;
    int _closeButtonOffset = 150;
    bool _hasBuddies = false;
    bool _rotates = false;
    bool _colorLevel = false;
    bool _retryOnLastLevel = false;
    bool _closeClicked = false;
};

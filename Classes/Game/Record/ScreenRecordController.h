#pragma once

#include "Classes/Game/Record/StepData.h"
#include "engine/base/Ref.h"

#include <array>
#include <map>
#include <string>
#include <vector>

enum class ScreenRecordState { Off = 0, Playback = 1, Record = 2 };

class RecordReader;

/// Records the level being played as one compact text, or plays such a text back. In base-62 digits:
///
///     head  outcomes@ (five lists)  steps@
class ScreenRecordController : public engine::Ref {
public:
    /// How a level ended.
    enum Result { kWon = 1, kFailed = 2, kQuit = 3 };
    /// Which entry of a replay list to take.
    enum Direction { kCurrent = 1, kNext = 2, kPrevious = 3 };
    enum ParseOutcome { kEmptyText = 0, kOtherLevelType = 2, kBrokenText = 5, kParsed = 6 };
    /// One user's record texts under "floor" + level number.
    using UserRecords = std::map<std::string, std::string>;

    static ScreenRecordController* getInstance();

    void setScreenRecordState(ScreenRecordState state) { _state = state; }
    bool isRecording() const { return _state == ScreenRecordState::Record; }
    bool isPlayingBack() const { return _state == ScreenRecordState::Playback; }

    // The head of the record. Levels count from 1.
    bool isUseSwopBubble() const { return _usesSwap; }
    void setIsUseSwopBubble(bool used) { _usesSwap = used; }
    bool isUseAimLine() const { return _usesAimLine; }
    void setIsUseAimLine(bool used) { _usesAimLine = used; }
    int getAddShootBubbleNum() const { return _extraShots; }
    void setAddShootBubbleNum(int count) { _extraShots = count; }

    // Recording. The step operations act on the last step, which is open until its shot.
    void levelStart(int levelType, int level);
    void createStepData();
    void setStepDataAimLineArray(const engine::Vec2& start, const engine::Vec2& end);
    void setStepDataShootPoint(const engine::Vec2& cell);
    void setStepDataShootBubbleArray(int index, int id);
    void stepDataEnd();
    /// The record text, without the step that is still open.
    std::string levelEnd(int result);
    /// `levelEnd` while recording, else the empty text: what the level statistics take.
    std::string textForStatistics(Result result) { return isRecording() ? levelEnd(result) : ""; }

    // Random outcomes of special bubbles: a setter appends one, a getter takes the next (0 when none is left).
    void setRandomNormalColorId(int id) { _outcomes[kRandomColour].values.push_back(id); }
    int getRandomNormalColorId() { return _outcomes[kRandomColour].next(); }
    void setColorBubbleId(int id) { _outcomes[kCloudColour].values.push_back(id); }
    int getColorBubbleId() { return _outcomes[kCloudColour].next(); }
    void setEarthquakeNum(int outcome) { _outcomes[kEarthquake].values.push_back(outcome); }
    int getEarthquakeNum() { return _outcomes[kEarthquake].next(); }
    void setCreateBubbleIdx(int cellIndex) { _outcomes[kCreatorCell].values.push_back(cellIndex); }
    int getCreateBubbleIdx() { return _outcomes[kCreatorCell].next(); }
    void setCreateBubbleId(int id) { _outcomes[kCreatorId].values.push_back(id); }
    int getCreateBubbleId() { return _outcomes[kCreatorId].next(); }

    // Playback. The step operations read the step that is shot next.
    bool parseScreenRecordData(const std::string& text);
    /// Back to the first step and the first outcomes; a shot that was waiting is dropped.
    void reset();
    void playStart();
    void playNextStep();
    /// Fires the step's shot, as soon as the launcher and the board can take it.
    void shootBubble();
    bool hasCurrentStep() const { return _stepPosition < _steps.size(); }
    int getStepDataShootBubbleId(int index) const;
    engine::Vec2 getStepDataAimLineStartPoint() const;
    engine::Vec2 getStepDataAimLineEndPoint() const;
    engine::Vec2 getStepDataShootPoint() const;

    // The records of many players for one level.
    void loadLevelPlist(int level);
    std::string getCurUserDataForLevelPlist() const;
    std::string getNextUserDataForLevelPlist();
    std::string getLastUserDataForLevelPlist();
    bool parseScreenRecordDataForLevelList(int direction, int levelType, int level);
    std::string getCurUserInfoForLevelPlist(int level) const;

    // The records of many levels for each user.
    bool loadUserPlistToUserData();
    bool loadUserPlistToNextUserData();
    bool loadUserPlistToLastUserData();
    std::string getCurUserLevelData(int level) const;
    bool parseScreenRecordDataForUserList(int direction, int levelType);
    std::string getAllUserInfoForUserPlist() const;

    /// The filter of the level list: 0 for any record, else the `Result` wanted.
    int getRecordPlayMode() const { return _playMode; }
    int changeRecordPlayMode();
    int getRecordPlaySpeed() const { return _playSpeed; }
    /// Steps the speed of the whole game through 1 to 5.
    int changeRecordPlaySpeed();

    // What a finished replay says of its player.
    std::string UserClassification() const;
    std::string getUserPerformance() const;

    // For callers outside this repository.
    ScreenRecordState getScreenRecordState() const { return _state; }
    int getLevelType() const { return _levelType; }
    int parseScreenRecordDataWithErrorMode(const std::string& text, int levelType);
    bool isNextStep() const { return _stepPosition + 1 < _steps.size(); }
    std::vector<UserRecords> getAllUserArray() const { return _users; }
    void setRecordPlayMode(int mode) { _playMode = mode; }
    void showPlayEndHintDelay() const { getUserPerformance(); }
    void showPlayEndHint() const {}
    std::string getScreenRecordData(int first, int second) const;

private:
    /// In the order of the record text.
    enum OutcomeKind { kRandomColour, kCloudColour, kEarthquake, kCreatorCell, kCreatorId, kOutcomeKinds };

    struct Outcomes {
        size_t width = 1;
        std::vector<int> values;
        size_t position = 0;

        int next() { return position < values.size() ? values[position++] : 0; }
    };

    ScreenRecordController() { _outcomes[kCreatorCell].width = 2; }

    void clearLists();
    bool readHead(RecordReader& reader);
    bool readOutcomes(RecordReader& reader);
    bool readSteps(RecordReader& reader);
    StepData* currentStep() const;
    void shootAfter(float seconds);
    bool hasLevelType(int levelType) const;
    int firstRecordedLevel(int lastLevel) const;

    ScreenRecordState _state = ScreenRecordState::Off;
    int _level = 0;
    int _levelType = 0;
    int _result = 0;
    int _extraShots = 0;
    bool _usesSwap = false;
    bool _usesAimLine = false;
    std::vector<engine::RefPtr<StepData>> _steps;
    size_t _stepPosition = 0;
    std::array<Outcomes, kOutcomeKinds> _outcomes;

    int _playSpeed = 1;
    int _playMode = 0;
    std::vector<std::string> _levelRecords;
    int _levelRecordPosition = 0;
    std::vector<UserRecords> _users;
    int _userIndex = -1;
    UserRecords _userRecords;
};

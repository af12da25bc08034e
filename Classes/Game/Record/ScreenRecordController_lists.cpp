/*
 * Picks stored record texts for replay from two collections: the many records of one level, and
 * the many users with their records of several levels. Each collection has a position that the
 * next and previous calls move before they read. The two searches parse entry after entry until
 * one passes their filters or the position leaves the list. `loadLevelPlist` has to run before the
 * level list is used, while the user list loads itself on first use.
 */
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "engine/base/Scheduler.h"
#include "engine/base/Strings.h"
#include "engine/files/Plist.h"
#include "engine/files/Settings.h"

using namespace engine;

namespace {

constexpr int kAnyResult = 0;
constexpr int kFastestSpeed = 5;

// The limits are inclusive and tried in this order, so with a `high` of 20 and a `middel` of 30,
// 20 shots give the first class and 21 the second. More shots than `lower` give the last class.
const char* playerClassFor(int shots, int level) {
    const Value thresholds = readPlist("UserList.plist")[std::to_string(level)];
    if (shots <= thresholds["high"].asInt())
        return "高级用户";
    if (shots <= thresholds["middel"].asInt())
        return "中级用户";
    return shots <= thresholds["lower"].asInt() ? "中等偏下用户" : "低级用户";
}

} // namespace

void ScreenRecordController::loadLevelPlist(int level) {
    _level = level;
    _levelRecordPosition = 0;
    _levelRecords.clear();
    const Value records = readPlist(format("gameVideo_level_%d.plist", level));
    for (const Value& record : records.asValueVector())
        _levelRecords.push_back(record.asString());
}

std::string ScreenRecordController::getCurUserDataForLevelPlist() const {
    // The next and previous calls move the position without a check, so it can lie before the
    // first or behind the last record. Both cases give the empty text, which the search below
    // takes as the end.
    const bool inList = _levelRecordPosition >= 0 && _levelRecordPosition < std::ssize(_levelRecords);
    return inList ? _levelRecords[_levelRecordPosition] : "";
}

std::string ScreenRecordController::getNextUserDataForLevelPlist() {
    ++_levelRecordPosition;
    return getCurUserDataForLevelPlist();
}

std::string ScreenRecordController::getLastUserDataForLevelPlist() {
    --_levelRecordPosition;
    return getCurUserDataForLevelPlist();
}

// Compares the last two decimal digits of the recorded type only: 203 matches a `levelType` of 3.
bool ScreenRecordController::hasLevelType(int levelType) const {
    return _levelType % 100 == levelType;
}

// Next and previous skip records of another type or, unless the play mode is 0, of another result.
// Current gets a single try and never moves the position. An unknown direction yields the empty
// text and so fails.
bool ScreenRecordController::parseScreenRecordDataForLevelList(int direction, int levelType, int level) {
    const auto takeText = [&]() -> std::string {
        switch (direction) {
        case kCurrent: return getCurUserDataForLevelPlist();
        case kNext: return getNextUserDataForLevelPlist();
        case kPrevious: return getLastUserDataForLevelPlist();
        default: return {};
        }
    };
    do {
        const std::string text = takeText();
        parseScreenRecordData(text);
        if (text.empty() || _level != level)
            return false;
        if (hasLevelType(levelType) && (_playMode == kAnyResult || _playMode == _result))
            return true;
    } while (direction != kCurrent);
    return false;
}

std::string ScreenRecordController::getCurUserInfoForLevelPlist(int level) const {
    if (level != _level || _levelRecords.empty())
        return "还未加载当前关卡数据";
    return format("当前玩家:(%d,%d)", _levelRecordPosition + 1, static_cast<int>(_levelRecords.size()));
}

bool ScreenRecordController::loadUserPlistToUserData() {
    if (_users.empty()) {
        const Value users = readPlist("gameVideo_user.plist");
        for (const Value& user : users.asValueVector()) {
            UserRecords& records = _users.emplace_back();
            for (const auto& [key, text] : user.asValueMap())
                records[key] = text.asString();
        }
    }
    // The index starts at -1, so the first step forward reaches user 0. When it leaves the list,
    // `_userRecords` keeps the user chosen before.
    if (_userIndex < 0 || _userIndex >= std::ssize(_users))
        return false;
    _userRecords = _users[_userIndex];
    return true;
}

bool ScreenRecordController::loadUserPlistToNextUserData() {
    ++_userIndex;
    return loadUserPlistToUserData();
}

bool ScreenRecordController::loadUserPlistToLastUserData() {
    --_userIndex;
    return loadUserPlistToUserData();
}

std::string ScreenRecordController::getCurUserLevelData(int level) const {
    const auto found = _userRecords.find(format("floor%d", level));
    return found == _userRecords.end() ? "" : found->second;
}

/// 0 when the current user has no record of the levels up to `lastLevel`.
int ScreenRecordController::firstRecordedLevel(int lastLevel) const {
    for (int level = 1; level <= lastLevel; ++level) {
        if (!getCurUserLevelData(level).empty())
            return level;
    }
    return 0;
}

bool ScreenRecordController::parseScreenRecordDataForUserList(int direction, int levelType) {
    // The current user cannot be asked for, because the loop moves the index before it reads.
    if (direction != kNext && direction != kPrevious)
        return false;
    while (direction == kNext ? loadUserPlistToNextUserData() : loadUserPlistToLastUserData()) {
        const int level = firstRecordedLevel(static_cast<int>(_users.size()));
        if (level > 0 && parseScreenRecordData(getCurUserLevelData(level)) && hasLevelType(levelType))
            return true;
    }
    return false;
}

std::string ScreenRecordController::getAllUserInfoForUserPlist() const {
    const int entries = static_cast<int>(_userRecords.size());
    int last = entries;
    // Searches down from the number of entries: with three entries, no text under "floor3" and one
    // under "floor2", the last level is 2.
    while (last >= 2 && getCurUserLevelData(last).empty())
        --last;
    return format("当前玩家(%d,%zd)\n录屏关卡(%d,%d)", _userIndex + 1, std::ssize(_users), firstRecordedLevel(entries),
                  last >= 2 ? last : 0);
}

int ScreenRecordController::changeRecordPlayMode() {
    // Goes 0, 1, 2, 3 and back to 0. A mode outside that range, which `setRecordPlayMode` accepts,
    // stays as it is.
    if (_playMode >= kAnyResult && _playMode <= kQuit)
        _playMode = (_playMode + 1) % (kQuit + 1);
    return _playMode;
}

int ScreenRecordController::changeRecordPlaySpeed() {
    // Speed 3 becomes 4, and 5 becomes 1 because its remainder is 0.
    _playSpeed = _playSpeed % kFastestSpeed + 1;
    Scheduler::getInstance()->setTimeScale(static_cast<float>(_playSpeed));
    return _playSpeed;
}

std::string ScreenRecordController::UserClassification() const {
    long totalTime = 0;
    for (const StepData* step : _steps)
        totalTime += step->getShootTimeSce();
    const int shots = MPlayerData::getInstance()->getShootBubbleNum();
    // The average is cut to whole seconds: steps of 3 and 4 seconds give 3. Without steps it is 0,
    // which also avoids a division by zero.
    return format("\n使用球数：%d\n用户平均每步耗时:%ld\n%s", shots,
                  _steps.empty() ? 0 : totalTime / std::ssize(_steps),
                  playerClassFor(shots, screen::game()->getLevel()));
}

std::string ScreenRecordController::getUserPerformance() const {
    constexpr std::array kEndings = {"播放结束:没有数据", "播放结束:游戏胜利", "播放结束:游戏失败",
                                     "播放结束:游戏退出"};
    // The texts stand in the order of `Result`, and index 0 serves any value outside it.
    return kEndings[_result >= kWon && _result <= kQuit ? _result : 0] + UserClassification();
}

std::string ScreenRecordController::getScreenRecordData(int first, int second) const {
    return Settings::getInstance()->getString(format("%d_%d_ScreenRecord", first, second));
}

/*
 * Writes small property lists into the writable folder and lets the recorder walk them as a tester
 * would, forwards and backwards. Each record carries a distinct mark in its field for extra shots,
 * so a step of the walk is checked by one number, with 0 for nothing found. The last two tests
 * cover the playback speed and the verdict on a player.
 */
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "engine/base/Scheduler.h"
#include "engine/files/FileUtils.h"

#include <gtest/gtest.h>

#include <fstream>

using namespace engine;

namespace {

using enum ScreenRecordController::Direction;

/// A record without shots; its number of extra shots tells it from the others.
std::string record(int levelType, int level, int result, int mark) {
    // The level field is two characters wide and the mark one, so both arguments must stay below
    // 10. For example, record(0, 4, 2, 5) gives 0042005 and then the empty lists.
    return "<string>" + std::to_string(levelType) + "0" + std::to_string(level) + std::to_string(result) + "00" +
           std::to_string(mark) + "@@@@@@</string>";
}

std::string user(int level, const std::string& text) {
    return "<dict><key>floor" + std::to_string(level) + "</key>" + text + "</dict>";
}

class ReplayList : public testing::Test {
protected:
    // The folder goes to the front of the search paths, so that the files written here are the
    // ones found.
    ReplayList() { FileUtils::getInstance()->addSearchPath(_folder, true); }

    void write(const std::string& name, const std::string& content) {
        // The temporary stream closes at the end of the statement, so the content is on disk
        // before the recorder loads it.
        std::ofstream(_folder + name) << "<plist>" << content << "</plist>";
    }

    /// The mark of the record found, or 0.
    int walkLevel(int direction) {
        // Marks start at 1, which keeps 0 free for a failed walk.
        return recorder.parseScreenRecordDataForLevelList(direction, 0, 4) ? recorder.getAddShootBubbleNum() : 0;
    }
    int walkUsers(int direction) {
        return recorder.parseScreenRecordDataForUserList(direction, 0) ? recorder.getAddShootBubbleNum() : 0;
    }

    ScreenRecordController& recorder = *ScreenRecordController::getInstance();

private:
    std::string _folder = FileUtils::getInstance()->getWritablePath();
};

} // namespace

TEST_F(ReplayList, WalksTheRecordsOfALevel) {
    write("gameVideo_level_4.plist", "<array>" + record(0, 4, 1, 1) + record(1, 4, 2, 2) + record(0, 4, 3, 3) +
                                         "<string>004200</string>" + record(0, 4, 2, 5) + record(0, 5, 2, 6) +
                                         record(0, 4, 2, 7) + "</array>");
    EXPECT_EQ(recorder.getCurUserInfoForLevelPlist(4), "还未加载当前关卡数据");
    recorder.loadLevelPlist(4);
    // Before the first record there is nothing, and the attempt does not disturb the next step
    // forwards.
    EXPECT_EQ(walkLevel(kPrevious), 0);
    EXPECT_EQ(walkLevel(kNext), 1);

    recorder.setRecordPlayMode(ScreenRecordController::kFailed);
    // The walk still stands on the won game, which no longer fits the chosen mode.
    EXPECT_EQ(walkLevel(kCurrent), 0);
    EXPECT_EQ(walkLevel(kNext), 5) << "past another level type, a quit game and a broken text";
    EXPECT_EQ(recorder.getCurUserInfoForLevelPlist(4), "当前玩家:(5,7)");
    // The walk stops on the record of level 5 instead of skipping it, so the next step reaches 7.
    // One more runs past the end, from where a step back finds 7 again.
    EXPECT_EQ(walkLevel(kNext), 0) << "another level ends the walk";
    EXPECT_EQ(walkLevel(kNext), 7);
    EXPECT_EQ(walkLevel(kNext), 0);
    EXPECT_EQ(walkLevel(kPrevious), 7);
}

TEST_F(ReplayList, WalksTheUsers) {
    EXPECT_FALSE(recorder.loadUserPlistToUserData());
    // Four users: the second has a level number of 5, which is more than 4, and the third has
    // another level type.
    write("gameVideo_user.plist", "<array>" + user(1, record(0, 1, 1, 1)) + user(5, record(0, 5, 1, 2)) +
                                      user(2, record(1, 2, 1, 3)) + user(3, record(0, 3, 1, 4)) + "</array>");
    // After loading, the walk stands before the first user, so there is no current one.
    EXPECT_EQ(walkUsers(kCurrent), 0);
    EXPECT_EQ(walkUsers(kNext), 1);
    EXPECT_EQ(recorder.getAllUserInfoForUserPlist(), "当前玩家(1,4)\n录屏关卡(1,0)");
    EXPECT_EQ(walkUsers(kNext), 4) << "past a level beyond the number of users and another level type";
    EXPECT_EQ(walkUsers(kNext), 0);
    EXPECT_EQ(walkUsers(kPrevious), 4);
}

TEST_F(ReplayList, CyclesTheSpeedOfTheWholeGame) {
    // Ends at 1, which leaves the shared scheduler at normal speed for later tests.
    for (const int speed : {2, 3, 4, 5, 1}) {
        EXPECT_EQ(recorder.changeRecordPlaySpeed(), speed);
        EXPECT_EQ(Scheduler::getInstance()->getTimeScale(), speed);
    }
}

TEST_F(ReplayList, ClassifiesThePlayerByShots) {
    write("UserList.plist", "<dict><key>0</key><dict><key>high</key><integer>5</integer><key>middel</key>"
                            "<integer>8</integer><key>lower</key><integer>12</integer></dict></dict>");
    // Two steps whose first characters, the times, are 4 and 7: the average of 5.5 is shown as 5.
    ASSERT_TRUE(recorder.parseScreenRecordData("0012000@@@@@43B56VE3tw8sBI50973B56VE3tw8sBI509@"));
    // The limits are inclusive: 5, 8 and 12 shots still belong to their class, and 13 falls into
    // the last one.
    for (const auto& [shots, name] :
         {std::pair{5, "高级用户"}, {8, "中级用户"}, {12, "中等偏下用户"}, {13, "低级用户"}}) {
        MPlayerData::getInstance()->setShootBubbleNum(shots);
        EXPECT_EQ(recorder.getUserPerformance(),
                  "播放结束:游戏失败\n使用球数：" + std::to_string(shots) + "\n用户平均每步耗时:5\n" + name);
    }
}

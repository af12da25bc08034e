/*
 * Reports how an attempt at a level ended to the statistics. A win goes by way of the settings:
 * keepWin writes its figures under one key, and sendWin later reads, removes and sends them
 * without asking the current game. A loss or a quit is sent at once from the shared game objects,
 * so it has to be reported while they still describe that attempt.
 */
#include "Classes/Game/Controller/LevelReport.h"

#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "engine/base/Json.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"

using namespace engine;

namespace {

constexpr const char* kKey = "unreportedWin";

/// What is said of every attempt.
struct Attempt {
    // These initializers run when an Attempt is constructed, so each one is a snapshot of the game
    // at that moment.
    int levelType = MapLevelController::getInstance()->getGameLevelType();
    // Level index 0 is reported as 1, which leaves 0 free to mean in sendWin that no win is
    // stored.
    int level = GameModelController::getInstance()->getGameLevel() + 1;
    int skill = MPlayerData::getInstance()->getCurSkill();
    int totalSkill = MPlayerData::getInstance()->getTotalSkill();
};

using Report = decltype(&GorvanLevelStatistics::levelFail_statistics);

void sendDefeat(Report report, ScreenRecordController::Result result) {
    const Attempt attempt;
    (GorvanLevelStatistics::getInstance()->*report)(attempt.levelType, attempt.level, attempt.skill, attempt.totalSkill,
                                                    ScreenRecordController::getInstance()->textForStatistics(result),
                                                    {});
}

} // namespace

void levelReport::keepWin() {
    const Attempt attempt;
    auto* game = GameModelController::getInstance();
    // There is a single slot: a later call replaces the figures, which lets the score grow, but
    // would also replace an earlier win not yet sent.
    Settings::getInstance()->setString(kKey,
                                       Json(Json::Object{{"levelType", attempt.levelType},
                                                         {"level", attempt.level},
                                                         {"shots", MPlayerData::getInstance()->getShootBubbleNum()},
                                                         {"score", game->getGameScore()},
                                                         {"stars", game->getGameStars()},
                                                         {"skill", attempt.skill},
                                                         {"totalSkill", attempt.totalSkill}})
                                           .dump());
}

void levelReport::sendWin(const std::string& record) {
    auto* settings = Settings::getInstance();
    const Json win = Json::parse(settings->getString(kKey));
    // Removed before sending, so that a second call finds nothing and the win is not counted
    // twice.
    settings->remove(kKey);
    if (win["level"].asInt() > 0)
        GorvanLevelStatistics::getInstance()->levelFinish_statistics(
            win["levelType"].asInt(), win["level"].asInt(), win["shots"].asInt(), win["score"].asInt(),
            win["stars"].asInt(), win["skill"].asInt(), win["totalSkill"].asInt(), record);
}

void levelReport::sendLoss() {
    sendDefeat(&GorvanLevelStatistics::levelFail_statistics, ScreenRecordController::kFailed);
}

void levelReport::sendQuit() {
    sendDefeat(&GorvanLevelStatistics::levelQuit_statistics, ScreenRecordController::kQuit);
}

/*
 * Keeps the figures of a finished level as one JSON string in the settings and passes them to the
 * level statistics later. A new keep() replaces what was stored, and send() takes the string out,
 * so one stored win is reported at most once.
 */
#include "Classes/Game/Controller/WinReport.h"

#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "engine/base/Json.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"

using namespace engine;

namespace {

constexpr const char* kKey = "unreportedWin";

} // namespace

void winReport::keep() {
    auto* game = GameModelController::getInstance();
    const MPlayerData* player = MPlayerData::getInstance();
    // The level index starts at 0 and is stored plus 1, so index 7 is kept as 8 and a stored win
    // has a level above 0.
    Settings::getInstance()->setString(
        kKey, Json(Json::Object{{"levelType", MapLevelController::getInstance()->getGameLevelType()},
                                {"level", game->getGameLevel() + 1},
                                {"shots", player->getShootBubbleNum()},
                                {"score", game->getGameScore()},
                                {"stars", game->getGameStars()},
                                {"skill", player->getCurSkill()},
                                {"totalSkill", player->getTotalSkill()}})
                  .dump());
}

void winReport::send(const std::string& record) {
    auto* settings = Settings::getInstance();
    const Json win = Json::parse(settings->getString(kKey));
    settings->remove(kKey);
    // A level of 0 or less cannot come from keep(), so there is no win to report.
    if (win["level"].asInt() > 0)
        GorvanLevelStatistics::getInstance()->levelFinish_statistics(
            win["levelType"].asInt(), win["level"].asInt(), win["shots"].asInt(), win["score"].asInt(),
            win["stars"].asInt(), win["skill"].asInt(), win["totalSkill"].asInt(), record);
}

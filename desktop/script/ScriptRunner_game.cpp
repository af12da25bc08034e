#include "Classes/Game/Controller/MPlayerData.h"
#include "Classes/Game/Controller/Stage.h"
#include "desktop/App.h"
#include "desktop/player/ComputerPlayer.h"
#include "desktop/script/ScriptRunner.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"

#include <filesystem>

using namespace engine;

namespace desktop {
namespace {

/// The first level without a tutorial.
constexpr int numberOfGrids = 4;

void store(const std::string& key, const std::string& value) {
    Settings* settings = Settings::getInstance();
    if (value == "true" || value == "false")
        settings->setBool(key, value == "true");
    else if (const auto number = tryNumber<int>(value))
        settings->setInt(key, *number);
    else
        settings->setString(key, value);
}

} // namespace

std::function<void()> ScriptRunner::ticker() {
    return [this] {
        if (_app.hasEnded())
            throw std::runtime_error("the game has ended itself");
        tick();
    };
}

void ScriptRunner::level(Words words) {
    if (const auto number = tryNumber<int>(words[0]); number && words.size() == 1)
        return enterLevel(ticker(), *number);
    const auto path = std::filesystem::absolute(_scriptPath).parent_path() / words[0];
    const std::string grid = FileUtils::getInstance()->readText(path);
    if (grid.empty())
        throw std::invalid_argument(path.string() + " is missing or empty");
    enterLevel(ticker(), words.size() > 1 ? toNumber<int>(words[1]) : numberOfGrids, grid);
}

void ScriptRunner::save(Words words) {
    if (words[0] == "levels")
        return passLevels(toNumber<int>(words[1]), words.size() > 2 ? toNumber<int>(words[2]) : 3);
    if (words.size() > 2)
        throw std::invalid_argument("only `levels` takes a second value");
    if (words[0] != "lives")
        return store(words[0], words[1]);
    // Losing them starts the wait for the next one.
    MPlayerData* player = MPlayerData::getInstance();
    player->setLife(MPlayerData::MaxLife);
    if (const int lost = MPlayerData::MaxLife - toNumber<int>(words[1]); lost > 0)
        player->subLife(lost);
}

void ScriptRunner::play(Words words) {
    if (words.size() > 1 && words[1] != "random")
        throw std::invalid_argument("after the shots comes nothing or `random`");
    if (!stage::launcher())
        throw std::invalid_argument("no level is running");
    const auto style = words.size() > 1 ? ComputerPlayer::Style::random : ComputerPlayer::Style::careful;
    ComputerPlayer player(ticker(), style, Random::freshSeed());
    if (words[0] == "end") {
        player.playToEnd();
        return;
    }
    int shots = toNumber<int>(words[0]);
    for (bool goesOn = player.waitForTurn(); goesOn && shots > 0; --shots)
        goesOn = player.shoot();
}

} // namespace desktop

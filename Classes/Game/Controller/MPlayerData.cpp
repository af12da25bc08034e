/*
 * Keeps the player's lives, level records and skill points in memory and writes changes through to
 * the settings. The first call of getInstance loads them, converting an older level format if one
 * is stored. Lives regrow by a stored start time: subLife starts the clock, and updateLife turns
 * the time passed into lives. Level records are held in _levels and, packed at fixed positions, in
 * one text that updatePlayerData rewrites. Level numbers count from 0.
 */
#include "Classes/Game/Controller/MPlayerData.h"

#include "Classes/Game/Controller/Base62Field.h"
#include "Classes/Game/Controller/MMapData.h"
#include "Classes/Game/GamePower/GamePowerLifeLuckLayer.h"
#include "Classes/Game/GameUI/NoNetworkLayer.h"
#include "Classes/GameApplication.h"
#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/NativeUtils.h"
#include "engine/base/Clock.h"
#include "engine/base/Json.h"
#include "engine/base/NotificationCenter.h"
#include "engine/files/Settings.h"

using namespace engine;

namespace {

constexpr const char* LifeKey = "PlayerLife";
constexpr const char* LifeTimeKey = "PlayerLifeTime";
constexpr const char* LevelsKey = "levelData2";
constexpr const char* OldLevelsKey = "levelData";
constexpr const char* IslandKey = "lastEnterIsland";
constexpr const char* TotalSkillKey = "playdata_totalSkill";
constexpr const char* AimLineKey = "data_aimline";

// Tells a player without a stored count, who gets the first lives, from one who has used up all
// lives and has 0 stored.
constexpr int NoStoredLife = -1;
constexpr int FirstLives = 3;
constexpr int ScoreOfUnlockedLevel = 1000;
constexpr int LifeDialogZ = 50;

// The saved text is the last unlocked level followed by one record a level.
constexpr Base62Field LastLevelField{0, 3};
constexpr size_t RecordWidth = 4;

// Each record is one digit of stars and three of score behind the three digits of the last level.
// Level 2 has its stars at 3 + 4 * 2 = 11 and its score from 12 to 14. Changing a width makes
// stored texts unreadable.
Base62Field starsField(int level) {
    return {LastLevelField.end() + RecordWidth * level, 1};
}

Base62Field scoreField(int level) {
    return {starsField(level).end(), RecordWidth - 1};
}

Settings& store() {
    return *Settings::getInstance();
}

std::string readLevelsText() {
    return CoreFunc::expandZeros(store().getString(LevelsKey));
}

void writeLevelsText(const std::string& text) {
    store().setString(LevelsKey, CoreFunc::compressZeros(text));
}

void writeRecord(std::string& text, int level, const MPlayerLevel& record) {
    starsField(level).write(text, record.getStars());
    scoreField(level).write(text, record.getHighScore());
}

bool areAllLevelsOpen() {
    return GameApplication::getIsLevelAllOpen();
}

// While all levels are opened by the application's switch nothing is saved, so playing that way
// leaves the stored progress alone.
bool canSave(int level) {
    return level >= 0 && level < MMapData::getInstance()->getMaxLevel() && !areAllLevelsOpen();
}

} // namespace

MPlayerData* MPlayerData::getInstance() {
    // Loading posts notifications whose observers ask for the instance, so it has to exist first.
    static auto* instance = new MPlayerData;
    static bool loaded = false;
    // The flag is set before loading starts, so a nested call returns the instance, perhaps half
    // loaded, instead of loading again.
    if (!std::exchange(loaded, true))
        instance->getPlayerData();
    return instance;
}

void MPlayerData::getPlayerData() {
    _totalSkill = store().getInt(TotalSkillKey);
    const int storedLife = store().getInt(LifeKey, NoStoredLife);
    // This comes before updateLife because full lives clear the stored start time, and updateLife
    // then has nothing to refund.
    setLife(storedLife == NoStoredLife ? FirstLives : storedLife);
    updateLife();

    _levels.clear();
    if (CompatibleOldUsers())
        return;
    const std::string text = readLevelsText();
    _lastLevel = LastLevelField.read(text);
    // The last unlocked level may have no record yet, so the loop stops before it, and earlier
    // still if the text is shorter.
    for (int level = 0; level < _lastLevel && starsField(level).position < text.size(); ++level)
        keepRecord(level, starsField(level).read(text), scoreField(level).read(text));
}

bool MPlayerData::CompatibleOldUsers() {
    const std::string oldText = store().getString(OldLevelsKey);
    if (oldText.empty())
        return false;

    // The new key is written before the old one is cleared, so that a kill in between loses nothing.
    const Json oldLevels = Json::parse(oldText);
    // Only the JSON form is converted here. It fills _levels on the way, and the result true tells
    // getPlayerData not to read the text again.
    if (oldLevels.isObject()) {
        std::string text;
        int level = 0;
        for (; level < MMapData::getInstance()->getMaxLevel(); ++level) {
            const Json& entry = oldLevels[std::to_string(level + 1)];
            if (entry.isNull())
                break;
            keepRecord(level, CoreFunc::string2Int(entry["s"].asString()), CoreFunc::string2Int(entry["h"].asString()));
            writeRecord(text, level, *_levels[level]);
        }
        // The old data has an entry for the open level too. Keys "1" to "5" end the loop at 5,
        // which makes index 4 the last unlocked level.
        _lastLevel = std::max(level - 1, 0);
        LastLevelField.write(text, _lastLevel);
        writeLevelsText(text);
    } else {
        // Text that is no JSON object moves to the new key unchanged, and the result false lets
        // getPlayerData read it from there.
        store().setString(LevelsKey, oldText);
    }
    store().setString(OldLevelsKey, "");
    return oldLevels.isObject();
}

void MPlayerData::keepRecord(int level, int stars, int highScore) {
    MPlayerLevel* record = MPlayerLevel::create();
    record->setStars(stars);
    record->setHighScore(highScore);
    _levels[level] = record;
}

void MPlayerData::reset() {
    _shots = 0;
    _gainedStars = 0;
    _readyGoFinished = false;
    _aimLineFinished = store().getBool(AimLineKey);
}

void MPlayerData::storeLife(int life) {
    _life = std::clamp(life, 0, MaxLife);
    store().setInt(LifeKey, _life);
    NotificationCenter::getInstance()->post(InfoUpdateNotification);
}

void MPlayerData::setLife(int life) {
    // At full lives nothing is left to regrow, so the clock stops; 0 stands for a stopped clock.
    if (life >= MaxLife)
        setLifeTime(0);
    storeLife(life);
}

void MPlayerData::addLife(int count) {
    // A long absence can yield a huge count. Capping it keeps the sum from overflowing, and
    // storeLife clamps the result to the maximum.
    if (count != 0)
        setLife(_life + std::min(count, MaxLife));
}

void MPlayerData::subLife(int count) {
    // A clock left running at full lives would refund this one at once.
    if (_lifeTime == 0 || _life == MaxLife)
        setLifeTime(turn2Second());
    storeLife(_life - count);
}

void MPlayerData::setLifeTime(int seconds) {
    _lifeTime = seconds;
    store().setInt(LifeTimeKey, seconds);
}

int MPlayerData::turn2Second() const {
    return static_cast<int>(Clock::now());
}

void MPlayerData::updateLife() {
    const int start = store().getInt(LifeTimeKey);
    if (start == 0)
        return setLifeTime(0);
    // A device clock that was set back takes no lives away.
    const int now = turn2Second();
    const int64_t elapsed = std::max<int64_t>(int64_t{now} - start, 0);
    addLife(static_cast<int>(elapsed / SecondsPerLife));
    // The unused remainder is carried over. If a life took 100 seconds, 250 seconds would give two
    // lives and put the new start 50 seconds back.
    setLifeTime(now - static_cast<int>(elapsed % SecondsPerLife));
}

void MPlayerData::addLifeLayer() {
    if (!IsNetwork())
        return NoNetworkLayer::LayerToScene();
    Node* scene = TzSceneMng::getInstance()->getUIScene();
    GamePowerLifeLuckLayer* dialog = GamePowerLifeLuckLayer::Layer();
    if (!scene || !dialog)
        return;
    dialog->onOkClick();
    scene->addChild(dialog, LifeDialogZ);
}

MPlayerLevel* MPlayerData::getUserLevel(int level) {
    if (const auto kept = _levels.find(level); kept != _levels.end())
        return kept->second;
    // A blank record is not put into _levels, so what is set on it is kept only if it is passed to
    // saveLevelData. The level equal to _lastLevel is open, the ones beyond are locked.
    MPlayerLevel* blank = MPlayerLevel::create();
    blank->setIsLock(level > _lastLevel);
    return blank;
}

int MPlayerData::getLastLevel() const {
    return areAllLevelsOpen() ? MMapData::getInstance()->getMaxLevel() - 1 : _lastLevel;
}

void MPlayerData::saveLevelData(int level, MPlayerLevel* record) {
    if (!record)
        return;
    // Saving a level opens the next one: level 4 raises _lastLevel to 5, while replaying level 2
    // leaves it at 5.
    _lastLevel = std::max(_lastLevel, level + 1);
    updatePlayerData(level, record);
}

void MPlayerData::updatePlayerData(int level, MPlayerLevel* record) {
    if (!record)
        return;
    std::string text = readLevelsText();
    // Without a stored text the level being saved decides how far the player is, so that the check
    // below lets it pass.
    if (text.empty())
        _lastLevel = level + 1;
    if (!canSave(level) || level >= _lastLevel)
        return;
    LastLevelField.write(text, _lastLevel);
    writeRecord(text, level, *record);
    writeLevelsText(text);
    record->setIsLock(false);
    _levels[level] = record;
}

void MPlayerData::unLockLevel(int count) {
    // A count of 5 saves levels 0 to 3, and saving level 3 opens level 4, the fifth, which gets no
    // record.
    for (int level = 0; level < count - 1; ++level) {
        MPlayerLevel* record = MPlayerLevel::create();
        record->setLevel(level);
        record->setHighScore(ScoreOfUnlockedLevel);
        saveLevelData(level, record);
    }
}

int MPlayerData::getTotalStarNum() const {
    int stars = 0;
    for (const auto& [level, record] : _levels)
        stars += record->getStars();
    return stars;
}

int MPlayerData::getLastEnterLevel() const {
    const int island = store().getInt(IslandKey, -1);
    return island == -1 ? 0 : island;
}

void MPlayerData::setLastEnterLevel(int island) {
    store().setInt(IslandKey, island);
    store().flush();
}

void MPlayerData::setTotalSkill(int points) {
    _totalSkill = points;
    store().setInt(TotalSkillKey, points);
    store().flush();
}

/*
 * Keeps the player's lives, level records and skill points in memory and writes each change to the
 * settings. The first getInstance loads everything: lives are restored and topped up for the time
 * that has passed, then the records are read, or converted from an older key. Every change of
 * lives ends in storeLife, which clamps, stores and announces it, while a separate start time
 * drives the refill. A finished level goes through saveLevelData, which moves the last unlocked
 * level on before updatePlayerData rewrites the saved text.
 */
#include "Classes/Game/Model/MPlayerData.h"

#include "Classes/Game/GamePower/GamePowerLifeLuckLayer.h"
#include "Classes/Game/GameUI/NoNetworkLayer.h"
#include "Classes/Game/Model/Base62Field.h"
#include "Classes/Game/Model/MMapData.h"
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

constexpr const char* kLifeKey = "PlayerLife";
constexpr const char* kLifeTimeKey = "PlayerLifeTime";
constexpr const char* kLevelsKey = "levelData2";
constexpr const char* kOldLevelsKey = "levelData";
constexpr const char* kIslandKey = "lastEnterIsland";
constexpr const char* kTotalSkillKey = "playdata_totalSkill";
constexpr const char* kAimLineKey = "data_aimline";

// Stored lives are clamped to 0 or more, so -1 can only mean that none were saved yet. A player
// with 0 lives is thus not taken for a new one.
constexpr int kNoStoredLife = -1;
constexpr int kFirstLives = 3;
constexpr int kScoreOfUnlockedLevel = 1000;
constexpr int kLifeDialogZ = 50;

// The saved text is the last unlocked level followed by one record a level.
constexpr Base62Field kLastLevelField{0, 3};
constexpr size_t kRecordWidth = 4;

// Level 0 has its stars at position 3 and its score at 4 to 6; level 2 has them at 3 + 4 * 2 = 11
// and at 12 to 14.
Base62Field starsField(int level) {
    return {kLastLevelField.end() + kRecordWidth * level, 1};
}

Base62Field scoreField(int level) {
    return {starsField(level).end(), kRecordWidth - 1};
}

Settings& store() {
    return *Settings::getInstance();
}

std::string readLevelsText() {
    return CoreFunc::expandZeros(store().getString(kLevelsKey));
}

void writeLevelsText(const std::string& text) {
    store().setString(kLevelsKey, CoreFunc::compressZeros(text));
}

void writeRecord(std::string& text, int level, const MPlayerLevel& record) {
    starsField(level).write(text, record.getStars());
    scoreField(level).write(text, record.getHighScore());
}

bool areAllLevelsOpen() {
    return GameApplication::getIsLevelAllOpen();
}

// While all levels are open for play, nothing is saved, so that the player's real progress stays
// as it was.
bool canSave(int level) {
    return level >= 0 && level < MMapData::getInstance()->getMaxLevel() && !areAllLevelsOpen();
}

} // namespace

MPlayerData* MPlayerData::getInstance() {
    // Loading posts notifications whose observers ask for the instance, so it has to exist first.
    static auto* instance = new MPlayerData;
    // The flag is set before loading starts, so an observer that asks for the instance meanwhile
    // gets it at once and does not load a second time.
    static bool loaded = false;
    if (!std::exchange(loaded, true))
        instance->getPlayerData();
    return instance;
}

void MPlayerData::getPlayerData() {
    _totalSkill = store().getInt(kTotalSkillKey);
    const int storedLife = store().getInt(kLifeKey, kNoStoredLife);
    // The stored lives have to be in place before updateLife adds to them. Full lives also clear
    // the start time here, and updateLife then has nothing to add.
    setLife(storedLife == kNoStoredLife ? kFirstLives : storedLife);
    updateLife();

    _levels.clear();
    if (CompatibleOldUsers())
        return;
    const std::string text = readLevelsText();
    _lastLevel = kLastLevelField.read(text);
    // Records are read up to the last unlocked level, which itself has none yet. A text that ends
    // early gives only the records that start within it.
    for (int level = 0; level < _lastLevel && starsField(level).position < text.size(); ++level)
        keepRecord(level, starsField(level).read(text), scoreField(level).read(text));
}

// True only if the records were converted and are already in memory. An old text that is no JSON
// object is copied as it is to the new key, and the caller then reads it from there.
bool MPlayerData::CompatibleOldUsers() {
    const std::string oldText = store().getString(kOldLevelsKey);
    if (oldText.empty())
        return false;

    // The new key is written before the old one is cleared, so that a kill in between loses nothing.
    const Json oldLevels = Json::parse(oldText);
    if (oldLevels.isObject()) {
        std::string text;
        int level = 0;
        // The old keys count from 1, and the first one missing ends the conversion. Entries "1" to
        // "5" give records 0 to 4 and a last level of 4.
        for (; level < MMapData::getInstance()->getMaxLevel(); ++level) {
            const Json& entry = oldLevels[std::to_string(level + 1)];
            if (entry.isNull())
                break;
            keepRecord(level, CoreFunc::string2Int(entry["s"].asString()), CoreFunc::string2Int(entry["h"].asString()));
            writeRecord(text, level, *_levels[level]);
        }
        _lastLevel = std::max(level - 1, 0);
        kLastLevelField.write(text, _lastLevel);
        writeLevelsText(text);
    } else {
        store().setString(kLevelsKey, oldText);
    }
    store().setString(kOldLevelsKey, "");
    return oldLevels.isObject();
}

void MPlayerData::keepRecord(int level, int stars, int highScore) {
    MPlayerLevel* record = MPlayerLevel::create();
    record->setStars(stars);
    record->setHighScore(highScore);
    _levels[level] = record;
}

// Only what belongs to a single game starts over; lives and level records stay.
void MPlayerData::reset() {
    _shots = 0;
    _gainedStars = 0;
    _readyGoFinished = false;
    _aimLineFinished = store().getBool(kAimLineKey);
}

void MPlayerData::storeLife(int life) {
    _life = std::clamp(life, 0, kMaxLife);
    store().setInt(kLifeKey, _life);
    NotificationCenter::getInstance()->post(kInfoUpdateNotification);
}

// Full lives need no refill, so the clock is stopped first, and the observers that storeLife
// notifies already find it at 0.
void MPlayerData::setLife(int life) {
    if (life >= kMaxLife)
        setLifeTime(0);
    storeLife(life);
}

// Capping the count keeps the sum from overflowing; anything above the maximum is cut off anyway.
// A count of 0 neither stores nor notifies.
void MPlayerData::addLife(int count) {
    if (count != 0)
        setLife(_life + std::min(count, kMaxLife));
}

// A clock that is already running goes on, so losing another life does not cost the time already
// waited for the next one.
void MPlayerData::subLife(int count) {
    // A clock left running at full lives would refund this one at once.
    if (_lifeTime == 0 || _life == kMaxLife)
        setLifeTime(turn2Second());
    storeLife(_life - count);
}

// Kept as text because the seconds are a 64-bit number. updateLife reads them back as a double,
// which is exact for whole numbers up to 2^53.
void MPlayerData::setLifeTime(std::int64_t seconds) {
    _lifeTime = seconds;
    store().setString(kLifeTimeKey, std::to_string(seconds));
}

std::int64_t MPlayerData::turn2Second() const {
    return Clock::now();
}

void MPlayerData::updateLife() {
    const auto start = static_cast<std::int64_t>(store().getDouble(kLifeTimeKey));
    if (start == 0)
        return setLifeTime(0);
    // A device clock that was set back takes no lives away.
    const std::int64_t now = turn2Second();
    const std::int64_t elapsed = std::max<std::int64_t>(now - start, 0);
    // The cap comes before the cast, so that even a very long absence fits into an int.
    addLife(static_cast<int>(std::min<std::int64_t>(elapsed / kSecondsPerLife, kMaxLife)));
    // The part of a life already waited for is carried over. If a life took 600 seconds, 1500
    // would give two lives and a start 300 seconds ago. After a clock set back, the start becomes
    // the present time.
    setLifeTime(now - elapsed % kSecondsPerLife);
}

void MPlayerData::addLifeLayer() {
    if (!IsNetwork())
        return NoNetworkLayer::LayerToScene();
    Node* scene = TzSceneMng::getInstance()->getUIScene();
    GamePowerLifeLuckLayer* dialog = GamePowerLifeLuckLayer::Layer();
    if (!scene || !dialog)
        return;
    dialog->onOkClick();
    scene->addChild(dialog, kLifeDialogZ);
}

// A level without a record gets a blank one that is not kept, so changes to it are lost unless it
// is saved. With a last level of 4, level 4 is open and level 5 locked.
MPlayerLevel* MPlayerData::getUserLevel(int level) {
    if (const auto kept = _levels.find(level); kept != _levels.end())
        return kept->second;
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
    // Has to come before the update, which refuses any level that is not below the last one.
    // Finishing level 4 opens level 5; replaying level 2 after that changes nothing here.
    _lastLevel = std::max(_lastLevel, level + 1);
    updatePlayerData(level, record);
}

// Rewrites one record within the whole saved text. Called directly, it does not unlock the next
// level, except when nothing has been saved yet. The object passed in is itself kept as the
// record, so later changes to it show in getTotalStarNum.
void MPlayerData::updatePlayerData(int level, MPlayerLevel* record) {
    if (!record)
        return;
    std::string text = readLevelsText();
    if (text.empty())
        _lastLevel = level + 1;
    if (!canSave(level) || level >= _lastLevel)
        return;
    kLastLevelField.write(text, _lastLevel);
    writeRecord(text, level, *record);
    writeLevelsText(text);
    record->setIsLock(false);
    _levels[level] = record;
}

// A count of 5 writes records for levels 0 to 3, which makes 4 the last unlocked level. Records
// that these levels already have are replaced, and a count of 1 or less does nothing.
void MPlayerData::unLockLevel(int count) {
    for (int level = 0; level < count - 1; ++level) {
        MPlayerLevel* record = MPlayerLevel::create();
        record->setLevel(level);
        record->setHighScore(kScoreOfUnlockedLevel);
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
    const int island = store().getInt(kIslandKey, -1);
    return island == -1 ? 0 : island;
}

void MPlayerData::setLastEnterLevel(int island) {
    store().setInt(kIslandKey, island);
    store().flush();
}

void MPlayerData::setTotalSkill(int points) {
    _totalSkill = points;
    store().setInt(kTotalSkillKey, points);
    store().flush();
}

/*
 * Prepares a level, hands it to the shooter and passes later events of play to the layers that
 * show them. A level runs through reset, the exchange of items with the recorder, the board
 * layout, the counts taken from that board, and a delayed camera descent that ends in enterGame. A
 * restart clears the scene's layers and then takes the same path. Delayed work goes into the
 * scene's agenda, which reset empties, so no task of one attempt reaches the next. Most calls look
 * the scene or one of its layers up first and do nothing when it is absent.
 */
#include "Classes/Game/Controller/GameCenterController.h"

#include "Classes/AdController.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/LevelReport.h"
#include "Classes/Game/Controller/ScorePopUps.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GamePower/GameItemLayer.h"
#include "Classes/Game/GamePower/GamePowerController.h"
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/GamePower/GamePowerType.h"
#include "Classes/Game/GameUI/GameBackdropLayer.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/GameUI/MGameOverLayer.h"
#include "Classes/Game/GameUI/MGameTopBar.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/GameUI/Shooter/MLineFunction.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/Guide/GuideLevelController.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Game/RollRing/RollRingShootProcessor.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/GetText.h"
#include "Classes/Tool/NativeUtils.h"
#include "Classes/Tool/Sound.h"
#include "engine/base/Log.h"
#include "engine/base/NotificationCenter.h"
#include "engine/text/Label.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"

#include <set>

using namespace engine;

namespace {

// Seconds for which the top of the board stays in view before the camera starts down.
constexpr float kDescentDelay = 0.6f;
constexpr int kStepsOfWarning = 10;
constexpr int kWarningZ = 10001;
constexpr const char* kWarningTextId = "1106";
constexpr float kWarningTextWidth = 560;
constexpr const char* kPauseBannerPosition = "103";

// Levels are counted from 0 inside the game and from 1 in reports, so level 0 is reported as 1.
int levelNumber() {
    return GameModelController::getInstance()->getGameLevel() + 1;
}

void reportFirstLevel() {
    if (levelNumber() == 1)
        statisticsLevelForFirstAndNoUm("1b");
}

/// Opens the first step of the record, or fires the first one of a playback.
void startRecorder() {
    // A playback takes precedence, and a recorder that does neither is left alone.
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    if (recorder->isPlayingBack())
        recorder->playStart();
    else if (recorder->isRecording())
        recorder->createStepData();
}

// Read by gameCache, so that the first use of a sound during play need not load it.
constexpr std::array kLevelSounds{
    "_BubblePong-03.mp3", "_BubblePong-05.mp3", "_BubblePong-09.mp3", "_ba_swap.mp3",       "_ba_throw.mp3",
    "_fantan.mp3",        "feidieguang.mp3",    "girl_wow.mp3",       "jingshijingshi.mp3", "kaixiangzi_1.mp3",
    "kl_5_01.mp3",        "setting.mp3",        "sound_time_1.mp3",   "sound_time_2.mp3",   "_GameIn_StarGetEnd.mp3",
    "_SFX_Bounce1.mp3",   "_SFX_Bounce2.mp3",   "_SFX_Bounce3.mp3",   "_JM_Lose.mp3",       "_SFX_Pet_Save.mp3",
    "level_pass_0.mp3",   "level_pass_1.mp3"};

} // namespace

// Created at the first call and never deleted, which is why tasks and callbacks may capture a
// plain pointer to it.
GameCenterController* GameCenterController::getInstance() {
    static auto* instance = new GameCenterController;
    return instance;
}

// Starts with an empty model, because outcome() dereferences _game and may be asked before the
// first level is entered.
GameCenterController::GameCenterController() : _game(GameModel::create()) {
    MLineFunction::makeInstance(CoreFunc::kDesignWidth, CoreFunc::kDesignHeight);
    // Whoever leaves during the celebration keeps what it has brought so far.
    NotificationCenter::getInstance()->addObserver(this, GameModel::kScoreNotification, [this](const Notification&) {
        // Scores also change during play, when nothing may be saved yet; only a celebrated win is
        // written again with each change.
        if (outcome().isCelebrated())
            saveResult();
    });
}

GameCenterController::~GameCenterController() = default;

// Without a scene there is no agenda, and the task is dropped instead of being run at once.
void GameCenterController::after(float seconds, std::function<void()> task) {
    if (MNorGameScene* scene = stage::scene())
        scene->getAgenda().add(seconds, std::move(task));
}

// Differs from after only in the kind of entry, by which the agenda tells effects from changes to
// the game.
void GameCenterController::showLater(float seconds, std::function<void()> show) {
    if (MNorGameScene* scene = stage::scene())
        scene->getAgenda().add(seconds, std::move(show), Agenda::Kind::Show);
}

// The order matters: pending tasks go first, then what is left of the old attempt is settled, and
// only then are the shared models cleared.
void GameCenterController::reset() {
    if (MNorGameScene* scene = stage::scene())
        scene->getAgenda().clear();
    _loader.reset();
    // saveResult may have left a win with levelReport, so this comes before the player and level
    // data are reset.
    levelReport::sendWin();
    // outcome() reads through _game, so the model has to be taken over before the next line clears
    // the outcome; otherwise the previous attempt's outcome would be cleared instead.
    _game = GameModelController::getInstance()->getGameModel();
    outcome() = {};
    _playedGameOver = false;
    setMoveUp(nullptr);
    setMoveDown(nullptr);

    MBubbleMng::getInstance()->reset();
    GameModelController::getInstance()->reset();
    MMapData::getInstance()->reset();
    MPlayerData::getInstance()->reset();
    GamePowerController::getInstance()->setIsUsingPower(power::kNone);
    GamePowerLuckController::getInstance()->setLuckBoxStepNum(0);
    ScreenRecordController::getInstance()->reset();
    // Taken last, from the player data as it stands after its own reset. saveResult measures
    // gained stars against this: with 2 here and 3 at the end, one star counts as gained.
    _starsBefore =
        MPlayerData::getInstance()->getUserLevel(GameModelController::getInstance()->getGameLevel())->getStars();
}

void GameCenterController::beforeEnterGame(Gameplay gameplay) {
    reset();
    // Set after the reset and before the layout, which asks getGameplayModelRing whether to add
    // the rings.
    _gameplay = gameplay;
    GameModelController* game = GameModelController::getInstance();
    const int level = game->getGameLevel();
    log::info("进入第%d关", level + 1);
    AdController::getInstance()->setIsRequestRewardVideo(false);
    MGameLayer* gameLayer = stage::gameLayer();
    if (!gameLayer)
        return;

    // Items are settled before the shots are refilled and the launcher gets its first bubble, so
    // that both find the choices of a playback in place.
    syncItemsWithRecorder(level);
    layOutBoard(gameLayer->getBattleLayer(), level);

    // The counts come from the finished board, so they can only be taken after layOutBoard.
    const MBubbleMng* board = MBubbleMng::getInstance();
    game->setBubbleNum(board->getSumOfBubbles());
    game->setBuddyNum(board->getNumOfBuddyBubbles());
    game->refillSteps();
    game->setGameScoreStandard();

    if (MShooterLayer* launcher = stage::launcher())
        launcher->initShootBubble();
    // The camera first jumps to the top of a high board; the descent follows 0.6 seconds later and
    // leads to enterGame, whether or not there is a way to travel.
    initCameraPostion();
    showLater(kDescentDelay, [this] { moveCameraDown(); });
    gameCache();
}

void GameCenterController::layOutBoard(Node* battleLayer, int level) {
    // The loader is kept as a member because getBubbleLoader hands it out during the level; the
    // next reset destroys it.
    _loader = MBubLoader::create();
    _loader->preLoadBubbles();
    // The actor at the centre of the rings is the level's buddy.
    if (getGameplayModelRing())
        MMapData::getInstance()->setIsHaveBuddyLevel(true);
    MBubbleMng::getInstance()->configUI(battleLayer, _loader->getBubbleMap());
    if (getGameplayModelRing())
        RollRingShootProcessor::getInstance()->hostLevel(battleLayer, level);
}

// In a playback the record decides which items count as used; in a recording the player's items
// are written into the record. Otherwise nothing is changed.
void GameCenterController::syncItemsWithRecorder(int level) {
    ScreenRecordController* recorder = ScreenRecordController::getInstance();
    GamePowerController* items = GamePowerController::getInstance();
    GameModel* model = GameModelController::getInstance()->getGameModel();
    if (recorder->isPlayingBack()) {
        model->setIsUsedPower(power::kSwap, recorder->isUseSwopBubble());
        model->setIsUsedPower(power::kAimLine, recorder->isUseAimLine());
        // The number is set even when it is 0, so a count left from earlier does not leak into the
        // playback. With 3 recorded shots the count becomes 3 and the item is marked as used as
        // well.
        items->setPowerNumForType(power::kExtraShots, recorder->getAddShootBubbleNum());
        if (recorder->getAddShootBubbleNum() > 0)
            model->setIsUsedPower(power::kExtraShots, true);
    } else if (recorder->isRecording()) {
        // The level's record is opened before the item choices are written into it.
        recorder->levelStart(MapLevelController::getInstance()->getGameLevelType(), level + 1);
        recorder->setIsUseSwopBubble(useItem(power::kSwap));
        recorder->setIsUseAimLine(useItem(power::kAimLine));
        // An item that was not used is recorded as 0, which a playback reads as not used.
        recorder->setAddShootBubbleNum(useItem(power::kExtraShots) ? items->getPowerNumForType(power::kExtraShots) : 0);
    }
}

void GameCenterController::gameCache() {
    GuideLevelController* guide = GuideLevelController::getInstence();
    const int level = GameModelController::getInstance()->getGameLevel();
    if (!guide->isGuideLevelFinished(MMapData::getInstance()->getGuideLevelType(level)))
        guide->cacheGuideLevelLayer();

    // Each id is cached once, however many bubbles carry it: ids 4, 4 and 7 lead to two calls.
    std::set<int> cachedIds;
    for (auto [index, bubble] : MBubbleMng::getInstance()->getBubbleMap()) {
        if (cachedIds.insert(bubble->getID()).second)
            bubble->cache();
    }
    for (const char* sound : kLevelSounds)
        Sound::Shared()->preload(sound);
    scorePopUps::fillStock();
    // Read and dropped, so that their files are parsed before the moment of winning.
    QCoreLayer::Layer("YouWin");
    MGameOverLayer::Layer();
}

// Needs a scene that is still on stage: its layers are reset in place and not built anew.
void GameCenterController::restart(Gameplay gameplay) {
    MNorGameScene* scene = stage::scene();
    if (!scene)
        return;
    // The bubbles leave their layer first, before the manager that is asked to remove them is
    // reset.
    MBubbleMng::getInstance()->removeAllBubbleFromLayer();
    MBubbleMng::getInstance()->reset();
    // The top bar chooses its icon by it.
    _gameplay = gameplay;
    scene->getMGameTopBar()->renewGameTop();
    scene->resetGameTouch();
    scene->closeGameTouch();
    scene->closeAlertEffect();
    scene->getGameItemLayer()->resetGameItemLayer();
    scene->getMEFXShootingRole()->resetMefxShootRole();
    scene->getShootLayer()->resetShootLayer();
    scene->getMGameLayer()->resetGameLayer();
    // A hurried descent may have left the backdrop at a higher speed.
    if (GameBackdropLayer* backdrop = scene->getGameBackdropLayer())
        backdrop->setSpeed(1);
    beforeEnterGame(gameplay);
    // speedupMoveCamera returns early while the hurried speed is set, so a value left from the
    // last attempt would make it ignore a touch.
    _cameraSpeed = 1;
    // A loss has stopped it.
    Sound::Shared()->restartBackgroundMusic();
}

void GameCenterController::pause() {
    if (!stage::scene())
        return;
    MSettingController::getController()->openView();
    SetBannerOffsetForPosition(kPauseBannerPosition);
}

void GameCenterController::setShootBubble(MBubble* bubble) {
    if (MShooterLayer* launcher = stage::launcher())
        launcher->setShootBubble(bubble);
}

// Only asks whether the item is marked as used in the current model; it spends nothing.
bool GameCenterController::useItem(int type) const {
    return GameModelController::getInstance()->isUsedPower(type);
}

// Runs when the camera has reached the bottom, or at once if it was there already.
void GameCenterController::enterGame() {
    const int level = GameModelController::getInstance()->getGameLevel();
    if (!MMapData::getInstance()->isPlayable(level)) {
        log::error("Level %d has no shots and cannot be played; back to the map. Rebuild the assets.", level + 1);
        // Given up, so that nothing still pending can win or lose the level. Unlike quit, this
        // takes no life.
        decide(LevelEnd::GivenUp);
        return TzSceneMng::getInstance()->startScene(TzSceneMng::kTargetMap);
    }
    if (MEFXShootingRole* role = stage::role())
        role->playInAnim();
}

void GameCenterController::beginLevel() {
    reportFirstLevel();
    GorvanLevelStatistics::getInstance()->levelStart_statistics(MapLevelController::getInstance()->getGameLevelType(),
                                                                levelNumber());
    startRecorder();
}

// Takes the same steps as beginLevel but sends the start through onEvent_startLevel; calling both
// for one entry would start the recorder twice.
void GameCenterController::announceLevelStart() {
    reportFirstLevel();
    onEvent_startLevel(MapLevelController::getInstance()->getGameLevelType(), levelNumber());
    startRecorder();
}

void GameCenterController::efx_roleShoot() {
    if (MEFXShootingRole* role = stage::role())
        role->shoot();
    GameModelController* game = GameModelController::getInstance();
    game->spendShot();
    // Tested after the shot is spent and for equality, so the warning comes with the shot that
    // leaves exactly ten and not with the ones after it.
    if (game->getStepNum() == kStepsOfWarning) {
        lastTenBall();
        playComboRoleEffect("nervous");
    }
}

void GameCenterController::efx_roleLose() {
    if (MEFXShootingRole* role = stage::role())
        role->lose();
}

void GameCenterController::efx_roleWin() {
    if (MEFXShootingRole* role = stage::role())
        role->win();
}

void GameCenterController::playComboRoleEffect(const std::string& name) {
    if (MEFXShootingRole* role = stage::role())
        role->playCosPlayRoleAnim(name);
}

void GameCenterController::playComboEffectFinish(Node* effect) {
    effect->removeFromParent();
}

void GameCenterController::lockFinished(Node* lock) {
    lock->removeFromParent();
}

void GameCenterController::lastTenBall() {
    // The layer is read only when there is a scene to put it in, and a null layer just means no
    // warning.
    QCoreLayer* warning = stage::scene() ? QCoreLayer::Layer("LastTenBall") : nullptr;
    if (!warning)
        return;
    if (Node* content = warning->getSbxVarByName<Node>("controlNode"))
        CoreFunc::SmartScaleHeightNoContentSize(content);
    // The text goes in before the label is shrunk, because the width to fit depends on it.
    if (Label* label = warning->getSbxVarByName<Label>("lb")) {
        label->setString(GetText::Shared()->getStr(kWarningTextId));
        label->shrinkToWidth(kWarningTextWidth);
    }
    stage::scene()->addChild(warning, kWarningZ);
    warning->playAnim("open", {}, true);
}

// Only changes the scene: unlike quit, it neither decides the level nor takes a life.
void GameCenterController::exitWithOutWarning_Retry() {
    TzSceneMng::getInstance()->openUILevelScene(0);
}

void GameCenterController::exitWithOutWarning_Main() {
    TzSceneMng::getInstance()->openUIIslandScene();
}

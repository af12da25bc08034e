/*
 * Judges each turn and carries a level to its one end: won, lost or given up. checkGameOver picks
 * the goal, and concludeTurn then wins, starts the wait for the last shot's effects, or lets play
 * go on. Every end passes through decide, which lets only the first one through, and
 * LevelOutcome's stages keep later steps from running twice. A loss greys the board, waits for the
 * effects and opens the popup; a win drops the board, pops the bonus bubbles, shows a banner and
 * then opens it. The result is saved at the win and again as the celebration adds to it.
 */
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/Controller/LevelReport.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/GamePower/GamePowerLuckController.h"
#include "Classes/Game/GameUI/BuddyLayer.h"
#include "Classes/Game/GameUI/MGameLayer.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/HertSytem/HertController.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/Record/ScreenRecordController.h"
#include "Classes/Game/RollRing/RollRingModule.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Game/Setting/MSettingController.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/NativeUtils.h"
#include "Classes/Tool/Sound.h"
#include "Classes/VqPlantformController.h"
#include "engine/base/NotificationCenter.h"
#include "engine/base/Strings.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtilsVideo.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"

using namespace engine;

namespace {

// Added to the end of the effects, both before the last shot is judged and before the popup of a
// loss.
constexpr float kPauseBeforeFailing = 0.5f;
constexpr float kPauseBeforeWinBanner = 1;
constexpr const char* kOfferPlacement = "BeforeLevelFail";
constexpr const char* kWinBannerTimeline = "1";
constexpr int kWinBannerZ = 500;
constexpr int kTopWinBannerZ = 10001;
// This and the next limit are compared with the level counted from 0, so 3 means the fourth level.
constexpr int kFirstLevelWithoutTempVip = 3;
constexpr int kFirstLevelWithSpiderBanner = 10;

MBubbleMng& board() {
    return *MBubbleMng::getInstance();
}

GameModelController& gameControl() {
    return *GameModelController::getInstance();
}

/// Null when there is nothing to play, and the win has to go on without.
QCoreLayer* addWinBanner(const char* file, int z) {
    // Played before the checks, so a win is heard even when no banner can be shown.
    Sound::Shared()->playSoundEffect("_JM_Win.mp3");
    QCoreLayer* banner = stage::scene() ? QCoreLayer::Layer(file) : nullptr;
    if (!banner || banner->getAnimTime(kWinBannerTimeline) <= 0)
        return nullptr;
    stage::scene()->addChild(banner, z);
    return banner;
}

} // namespace

// Belongs to the attempt on stage, not to whichever model the model controller currently holds.
LevelOutcome& GameCenterController::outcome() const {
    return _game->getOutcome();
}

// An undecided level also reads as Ended while it is halted; isDecided tells the two apart.
GameCenterController::GameStatus GameCenterController::getGameStatus() const {
    if (!outcome().isPlaying())
        return GameStatus::Ended;
    return outcome().isResumed() ? GameStatus::Resumed : GameStatus::Playing;
}

void GameCenterController::setGameStatus(GameStatus status) {
    if (status == GameStatus::Ended)
        outcome().halt();
    else
        outcome().resume(status == GameStatus::Resumed);
}

bool GameCenterController::isDecided() const {
    return outcome().isDecided();
}

bool GameCenterController::isPopFinished() const {
    return outcome().isPopFinished();
}

bool GameCenterController::isBox2dDropFinished() const {
    return outcome().isDropFinished();
}

bool GameCenterController::checkGameOver(float delay) {
    if (!outcome().isPlaying())
        return true;
    // A late check of an earlier turn must not call the level lost while its last shot is still flying.
    if (board().getPreBubble())
        return false;
    // Comes before the test for buddies, because layOutBoard marks a ring level as a buddy level
    // too. The other way round, the rings would be judged by the buddies left on the board.
    if (getGameplayModelRing())
        return checkRollRingLevelOver(delay);
    if (MMapData::getInstance()->getIsHaveBuddyLevel())
        return checkNormalLevelOver(delay);
    checkNoBuddyLevelOver(delay);
    return true;
}

bool GameCenterController::checkNormalLevelOver(float delay) {
    return concludeTurn(Goal::Buddies, isReached(Goal::Buddies), delay);
}

bool GameCenterController::checkNoBuddyLevelOver(float delay) {
    return concludeTurn(Goal::FirstRow, isReached(Goal::FirstRow), delay);
}

// The rings have their own test for a win; only what follows it is shared with the other levels.
bool GameCenterController::checkRollRingLevelOver(float delay) {
    return concludeTurn(Goal::FirstRow, RollRingModule::getInstance()->validateIsGameOver(), delay);
}

// One bubble that is not special settles it with false. A board of special bubbles with an
// IronBuddy among them gives true, and an empty board gives false.
bool GameCenterController::checkSpecialGameOver() const {
    using namespace BubbleId;
    bool strandedBuddy = false;
    for (auto [index, bubble] : board().getBubbleMap()) {
        if (!bubble->isSpecial())
            return false;
        strandedBuddy |= isAnyOf(bubble->getID(), CoinBuddy, RotateBuddy, FlyBuddy, IronBuddy);
    }
    return strandedBuddy;
}

// Besides freeing all buddies, it counts as reached when checkSpecialGameOver finds that the rest
// cannot be freed.
bool GameCenterController::isReached(Goal goal) const {
    if (goal == Goal::Buddies)
        return board().getNumOfBuddyBubbles() <= 0 || checkSpecialGameOver();
    return MMapData::getInstance()->getBuddyNum() >= MMapData::kMaxBuddyNum;
}

bool GameCenterController::concludeTurn(Goal goal, bool won, float delay) {
    // Done for each turn whatever its result, and before a win drops the board; an end other than
    // 0 makes the shooter cheer.
    const float comboEnd = board().handleComboEffect(delay);
    // Winning is tested before the shots, so a last shot that reaches the goal wins.
    if (won)
        winLevel(goal, delay, comboEnd != 0);
    else if (gameControl().outOfStep())
        runOutOfSteps(goal, delay);
    else
        showLater(delay, [] { board().moveToRightPlace(); });
    return won;
}

// Callers must stop when this answers false: the level already has another end, and its steps are
// under way.
bool GameCenterController::decide(LevelEnd end) {
    if (!outcome().decide(end))
        return false;
    MSettingController::getController()->closeViewFinish();
    // Whoever gives up sees the question leave with the level.
    if (end != LevelEnd::GivenUp)
        HertController::getInstance()->closeHertLayerFinished();
    return true;
}

void GameCenterController::winLevel(Goal goal, float delay, bool cheer) {
    if (!decide(LevelEnd::Won))
        return;
    if (stage::scene())
        stage::scene()->closeGameTouch();
    bool comboShown = false;
    // The moment when the drop ends is kept, because dropAllBubblesFinished starts the bonus
    // bubbles by it as well.
    _winDelay = board().dropAllBubbles(delay, &comboShown);
    if (MShooterLayer* launcher = stage::launcher())
        launcher->setShootRoleState(MShooterLayer::kLevelOver);
    if (cheer || comboShown)
        efx_roleWin();
    if (goal == Goal::FirstRow)
        board().addNoBuddyBubbleFlyDelay();
    popBonusBubbles(_winDelay);
    // Whoever leaves during the celebration has won all the same.
    saveResult();
}

void GameCenterController::runOutOfSteps(Goal goal, float delay) {
    // Two judges would wait for each other.
    if (!outcome().halt())
        return;
    const ScreenRecordController* recorder = ScreenRecordController::getInstance();
    // A record that goes on shows that its player took the extra shots.
    if (goal == Goal::Buddies && recorder->isPlayingBack() && recorder->hasCurrentStep())
        return VqPlantformController::getInstance()->onVideoFinishCallBack("");
    // A turn whose effects end in 1.2 seconds is judged after 1.7.
    after(delay + kPauseBeforeFailing, [this, goal] { judgeLastShot(goal); });
}

/// What the last shot set going may change the board, or bring more shots, long after its turn has been judged.
void GameCenterController::judgeLastShot(Goal goal) {
    // The player may have left, or the level may have ended another way, during the wait.
    if (isDecided())
        return;
    if (isReached(goal)) {
        // The waiting is over, so the win starts without delay.
        winLevel(goal, 0, false);
    } else if (!gameControl().outOfStep()) {
        // Play was halted by runOutOfSteps and has to be taken up again before the launcher gets a
        // new bubble.
        outcome().resume(false);
        stage::launcher()->refreshShootBubble();
        board().moveToRightPlace();
    } else if (const auto change = stage::scene()->getAgenda().secondsToNextChange()) {
        // If the next change is due in 2 seconds, the board is judged again then, and as often as
        // further changes turn up.
        after(*change, [this, goal] { judgeLastShot(goal); });
    } else {
        gameLastTen();
    }
}

/// A long blast may outlast the level, and its points belong to the result.
void GameCenterController::afterLastEffect(std::function<void()> close) {
    // Asked again after each wait, since an effect may have started another one meanwhile. Without
    // a scene there is nothing to wait for.
    const float wait = stage::scene() ? stage::scene()->getAgenda().secondsLeft() : 0;
    if (wait > 0)
        after(wait, [this, close = std::move(close)] { afterLastEffect(close); });
    else
        close();
}

void GameCenterController::gameLastTen() {
    if (isDecided())
        return;
    gtuser2::GTUser::getInstance()->shouldDisplayPlacement(kOfferPlacement);
    // With no video to offer, the level fails at once; otherwise it stays undecided while the
    // offer is open.
    if (!ad::AdUtils::shared()->getVideoUtils()->hasVideo("LevelFail"))
        return gameFailed();
    gtuser2::GTUser::getInstance()->hasDisplayPlacement(kOfferPlacement, false, "null");
    PromptBoxController::getController()->openAdd5BubbleLayer();
}

// Only records the cause in the outcome; it does not fail the level, which the caller does next.
void GameCenterController::killGame(MDeadType cause) {
    outcome().kill(cause);
}

void GameCenterController::beforeGameFailed(float delay) {
    after(delay, [this] { gameFailed(); });
}

void GameCenterController::gameFailed() {
    // An accepted offer does not decide the level, but a win or a departure does, and then no loss
    // may follow.
    if (!decide(LevelEnd::Lost))
        return;
    GamePowerLuckController::getInstance()->addGameLevelFailedTimes(1);
    const float greyTime = board().changeAllGrey();
    if (MShooterLayer* launcher = stage::launcher())
        launcher->setShootRoleState(MShooterLayer::kLevelLost);
    // If greying takes 1 second, the first wait lasts 1.5, and effects still running after that
    // prolong it.
    after(greyTime + kPauseBeforeFailing, [this] { afterLastEffect([this] { gameAfterFailed(); }); });
    Sound::Shared()->stopBackgroundMusic();
    Sound::Shared()->playSoundEffect("_JM_Lose.mp3");
}

void GameCenterController::gameAfterFailed() {
    // Entered once per attempt, so that the popup, the life and the report cannot come twice.
    if (!outcome().goOn(LevelOutcome::Stage::Complete))
        return;
    gameControl().saveStar(0);
    // The popup shows the life go that it still finds.
    openEndPopup(false);
    if (doesLossCostLife())
        MPlayerData::getInstance()->subLife(1);
    levelReport::sendLoss();
}

// Decides first, so that a judge or a failure still pending finds the level ended and returns. The
// life is taken whatever the power type is.
void GameCenterController::quit(bool forRetry) {
    if (!decide(LevelEnd::GivenUp))
        return;
    MPlayerData::getInstance()->subLife(1);
    TzSceneMng::getInstance()->startScene(forRetry ? TzSceneMng::kTargetLevelDialog : TzSceneMng::kTargetMap);
    levelReport::sendQuit();
}

bool GameCenterController::doesLossCostLife() {
    return VqPlantformController::getInstance()->getHertPowerType() == 0;
}

// Shared by both ends. Without a scene only the music is resumed.
void GameCenterController::openEndPopup(bool won) {
    // A win has paused it for its fanfares.
    Sound::Shared()->resumeBackgroundMusic();
    if (MNorGameScene* scene = stage::scene()) {
        scene->closeGameTouch();
        scene->updateMGameOverLayer(won, gameControl().getGameLevel());
    }
}

// The shots left are turned into bonus bubbles that start from the shooter, or from Origin when
// there is no role or touch node. The delay is returned unchanged.
float GameCenterController::popBonusBubbles(float delay) {
    const Node* pivot = stage::role() ? stage::role()->getNodeTouch() : nullptr;
    const Vec2 from = CoreFunc::ConvertToSmartScaleSpace(pivot ? pivot->getWorldPosition() : Origin);
    if (MGameLayer* gameLayer = stage::gameLayer())
        gameLayer->popBubbles(gameControl().getStepNum(), delay, from);
    if (BuddyLayer* buddies = stage::buddyLayer())
        buddies->buddiesCheer();
    return delay;
}

void GameCenterController::beforeGameSuccess(float delay) {
    after(delay, [this] { popFinished(); });
}

// Refused when the outcome cannot enter this stage, so a repeated call does not bring a second
// banner.
void GameCenterController::popFinished() {
    if (outcome().goOn(LevelOutcome::Stage::Popped))
        after(kPauseBeforeWinBanner, [this] { gameSuccess(); });
}

void GameCenterController::gameSuccess() {
    // May run twice, from the banner's keyframe and from its end; the stage test in
    // gameSuccessAnimFinished lets the first one through.
    const auto complete = [this] { afterLastEffect([this] { gameSuccessAnimFinished(); }); };
    QCoreLayer* banner = addWinBanner("YouWin", kWinBannerZ);
    if (!banner)
        return complete();
    // The banner's keyframe completes the win; its end does so for a banner without one.
    banner->setCallFuncCallback([complete](Node*, int) { complete(); });
    banner->playAnim(kWinBannerTimeline, complete, true);
}

void GameCenterController::showYouWin(bool finish) {
    // The level is counted from 0, so the other banner begins with the eleventh level of the story
    // mode.
    const bool spider = screen::isStoryMode() && gameControl().getGameLevel() >= kFirstLevelWithSpiderBanner;
    const auto done = [this, spider, finish] {
        if (!spider)
            finish ? gameSuccessAnimFinished() : showYouWinFinish();
    };
    if (QCoreLayer* banner = addWinBanner(spider ? "YouWin_Spider" : "YouWin", kTopWinBannerZ))
        banner->playAnim(kWinBannerTimeline, done, true);
    else
        done();
}

void GameCenterController::showYouWinFinish() {
    if (outcome().reportEnd())
        gameSuccessAnimFinished();
}

// The end of the drop has to be accepted by reportDrop and then by reportEnd before it completes
// the win.
void GameCenterController::box2dDropFinished() {
    if (outcome().reportDrop())
        showYouWinFinish();
}

void GameCenterController::gameSuccessAnimFinished() {
    // Several paths lead here, and the first to arrive completes the level.
    if (!outcome().goOn(LevelOutcome::Stage::Complete))
        return;
    // Saved before the popup and the notification, so that whoever reads the player data then
    // finds the final result.
    saveResult();
    openEndPopup(true);
    NotificationCenter::getInstance()->post(MPlayerData::kInfoUpdateNotification);
    if (outcome().isWon()) {
        if (gameControl().getGameLevel() >= kFirstLevelWithoutTempVip)
            SetIsTempVip(false);
        levelReport::sendWin(ScreenRecordController::getInstance()->textForStatistics(ScreenRecordController::kWon));
    }
    // For callers that did not come through winLevel. It asks the outcome directly, so no menu is
    // closed here.
    outcome().decide(LevelEnd::Won);
}

// May be called many times in one attempt. Stars are measured from the state before the attempt,
// so repeated calls do not add up.
void GameCenterController::saveResult() {
    MPlayerData* player = MPlayerData::getInstance();
    const int level = gameControl().getGameLevel();
    MPlayerLevel* record = player->getUserLevel(level);
    // With 1 star before and 3 now the gain is 2; a replay that does worse gives a negative number
    // and leaves the stars as they were.
    const int gainedStars = gameControl().getGameStars() - _starsBefore;
    if (gainedStars > 0) {
        player->setGainStars(gainedStars);
        record->setStars(gameControl().getGameStars());
    }
    record->setHighScore(std::max(record->getHighScore(), gameControl().getGameScore()));

    const bool unlocksNext = level == player->getLastLevel();
    // The mark outlasts this call: once a result has been written, later calls update it even if
    // the level is no longer the last one.
    if (unlocksNext || gainedStars > 0)
        outcome().markSaved();
    // The first pass of the newest level and a better replay are written by different calls; a
    // replay without more stars, and not saved before, reaches neither.
    if (unlocksNext)
        player->savePlayerData(level, record);
    else if (outcome().isSaved())
        player->updatePlayerData(level, record);
    // Kept for a player who leaves before the popup; reset calls sendWin again.
    if (outcome().isWon())
        levelReport::keepWin();
}

void GameCenterController::gameLevelPass() {
    // Level 4, counted from 0, is stored under the key "islevelPass5".
    Settings::getInstance()->setString(format("%s%d", "islevelPass", gameControl().getGameLevel() + 1), "win");
}

/*
 * Plays the return from a level: the stars just gained, then the opening of a newly unlocked
 * level, the marker's move to it and the dialog that follows. A new level is recognised by the
 * marker's level being one behind the last level, and the chain keeps that gap until the marker
 * sets off. Animation callbacks carry control from step to step, so a step that ends early must
 * still release the lock it was to end. In story mode the chain may turn off to the spider's
 * story, the burning of a web or the box for hearts.
 */
#include "Classes/Game/Home/Map/Island/MapLayer.h"
#include "Classes/Game/Home/Map/Island/MapLayer2.h"
#include "Classes/Game/Home/Map/LevelLook.h"
#include "Classes/Game/Home/MapLevelController.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Game/Model/MPlayerData.h"
#include "Classes/Game/PromptBox/EvaluateController.h"
#include "Classes/Game/PromptBox/PromptBoxController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Tool/CoreFunc.h"
#include "engine/action/Actions.h"
#include "engine/base/Strings.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int kStarsLock = 6169;
constexpr float kMarkerLift = 100;
constexpr float kMarkerSeconds = 0.8f;
constexpr float kCloudSeconds = 2;

int playedLevel() {
    return MPlayerData::getInstance()->getLastEnterLevel();
}

int playedStars() {
    return GameModelController::getInstance()->getGameStars();
}

int gainedStars() {
    return MPlayerData::getInstance()->getGainStars();
}

bool hasNewStars() {
    // Saved 2 and played 3 counts as new, and so does saved 3, played 3 with 1 gained, where the
    // result is already stored. Saved 3 and played 2 does not, nor does any result while nothing
    // is saved.
    const int saved = savedStars(playedLevel());
    return saved > 0 && (playedStars() > saved || (playedStars() == saved && gainedStars() != 0));
}

std::string starTimeline(int saved) {
    // Played 3 with 1 gained gives "2-3", from the old count to the new. Played 2 with 2 gained
    // leaves no earlier stars, so the name is just the saved count, such as "2".
    const int before = playedStars() - gainedStars();
    const bool tooMany = std::max(saved, playedStars()) > 3;
    if (before >= 1 && before <= 3)
        return format("%d-%d", before, tooMany ? 1 : playedStars());
    return std::to_string(tooMany ? 1 : saved);
}

std::string passedFrame(int level) {
    // Indexed by the kind's numeric value, so the entries must stay in the order of the kinds:
    // kind 2 gives ui_level_btn4_4.png.
    constexpr std::array kNumberOfKind{3, 2, 4, 3, 1, 3};
    return format("ui_level_btn4_%d.png", kNumberOfKind[LevelLook(level).kind()]);
}

QCoreLayer* addFlower(const char* file, Node* parent, const Node* button) {
    QCoreLayer* flower = screen::effect(file);
    screen::setNumber(flower->getSbxVarByName<Label>("leveNum"), lastLevel());
    flower->setPosition(parent->convertToNodeSpace(button->getWorldPosition()));
    parent->addChild(flower);
    return flower;
}

} // namespace

bool MapLayer::isJustUnlocked() const {
    // With the marker on level 11 and level 12 last, this holds. It ends as soon as the marker's
    // level is set to the last one.
    return hasContent() && lastLevel() - _markerLevel == 1;
}

/// An effect that is read once, laid over the level's button and under its label.
QCoreLayer* MapLayer::keptEffect(RefPtr<QCoreLayer>& effect, const char* file, int level) {
    if (!effect)
        effect = screen::effect(file);
    // The level may lie in another group than last time, so the kept effect changes its parent
    // with each call.
    screen::moveTo(effect, groupOf(level).labels, slotOf(level).label->getLocalZOrder() - 1);
    effect->setPosition(slotOf(level).button->getPosition());
    return effect;
}

void MapLayer::updateCurBtn() {
    if (!hasContent())
        return;
    slotOf(lastLevel()).button->setVisible(false);
    screen::play(keptEffect(_indicator, "Maplevel", lastLevel()), LevelLook(lastLevel()).notPassed());
    if (isJustUnlocked()) {
        // The indicator stays hidden until the flower has opened the level. The marker's level
        // gets its button back, since the indicator no longer stands in for it.
        _indicator->setVisible(false);
        slotOf(_markerLevel).button->setVisible(true);
    }
}

void MapLayer::beforeShowLevel() {
    if (isJustUnlocked()) {
        const Slot& passed = slotOf(_markerLevel);
        // The lift does not add up, because the marker later moves to an absolute position.
        _markerHolder->setPositionY(_markerHolder->getPositionY() + kMarkerLift);
        screen::setVisible({slotOf(lastLevel()).button, passed.button, passed.label}, true);
        screen::setVisible({passed.stars[0], passed.stars[1], passed.stars[2]}, false);
        passed.button->setSpriteFrame(passedFrame(_markerLevel));
        return;
    }
    setIslandData(playedLevel());
    if (!hasContent() || !hasNewStars())
        return;
    const Slot& played = slotOf(playedLevel());
    // Stars gained in this round are held back for the show: saved 3 with 1 gained leaves the
    // first two visible.
    for (int star = 0; star < kStars; ++star)
        played.stars[star]->setVisible(star < savedStars(playedLevel()) - gainedStars());
    played.button->setVisible(true);
    played.label->setVisible(false);
}

void MapLayer::showLevelState() {
    CoreFunc::LockScreenByTag(kStarsLock);
    // With no level to open there is no flower to wait for, so the finishing step runs at once and
    // takes the lock off again.
    if (!isJustUnlocked()) {
        showStarBtnFinish();
        return;
    }
    const Slot& passed = slotOf(_markerLevel);
    screen::setVisible({passed.button, passed.label}, false);
    screen::playAndRemove(addFlower("FlowerShow_1", groupOf(_markerLevel).labels, passed.button),
                          LevelLook(_markerLevel).opening(), whileAlive(this, [this] { showStarBtnFinish(); }));
}

float MapLayer::showStarBtn() {
    const int level = playedLevel();
    const int saved = savedStars(level);
    if (!hasContent() || !hasNewStars()) {
        if (saved < 1 || playedStars() <= 0)
            screen::play(_marker, "begin");
        // No show will follow to call the finishing step, so the lock has to be released here.
        CoreFunc::unLockScreenByTag(kStarsLock);
        return 0;
    }
    slotOf(level).button->setVisible(false);
    QCoreLayer* show = keptEffect(_starShow, "LevelStarShow", level);
    screen::setText(show->getSbxVarByName<Label>("label"), slotOf(level).label->getString());
    if (auto* sparks = show->getSbxVarByName<ParticleSystem>("quad"))
        sparks->resetSystem();
    handelSbxSpriteFrame(level, saved);

    const std::string timeline = starTimeline(saved);
    screen::play(show, timeline, whileAlive(this, [this] { showStarBtnFinish(); }));
    return show->getAnimTime(timeline);
}

void MapLayer::handelSbxSpriteFrame(int level, int stars) {
    const auto set = [&](const char* name, Look look) {
        if (auto* sprite = _starShow->getSbxVarByName<Sprite>(name))
            sprite->setSpriteFrame(buttonFrame(level, look));
    };
    // Diamond and rotate levels get the three-star frame as background whatever their count. This
    // needs the star show to have been read, which `showStarBtn` does first.
    const LevelLook::Kind kind = LevelLook(level).kind();
    set("spBg", kind == LevelLook::kDiamond || kind == LevelLook::kRotate ? Look::ThreeStars : Look::Light);
    if (stars == kStars) {
        set("sp1", Look::ThreeStars);
        set("sp2", Look::ThreeStars);
    }
}

void MapLayer::showStarBtnFinish() {
    CoreFunc::unLockScreenByTag(kStarsLock);
    if (!hasContent())
        return;
    screen::setVisible(_starShow, false);
    setIslandData(playedLevel());
    slotOf(playedLevel()).button->setVisible(true);
    playCurLevelEffect();
}

void MapLayer::playCurLevelEffect() {
    if (!isJustUnlocked())
        return;
    // Both counts are taken back in `handelCurLevelEffectFinish` if the player came here by retry
    // or close.
    MPlayerData::getInstance()->addPlayLevels();
    EvaluateController::getInstance()->addPlayTimes();
    // Level 20 waits 2 seconds for the cloud before it opens, while level 21 goes on at once.
    const bool newDecade = lastLevel() % kDecade == 0;
    if (newDecade) {
        CoreFunc::LockScreenForSec(kCloudSeconds);
        runAction(act::after(kCloudSeconds, [this] { handleNextLevelLogic(); }));
    } else {
        handleNextLevelLogic();
    }
    setCloudPosition(newDecade);
    if (!MapLevelController::getInstance()->getMLevelLayer())
        CoreFunc::LockScreenForSec(kMarkerSeconds);
}

void MapLayer::handleNextLevelLogic() {
    MPlayerData* player = MPlayerData::getInstance();
    // Lives are checked first, so the last branch does not take one from zero. With a life left in
    // story mode, level 9 opens with its flower, level 10 starts the spider's story and level 11
    // pays a life for the fire. When the box for hearts opens instead, the marker stays behind, so
    // the level still counts as just unlocked and can open after a later burn.
    if (screen::isStoryMode() && player->getLife() == 0) {
        PromptBoxController::getController()->openHeartAdsTest2();
    } else if (!screen::isStoryMode() || lastLevel() < kDecade) {
        PlayFlowerShowAnim();
    } else if (lastLevel() == kDecade) {
        tellSpiderStory();
    } else {
        player->subLife(1);
        flyFireAnim();
    }
}

void MapLayer::PlayFlowerShowAnim() {
    if (!hasContent())
        return;
    // Held through the flower and the marker's move, until `handelCurLevelEffectFinish`.
    CoreFunc::LockScreenByTag(kOpeningLock);
    const int level = lastLevel();
    const Slot& slot = slotOf(level);
    screen::setVisible({slot.button, slot.label}, false);
    handelBtnSpriteFrame(level, 0);
    screen::playAndRemove(addFlower("FlowerShow", groupOf(level).buttons->getParent(), slot.button),
                          LevelLook(level).opening(), whileAlive(this, [this] { PlayFlowerShowAnimFinished(); }));
}

void MapLayer::PlayFlowerShowAnimFinished() {
    // The button itself stays hidden, as the indicator takes its place on the last level.
    screen::setVisible({_indicator, slotOf(lastLevel()).label}, true);
    handelCurLevelEffect();
}

void MapLayer::handelCurLevelEffect() {
    if (!hasContent())
        return;
    // From here on the level no longer counts as just unlocked, so a repeated call of
    // `playCurLevelEffect` does not open it twice.
    _markerLevel = lastLevel();
    _markerHolder->runAction(act::sequence({act::moveTo(kMarkerSeconds, getTempBtnForLevel(_markerLevel)),
                                            act::call([this] { handelCurLevelEffectFinish(); })}));
}

void MapLayer::handelCurLevelEffectFinish() {
    CoreFunc::unLockScreenByTag(kOpeningLock);
    MMapData* data = MMapData::getInstance();
    // After a plain return the chain ends in a dialog. After a retry or a close no dialog opens: a
    // retry scrolls to the level, and a close only clears its flag.
    if (!data->getRetryClickIsLastLevel() && !data->getIsCloseClick()) {
        checkIsShowEvaluateLayer(lastLevel());
        return;
    }
    MPlayerData::getInstance()->subPlayLevels();
    EvaluateController::getInstance()->subPlayTimes();
    if (data->getRetryClickIsLastLevel())
        toLevelLocation(lastLevel(), true, 0.5f);
    else
        data->setIsCloseCLick(false);
}

void MapLayer::checkIsShowEvaluateLayer(int level) {
    if (!EvaluateController::getInstance()->openOnMapIfDue(level))
        nodeLevelClick(level);
}

void MapLayer::changeMapLevel(int level) {
    if (!hasContent() || level < 0)
        return;
    Node* button = slotOf(level).button;
    button->setVisible(true);
    button->setScale(0);
    button->runAction(act::easeBackOut(act::scaleTo(0.5f, 1)));
}

void MapLayer::playCurItemOutAnim() {
    screen::setVisible(_marker, false);
}

void MapLayer::playEvaluateLayerShow() {
    EvaluateController::getInstance()->open(false);
}

void MapLayer::setCloudPosition(bool withEffect) {
    // A map layer 5000 high puts the cloud at 4750.
    if (_scenery)
        _scenery->playAnimCloud(getContentSize().height - kHeadroom, withEffect);
}

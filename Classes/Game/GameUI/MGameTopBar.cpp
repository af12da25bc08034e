/*
 * Keeps the bar in step with the game model. Each score notification runs updateScore, then
 * updateStars, which writes the star count to the model and moves the progress. score2Percent
 * starts an effect for each star newly reached; it opens, flies to its mark and ends in lightMark.
 * The flag `reached` of a mark links these steps, and renewGameTop clears it for a new attempt.
 * The target side shows a count and an icon, which onEnter sets up.
 */
#include "Classes/Game/GameUI/MGameTopBar.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MMapData.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/NotificationCenter.h"
#include "engine/base/Strings.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int kStarEffectZ = 10000;
/// The last mark stays just inside the bar's end.
constexpr float kLastMarkShare = 0.985f;
/// The target icon has room for this many rescued buddies.
constexpr int kBuddiesShown = 7;

// The first match wins: a ring level gets its own icon even if it is also a colour or rotating
// level, and buddies are asked about last.
const char* targetIconFile() {
    const MMapData* level = MMapData::getInstance();
    if (GameCenterController::getInstance()->getGameplayModelRing())
        return "Buddyfengche";
    if (level->getIsColorLevel())
        return "BlueBox";
    if (level->getIsRotateLevel())
        return "BlueFlower";
    return level->getIsHaveBuddyLevel() ? "BlueBlue" : "BlueDiamond";
}

// The manager knows the buddies still on the board, so 10 at the start and 7 left make 3 rescued.
int rescuedBuddies() {
    return MBubbleMng::getInstance()->getNumOfMaxBuddyBubbles() - MBubbleMng::getInstance()->getNumOfBuddyBubbles();
}

} // namespace

MGameTopBar::MGameTopBar() {
    bindMember("lbScore", _scoreLabel);
    bindMember("progress", _progress);
    bindMember("lyStars", _starsFrame);
    // The number rises only in the last binding of a round, so all three names of a mark share it:
    // nodeStart1, spStarDown1 and spStarUp1, then those with 2 and 3.
    for (int number = 1; StarMark & mark : _marks) {
        bindMember(format("nodeStart%d", number), mark.place);
        bindMember(format("spStarDown%d", number), mark.unlit);
        bindMember(format("spStarUp%d", number++), mark.lit);
    }
    bindMember("lbTargetFriend", _targetLabel);
    bindMember("lbCurrentFriend", _reachedLabel);
    bindMember("targetFriend", _iconHolder);
    bindMember("btnMask", _mask);
    bindControl("onPauseClicked", &MGameTopBar::onPauseClicked);
}

MGameTopBar* MGameTopBar::Layer() {
    return screen::readOrBare<MGameTopBar>(SceneFile("MGameTopBar"));
}

void MGameTopBar::onNodeLoaded(Node*, nimbrel::NodeLoader*) {
    NotificationCenter::getInstance()->addObserver(this, GameModel::kScoreNotification,
                                                   [this](const Notification&) { updateScore(); });
    // There is no icon yet at this point, so this resets only score, progress and marks.
    renewGameTop();
    smartScale();
}

void MGameTopBar::onEnter() {
    SceneFileNode::onEnter();
    setTargetFriendString(true);
    initScore();
    addTargetIcon();
}

// The observer holds a plain pointer to the bar and must not outlive its time on stage.
void MGameTopBar::onExit() {
    NotificationCenter::getInstance()->removeAllObservers(this);
    SceneFileNode::onExit();
}

void MGameTopBar::onPauseClicked() {
    GameCenterController::getInstance()->pause();
}

void MGameTopBar::smartScale() {
    CoreFunc::SmartScaleHeightNoContentSize(_mask);
}

void MGameTopBar::initScore() {
    const GameModel* game = screen::game();
    // Stored even when the frame is missing, because score2Percent divides by it too.
    _threeStarScore = game->getThreeStarStandard();
    if (_threeStarScore <= 0 || !_starsFrame)
        return;
    // With standards of 300, 600 and 1000 and a frame 200 wide, the marks stand at 60, 120 and
    // 197.
    const std::array shares{static_cast<float>(game->getOneStarStandard()) / _threeStarScore,
                            static_cast<float>(game->getTwoStarStandard()) / _threeStarScore, kLastMarkShare};
    for (size_t i = 0; i < _marks.size(); ++i) {
        if (_marks[i].place)
            _marks[i].place->setPositionX(_starsFrame->getContentSize().width * shares[i]);
    }
}

void MGameTopBar::renewGameTop() {
    if (_progress)
        _progress->setPercentage(0);
    screen::setNumber(_scoreLabel, 0);
    // Clearing `reached` also stops a star still in flight from the last attempt: lightMark
    // ignores it on arrival.
    for (StarMark& mark : _marks) {
        screen::setVisible(mark.unlit, true);
        screen::setVisible(mark.lit, false);
        mark.reached = false;
    }
    // The icon still shows the buddies of the attempt before.
    if (_icon)
        addTargetIcon();
}

void MGameTopBar::updateScore() {
    screen::setNumber(_scoreLabel, screen::game()->getScore());
    updateStars();
}

void MGameTopBar::updateStars() {
    const int score = screen::game()->getScore();
    // This only tells the model. The marks are lit through score2Percent below.
    setStars(screen::game()->starsFor(score));
    const float share = score2Percent(score);
    // The share has no upper limit: 1500 points against a standard of 1000 pass 150.
    if (_progress)
        _progress->setPercentage(share * 100);
}

void MGameTopBar::setStars(int stars) {
    screen::game()->setStars(stars);
}

float MGameTopBar::score2Percent(int score) {
    // A jump from no star to two starts both effects. This runs at every change of the score, and
    // the exchange keeps a star from being played twice. starsFor must not exceed 3, the number of
    // marks.
    for (int index = 0; index < screen::game()->starsFor(score); ++index) {
        if (!std::exchange(_marks[index].reached, true))
            playAnimAddStar(index);
    }
    return _threeStarScore > 0 ? static_cast<float>(score) / _threeStarScore : 0;
}

void MGameTopBar::playAnimAddStar(int index) {
    // Without a scene or the effect's file the mark is lit at once, so the star is never lost for
    // want of an animation.
    CreateBubbleItem* effect = stage::scene() ? CreateBubbleItem::LoadFromSBXI("AddStarEffect") : nullptr;
    if (!effect) {
        lightMark(index);
        return;
    }
    const Size window = screen::windowSize();
    effect->setPosition(window.width * 0.5f, window.height * 0.6f);
    stage::scene()->addChild(effect, kStarEffectZ);
    screen::playThen(effect, "open", [this, effect, index] { flyStarToMark(effect, index); });
}

void MGameTopBar::flyStarToMark(Node* effect, int index) {
    constexpr float kFlight = 0.5f;
    const Node* mark = _marks[index].unlit;
    // The effect is a child of the scene, so the goal is taken in world coordinates. It lies half
    // the mark's width to the left: a mark at 300 that is 40 wide gives 280. Without a mark the
    // star shrinks where it is.
    const Vec2 goal =
        mark ? mark->getWorldPosition() - Vec2(mark->getBoundingBox().size.width / 2, 0) : effect->getPosition();
    // The mark is lit before the effect removes itself, as the sequence runs on the effect and
    // would end with it.
    effect->runAction(act::sequence({act::spawn({act::moveTo(kFlight, goal), act::scaleTo(kFlight, 0)}),
                                     act::call([this, index] { lightMark(index); }), act::removeSelf()}));
}

void MGameTopBar::lightMark(int index) {
    // The mark may have been reset by renewGameTop while its star was on the way.
    const StarMark& mark = _marks[index];
    if (!mark.reached)
        return;
    Sound::Shared()->playSoundEffect("_GameIn_StarGetEnd.mp3");
    screen::setVisible(mark.unlit, false);
    screen::setVisible(mark.lit, true);
    // A short pulse in three steps of 0.1 seconds that leaves the star at a scale of 0.35.
    if (mark.lit)
        mark.lit->runAction(
            act::sequence({act::scaleTo(0.1f, 0.3f), act::scaleTo(0.1f, 0.45f), act::scaleTo(0.1f, 0.35f)}));
}

void MGameTopBar::addTargetIcon() {
    if (!_iconHolder)
        return;
    // The old icon goes first, or a new attempt would stack a second one on the holder.
    if (_icon)
        _icon->removeFromParent();
    _icon = CreateBubbleItem::LoadFromSBXI(targetIconFile());
    screen::addTo(_iconHolder, _icon);
    if (_icon && MMapData::getInstance()->getIsColorLevel())
        _icon->playAnim("walk");
}

// Buddy levels count the bubbles on the board; other levels show the fixed maximum and the number
// kept in the level data.
void MGameTopBar::setTargetFriendString(bool walk) {
    if (const MMapData* level = MMapData::getInstance(); level->getIsHaveBuddyLevel()) {
        showBuddyCount();
    } else {
        screen::setNumber(_targetLabel, MMapData::kMaxBuddyNum);
        screen::setNumber(_reachedLabel, level->getBuddyNum());
    }
    if (walk && _icon)
        _icon->playAnim("walk");
}

// Meant to be called after the manager has taken the buddy off its count, as both the label and
// the icon's place are worked out from that count.
void MGameTopBar::setTargetFriendStringWithID(int id) {
    showBuddyCount();
    playBlueBoxAnim(id);
}

void MGameTopBar::showBuddyCount() {
    screen::setNumber(_targetLabel, MBubbleMng::getInstance()->getNumOfMaxBuddyBubbles());
    screen::setNumber(_reachedLabel, rescuedBuddies());
}

void MGameTopBar::playBlueBoxAnim(int id) {
    CreateBubbleItem* icon = _icon;
    if (!icon)
        return;
    // Further buddies reuse the last place: the ninth plays "walk7" and changes the picture of
    // "ball7".
    const int place = std::min(rescuedBuddies(), kBuddiesShown);
    const std::string walk = format("walk%d", place);
    icon->playAnim(walk);
    // The ball takes on the look of the rescued bubble's colour.
    screen::setFrame(icon->getByName<Sprite>(format("ball%d", place)), MBubble::frameNameOf(id));

    // With the last buddy home the icon cheers, but only 0.1 seconds after its walk has ended, so
    // the one does not cut off the other. The timer is set on the icon itself, whose plain pointer
    // the callback holds.
    if (MBubbleMng::getInstance()->getNumOfBuddyBubbles() == 0)
        icon->scheduleOnce([icon, place](float) { icon->playAnim(format("animation%d", place)); },
                           icon->getAnimTime(walk) + 0.1f, "cheer");
}

CreateBubbleItem* MGameTopBar::getTargetFriend() const {
    return _icon;
}

// Falls back from the icon to its holder and then to the bar, so flying buddies have a goal even
// on a bare screen.
Vec2 MGameTopBar::getFriendWorldPositon() const {
    if (_icon)
        return _icon->getWorldPosition();
    return _iconHolder ? _iconHolder->getWorldPosition() : getWorldPosition();
}

void MGameTopBar::playAnimAddHouse() {
    playAnim("bianda");
}

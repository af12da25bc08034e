/*
 * Shows effects as nodes under a screen host, a board host or the scene itself. The two create
 * methods make the hosts, and effects loaded from a file are skipped while their host is null.
 * Effects that stay in place are added and started directly, while moving ones are wrapped in a
 * carrier that runs the movement and is removed at the end. Swallowed shots are drawn as real
 * bubbles instead. Some flights finish with a second step, such as an explosion, a shake of the
 * screen or an update of the step number.
 */
#include "Classes/Game/Controller/AnimationController.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/ScorePopUps.h"
#include "Classes/Game/Controller/Stage.h"
#include "Classes/Game/Model/GameModelController.h"
#include "Classes/Game/ScreenKit.h"
#include "Classes/Scene/MNorGameScene.h"
#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "Classes/Tool/Sound.h"
#include "engine/action/Actions.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/render/TextureCache.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr const char* kTimePoisonFile = "NormalEffect210";
constexpr int kOnTopZ = 10000;
constexpr int kOverSceneZ = 10001;
/// Far enough beyond an edge of the window for an effect not to be seen.
constexpr float kBeyondEdge = 100;

/// The item of the file on the host, not yet playing; null when it could never play the timeline to its end.
CreateBubbleItem* addEffect(Node* host, const std::string& file, const std::string& timeline, Vec2 position,
                            int z = 0) {
    CreateBubbleItem* item = host ? CreateBubbleItem::LoadFromSBXI(file) : nullptr;
    if (!item)
        return nullptr;
    // The item has not been added to the host yet, so a refusal leaves the host unchanged.
    if (item->getAnimTime(timeline) <= 0) {
        log::warn("The effect %s is not shown: it has no timeline \"%s\".", file.c_str(), timeline.c_str());
        return nullptr;
    }
    item->setPosition(position);
    host->addChild(item, z);
    return item;
}

/// An effect in a node of its own, since a timeline that starts stops the actions of its item.
struct Carried {
    Node* carrier = nullptr;
    CreateBubbleItem* item = nullptr;

    // False when the effect could not be built. Callers must test this before travel, which uses
    // the carrier unchecked.
    explicit operator bool() const { return item; }
    /// Runs the actions on the carrier, then removes it.
    void travel(std::vector<Action*> actions) const {
        // The sequence runs on the carrier, so that is the node handed to animationFinished, and
        // the item goes with it.
        actions.push_back(act::callWithNode(AnimationController::animationFinished));
        carrier->runAction(act::sequence(actions));
    }
};

Carried addCarried(Node* host, const std::string& file, const std::string& timeline, Vec2 position, float delay = 0) {
    Node* carrier = Node::create();
    // The item sits at the origin of the carrier, and only the carrier gets the position. It joins
    // the host after the item has loaded, so a failure leaves no empty node there.
    CreateBubbleItem* item = host ? addEffect(carrier, file, timeline, {}) : nullptr;
    if (!item)
        return {};
    carrier->setPosition(position);
    host->addChild(carrier);
    item->playAnim(timeline, {}, false, delay);
    return {carrier, item};
}

/// A likeness of a swallowed shot moves to its swallower and shrinks during the second half of the way.
void sinkShot(Node* host, int id, Vec2 from, Vec2 to, float seconds, float endScale) {
    MBubble* likeness = host ? MBubble::create(id) : nullptr;
    if (!likeness)
        return;
    likeness->toOtherLayer(host);
    likeness->setPosition(from);
    Action* shrink = act::sequence({act::delay(seconds / 2), act::scaleTo(seconds / 2, endScale)});
    likeness->runAction(act::sequence({act::spawn({act::moveTo(seconds, to), shrink}), act::removeSelf()}));
}

// Plays an effect whose particles take the colour of the id. The emitters "ball" and "quad" are
// both optional. Colour 3 gives them particle_ball_1003_1.png and particle_ball_3_02.png.
void playInColor(Node* host, const std::string& file, const std::string& timeline, Vec2 position, int id) {
    const Carried effect = addCarried(host, file, timeline, position);
    if (!effect)
        return;
    const int color = BubbleId::colorOf(id);
    for (const auto& [name, picture] : {std::pair{"ball", format("particle_ball_100%d_1.png", color)},
                                        std::pair{"quad", format("particle_ball_%d_02.png", color)}}) {
        auto* particles = effect.item->getByName<ParticleSystem>(name);
        Texture* texture = TextureCache::getInstance()->addImage(picture);
        if (particles && texture) {
            // The picture is set first, so that the restarted emitter begins with it.
            particles->setTexture(texture);
            particles->resetSystem();
        }
    }
    effect.travel({act::delay(effect.item->getAnimTime(timeline))});
}

/// An x that lies so far beyond the side edge nearer to the point.
float beyondNearerEdge(Vec2 point, float distance) {
    // With a window 640 wide and a distance of 100, a point at x 200 gives -100 and one at x 500
    // gives 740. The exact middle counts as right.
    const float width = screen::windowSize().width;
    return point.x < width / 2 ? -distance : width + distance;
}

// The point lies up to 200 to either side and up to 200 above, never below. As a control point of
// a flight it makes the path bulge upwards.
Vec2 randomPointNear(Vec2 point) {
    constexpr float reach = 200;
    return point + Vec2{Random::effects().range(-reach, reach), Random::effects().range(0, reach)};
}

} // namespace

AnimationController* AnimationController::getInstance() {
    static auto* instance = new AnimationController;
    return instance;
}

// Each call makes a new node, which hosts the screen effects from then on. Adding it to a scene is
// left to the caller.
Node* AnimationController::createAnimationNode() {
    _screenHost = Node::create();
    return _screenHost;
}

Node* AnimationController::createAnimationBubbleNode() {
    _boardHost = Node::create();
    _boardHost->setAnchorPoint({0.5f, 0.5f});
    return _boardHost;
}

Node* AnimationController::getAnimationNode() const {
    return _screenHost;
}

Node* AnimationController::getAnimationBubbleNode() const {
    return _boardHost;
}

// The name has no influence: the result is a plain, empty node.
Node* AnimationController::createAnimationBatchNode(const std::string& /*name*/) {
    return Node::create();
}

void AnimationController::cacheAnimation(const std::string& file) {
    CreateBubbleItem::LoadFromSBXI(file);
}

void AnimationController::animationStart(Node* effect) {
    effect->setVisible(true);
}

void AnimationController::animationFinished(Node* effect) {
    effect->removeFromParent();
}

// Returns the playing item so that the caller can adjust it, or null when nothing is shown.
CreateBubbleItem* AnimationController::playAnimationForNode(Node* host, const std::string& file,
                                                            const std::string& timeline, Vec2 position, int z) {
    CreateBubbleItem* item = addEffect(host, file, timeline, position, z);
    if (item)
        item->playAnim(timeline, {}, true);
    return item;
}

CreateBubbleItem* AnimationController::playBubbleAnimation(const std::string& file, const std::string& timeline,
                                                           Vec2 position, bool onTop) {
    return playAnimationForNode(_boardHost, file, timeline, position, onTop ? kOnTopZ : 0);
}

CreateBubbleItem* AnimationController::playScreenAnimation(const std::string& file, const std::string& timeline,
                                                           Vec2 position, bool onTop) {
    if (!stage::scene())
        return nullptr;
    // Does not go through playAnimationForNode, because the size has to be set between adding the
    // item and starting it.
    CreateBubbleItem* item = addEffect(_screenHost, file, timeline, position, onTop ? kOnTopZ : 0);
    if (item) {
        // Tracks in percent are laid out as the timeline starts.
        item->setContentSize(stage::size());
        item->playAnim(timeline, {}, true);
    }
    return item;
}

CreateBubbleItem* AnimationController::playTopScreenAnimation(const std::string& file, const std::string& timeline,
                                                              Vec2 position) {
    // The scene itself is the host here, so this z competes with the scene's own children, while
    // kOnTopZ only orders effects within one host.
    return playAnimationForNode(stage::scene(), file, timeline, position, kOverSceneZ);
}

void AnimationController::playSeaSplash(Vec2 position) {
    // Under more effects than these a splash is not seen, and costs time in the busiest frames.
    constexpr int kCrowd = 40;
    // Counts the direct children of the host, whatever they show: with 39 there is room for one
    // more splash, with 40 there is not.
    if (_screenHost && _screenHost->getChildrenCount() < kCrowd)
        playScreenAnimation("SeaSplashEffect", "open", position);
}

void AnimationController::playAnimationExplodeScoreEffect(Vec2 position, int score, int color, float delay) {
    // The pop-up hangs in the board's node, so it is turned against the board's angle to stay
    // upright: at 30 degrees it gets -30.
    if (Node* popUp = scorePopUps::show(_boardHost, position, score, color, delay))
        popUp->setRotation(-MBubbleMng::getInstance()->getRotationLayerAngle());
}

void AnimationController::playAnimationExplodeScreenScoreEffect(Vec2 position, int score, int color, float delay) {
    if (CreateBubbleItem* popUp = scorePopUps::show(_screenHost, position, score, color, delay))
        scorePopUps::makeReadable(*popUp);
}

void AnimationController::playAnimationBog2(Vec2 from, Vec2 to, float seconds, int id) {
    // With the 0.5 seconds of kSwallowTime the likeness travels for 0.4: it keeps its size for 0.2
    // and shrinks to nothing in the other 0.2.
    sinkShot(_boardHost, id, from, to, 0.8f * seconds, 0);
}

void AnimationController::playAnimationStab(Vec2 from, Vec2 to, float seconds, int id) {
    // Takes points of the screen, not of the board. The likeness uses the full time and is removed
    // at half its size.
    sinkShot(_screenHost, id, from, to, seconds, 0.5f);
}

void AnimationController::playAnimationStep(Vec2 from, Vec2 to, float seconds, const std::string& timeline) {
    // The easing first pulls the effect back a little, then lets it shoot forward to the target.
    if (const Carried effect = addCarried(_screenHost, "ToxicEffect", timeline, from))
        effect.travel({act::easeBackIn(act::moveTo(seconds, to))});
}

void AnimationController::playAnimationLaser(Vec2 from, Vec2 to, float delay, float seconds) {
    const Carried laser = addCarried(_boardHost, "ShootEffect", "2", from, delay);
    if (!laser)
        return;
    // A target to the left adds a half turn. If the line's angle is 30, the rotation is 150 for a
    // target to the right or straight above or below, and 330 for one to the left.
    laser.item->setRotation(180 - CoreFunc::GetAngleForLine(from, to) + (to.x < from.x ? 180 : 0));
    // The carrier stays hidden during the delay, which the item's timeline waits out too, so the
    // laser appears as it starts to play and move.
    laser.carrier->setVisible(false);
    laser.travel({act::delay(delay), act::callWithNode(animationStart), act::moveTo(seconds, to)});
}

void AnimationController::playAnimationTimePosion(Vec2 from, Vec2 to) {
    constexpr float secondsPerWindow = 5;
    constexpr float soundDelay = 2.0f / 3;
    if (!_screenHost)
        return;
    // The time follows from the height of the target, not from the distance: in a window 1000
    // high, a target at y 400 takes 2 seconds. A target below the bottom edge takes none.
    const float seconds = std::max(to.y, 0.0f) / screen::windowSize().height * secondsPerWindow;
    if (const Carried poison = addCarried(_screenHost, kTimePoisonFile, "normal", from))
        poison.travel({act::moveTo(seconds, to)});
    _screenHost->runAction(act::after(soundDelay, [] { Sound::Shared()->playSoundEffect("_ba_bomb.mp3"); }));
    // Sound and finish run on the host, not on the carrier, so the step number is still updated
    // when the flying effect could not be loaded.
    _screenHost->runAction(act::after(seconds, [this, to] { playAnimationTimePosionFinish(to); }));
}

void AnimationController::playAnimationTimePosionFinish(Vec2 position) {
    playAnimationForNode(_screenHost, kTimePoisonFile, "210", position);
    // Waits for the landing, so that the number does not change while the poison is still in the
    // air.
    GameModelController::getInstance()->updateStepNum();
}

void AnimationController::playAnimatiionArtistBubble(Vec2 from, Vec2 to) {
    constexpr const char* takeOff = "138_1";
    constexpr Vec2 bend{50, 50};
    const Carried artist = addCarried(_screenHost, "ball_138Item", takeOff, from);
    if (!artist)
        return;
    // The trail is optional. It removes itself when it has finished.
    if (auto* trail = artist.item->getByName<ParticleSystem>("quad")) {
        trail->resetSystem();
        trail->setAutoRemoveOnFinish(true);
    }
    // Both control points are the same, beside the middle of the way. From (0, 0) to (200, 400)
    // the middle is (100, 200) and the control point (150, 250). A level or falling flight bends
    // to the other side.
    const Vec2 control = lerp(from, to, 0.5f) + (to.y > from.y ? bend : -bend);
    // The artist stays in place until the take-off timeline has ended, then starts slowly and
    // gathers speed over 1.5 seconds.
    artist.travel(
        {act::delay(artist.item->getAnimTime(takeOff)), act::easeIn(act::bezierTo(1.5f, control, control, to), 6)});
}

void AnimationController::playAnimationColorBubble(const std::string& file, const std::string& timeline, Vec2 position,
                                                   int id) {
    playInColor(_boardHost, file, timeline, position, id);
}

void AnimationController::playAnimationScreenColorBubble(const std::string& file, const std::string& timeline,
                                                         Vec2 position, int id) {
    playInColor(_screenHost, file, timeline, position, id);
}

void AnimationController::playAnimationBogBezier(MBubble* bubble, bool alternate) {
    if (!_screenHost)
        return;
    // Must be read before the bubble changes layers, since its position is set anew in the
    // coordinates of the screen node.
    const Vec2 from = bubble->getScreenPosition();
    // The end lies 100 to 400 beyond the nearer side edge, at the height of the start.
    const Vec2 to{beyondNearerEdge(from, kBeyondEdge + Random::effects().range(0, 300)), from.y};
    bubble->playItemAnim(alternate ? "open1" : "open");
    // The bubble itself flies, not a likeness, so it leaves its old layer for good and is removed
    // at the end.
    bubble->toOtherLayer(_screenHost);
    bubble->setPosition(from);
    Action* flight = act::bezierTo(2, randomPointNear(from), randomPointNear(to), to);
    // The growth ends after 1 second, but the removal waits for the 2 seconds of the flight, as a
    // spawn lasts as long as its longest action.
    bubble->runAction(act::sequence({act::spawn({act::scaleTo(1, 1.5f), flight}), act::removeSelf()}));
}

void AnimationController::playAnimationGold(Vec2 position) {
    // Ends 200 below the start and 100 beyond the nearer side edge.
    const Vec2 to{beyondNearerEdge(position, kBeyondEdge), position.y - 200};
    if (const Carried gold = addCarried(_screenHost, "NormalEffect132", "132", position))
        gold.travel({act::bezierTo(1, randomPointNear(position), randomPointNear(to), to)});
}

void AnimationController::playScreenAnimationStarBubble(Vec2 to, float seconds) {
    const Size window = screen::windowSize();
    // The start lies on the diagonal through the upper right corner, just outside the window: for
    // 640 by 960 it is (740, 1110).
    const float startX = window.width + kBeyondEdge;
    const Carried star =
        addCarried(_screenHost, "ShootEffect106", "open", {startX, startX * window.height / window.width});
    if (!star)
        return;
    // Between half and all of the given time, so stars sent off together can land one after
    // another.
    const float flightTime = seconds * Random::effects().range(0.5f, 1);
    // The finish comes before the removal that travel appends, so the explosion starts while the
    // star is still there.
    star.travel({act::spawn({act::moveTo(flightTime, to), act::scaleTo(flightTime, 1)}),
                 act::call([this, to] { playScreenAnimationStarBubbleFinish(to); })});
}

void AnimationController::playScreenAnimationStarBubbleFinish(Vec2 position) {
    playAnimationForNode(_screenHost, "NormalEffect106", "explode", position);
    // The explosion needs only the screen host, but the shake needs a scene and is left out
    // without one.
    if (stage::scene())
        stage::scene()->shakeScreen();
}

/*
 * Runs typed commands and drives the test bench. A line from the text box is split at blanks, and
 * its first word goes to `onCMD`. On the bench the touch methods set the direction and start the
 * shot, `update` moves it through the module, and `onBulletCollition` ends the flight and clears
 * the ring. `_shotFlying` links these steps; it becomes true only once `openBench` has set
 * `_module`.
 */
#include "Classes/Game/RollRing/DebugWindow.h"

#include "Classes/Game/RollRing/RollRingFxPlayer.h"
#include "Classes/Game/RollRing/RollRingModule.h"
#include "engine/draw/DrawNode.h"
#include "engine/draw/LayerGradient.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

constexpr Size kBoxSize{200, 40};
constexpr int kLongestLine = 80;

constexpr int kBenchLevel = 4;
constexpr int kBackdropZ = -1;
constexpr Color4B kBackdropGrey{166, 166, 166, 255};
constexpr Color4F kAimColor{1, 0, 0, 1};
constexpr float kAimWidth = 2;
constexpr float kAimLength = 2000;
constexpr float kShotRadius = 31;
/// Points a second.
constexpr float kShotSpeed = 800;

Vec2 screenCentre() {
    return Director::getInstance()->getWinSize().center();
}

Vec2 startPoint() {
    return {screenCentre().x, 0};
}

Vec2 directionOf(const Touch* touch) {
    return (touch->getLocation() - startPoint()).normalized();
}

RefPtr<DebugWindow>& instance() {
    // The holder is never deleted, so no destructor runs for it at exit, and a console taken off
    // its scene keeps its history.
    static auto* console = new RefPtr<DebugWindow>;
    return *console;
}

} // namespace

DebugWindow* DebugWindow::getInstance() {
    if (!instance())
        instance() = create();
    return instance();
}

void DebugWindow::detach() {
    if (instance())
        instance()->removeFromParent();
}

bool DebugWindow::init() {
    if (!Layer::init())
        return false;
    _commandBox = EditBox::create(kBoxSize, "blank.png");
    _commandBox->setName("commandBox");
    _commandBox->setAnchorPoint({0, 0});
    _commandBox->setFontColor({255, 255, 255, 255});
    _commandBox->setPlaceHolder("输入调试命令");
    _commandBox->setMaxLength(kLongestLine);
    _commandBox->setInputMode(EditBox::InputMode::SingleLine);
    _commandBox->setInputFlag(EditBox::InputFlag::CapitalPerWord);
    _commandBox->setDelegate(this);
    addChild(_commandBox);
    setKeyboardEnabled(true);
    return true;
}

void DebugWindow::onEnter() {
    Layer::onEnter();
    setTouchEnabled(true);
    scheduleUpdate();
}

void DebugWindow::onKeyPressed(KeyEvent& key) {
    if (key.code == KeyCode::Enter) {
        editBoxReturn(_commandBox);
    } else if (key.code == KeyCode::UpArrow && !_history.empty()) {
        // The recalled line leaves the history, so a second press shows the one before it. Running
        // the line puts it back as the newest.
        _commandBox->setText(_history.back());
        _history.pop_back();
    }
}

void DebugWindow::editBoxTextChanged(EditBox* box, const std::string& text) {
    box->setText(text);
}

void DebugWindow::splitByChar(const std::string& text, char separator,
                              const std::function<void(size_t, size_t)>& onPiece) {
    if (text.empty())
        return;
    size_t start = 0;
    for (size_t end; (end = text.find(separator, start)) != text.npos; start = end + 1)
        onPiece(start, end - start);
    // For "a b" the last piece is start 2, length 2. `substr` cuts that to "b", but a caller that
    // indexes the text itself must limit the length.
    onPiece(start, text.size() - start + 1);
}

void DebugWindow::editBoxReturn(EditBox* box) {
    const std::string line = box->getText();
    std::string command;
    std::vector<std::string> arguments;
    splitByChar(line, ' ', [&](size_t start, size_t length) {
        // Empty pieces before the command are skipped, later ones become empty arguments: " cring
        // 4" gives "cring" with "" and "4".
        if (command.empty())
            command = line.substr(start, length);
        else
            arguments.push_back(line.substr(start, length));
    });
    if (command.empty())
        return;

    onCMD(command, arguments);
    _history.push_back(line);
    // Emptying the box makes a second call for the same Enter harmless, since it stops at the
    // empty command.
    box->setText("");
    box->openKeyboard();
}

void DebugWindow::onCMD(const std::string& command, const std::vector<std::string>&) {
    // The box begins every typed word with a capital.
    if (command == "cring" || command == "Cring")
        openBench();
}

template <class T>
void DebugWindow::replace(WeakPtr<T>& slot, T* node, int z) {
    // The old node must go before the slot is overwritten, as the slot is the only way here to
    // reach it. That lets "cring" be entered repeatedly without piling up nodes.
    if (slot)
        slot->removeFromParent();
    slot = node;
    addChild(node, z);
}

void DebugWindow::openBench() {
    const Vec2 centre = convertToNodeSpace(screenCentre());
    // The type is named because the slot and the new node would otherwise deduce two different
    // values for `T`.
    replace<Node>(_backdrop, engine::create<LayerGradient>(kBackdropGrey, kBackdropGrey), kBackdropZ);
    SpriteFrameCache::getInstance()->addSpriteFramesWithFile("bubbles.plist");
    replace(_centreMarker, Node::create(), 0);
    _centreMarker->setPosition(centre);

    // A shot still flying from an earlier bench must not go on in the new one.
    _shotFlying = false;
    _module = RollRingModule::getInstance();
    _module->attachTo(this, 0, this);
    _module->loadLevel(kBenchLevel);
    _module->setPosition(centre);
    RollRingFxPlayer::getInstance()->attachTo(this, 0);

    replace(_aimLine, DrawNode::create(), 0);
    _aimLine->setLineWidth(kAimWidth);
}

bool DebugWindow::onTouchBegan(Touch*) {
    _shotFlying = false;
    return true;
}

void DebugWindow::onTouchMoved(Touch* touch) {
    // The aim line is made in `openBench` together with the module, so this one test covers both.
    if (!_module)
        return;
    _aimLine->clear();
    _aimLine->drawLine(_aimLine->convertToNodeSpace(startPoint()),
                       _aimLine->convertToNodeSpace(startPoint() + directionOf(touch) * kAimLength), kAimColor);
}

void DebugWindow::onTouchEnded(Touch* touch) {
    if (!_module)
        return;
    _shotFlying = true;
    _shotDirection = directionOf(touch);
    _module->setBulletRadius(kShotRadius);
    _module->setBulletPos(startPoint());
}

void DebugWindow::update(float dt) {
    // A shot that hits nothing flies on until the next touch or a reopened bench. At 60 frames a
    // second it moves about 13 points a frame.
    if (_shotFlying)
        _module->setBulletPos(_module->getBulletPos() + _shotDirection * dt * kShotSpeed);
}

void DebugWindow::onBulletCollition(RingItem* item) {
    if (!_module)
        return;
    _shotFlying = false;
    _module->setBulletPos(startPoint());
    if (!item->getRing())
        return;
    for (RingItem* slot : item->getRing()->getItems()) {
        // Only actors are deleted and the slots stay, so the list does not change under the loop.
        // The effect has to start while the slot still has its actor.
        RollRingActor* actor = slot->getActor();
        if (actor && actor->getID() != RingActorId::kBigMouth) {
            actor->playExplodeFx();
            slot->deleteActor();
        }
    }
}

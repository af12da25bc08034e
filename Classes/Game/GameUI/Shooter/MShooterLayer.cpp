/*
 * Builds the launcher's layer, runs its work for each frame and empties it between attempts. The
 * frame first brings the aim up to date and then draws it, so the lines show the board as it now
 * stands. A reset leaves the queue closed, and initShootBubble has to open it again.
 */
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"

#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MoveAimLine.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MMapData.h"

using namespace engine;

MShooterLayer::MShooterLayer() = default;
MShooterLayer::~MShooterLayer() = default;

MShooterLayer* MShooterLayer::Layer(MEFXShootingRole* role) {
    return engine::create<MShooterLayer>(role);
}

bool MShooterLayer::init(MEFXShootingRole* role) {
    if (!role || !engine::Layer::init())
        return false;
    _role = role;
    setName("launcher");

    constexpr int kDotsAtFirst = 30;
    // The side lines exist from the start and stay empty without side paths, so drawAimLines needs
    // no null checks.
    for (MoveAimLine** line : {&_mainLine, &_sideLines[0], &_sideLines[1]}) {
        *line = MoveAimLine::create(MoveAimLine::frameNameFor(0), kDotsAtFirst);
        addChild(*line);
    }
    return true;
}

void MShooterLayer::onExit() {
    engine::Layer::onExit();
    unscheduleUpdate();
}

void MShooterLayer::update(float dt) {
    if (MMapData::getInstance()->getIsRotateLevel())
        MBubbleMng::getInstance()->checkBubbleIsOutRange();
    followBoard();
    drawAimLines(dt);
}

void MShooterLayer::setShooterLayerContent() {
    // The walls follow from the grid alone (see AimBounds); only an aim at the board before this one is out of date.
    clearPath();
}

void MShooterLayer::resetShootLayer() {
    cancelAim();
    dropFlights();
    clearQueue();
    _threeAimLine = false;
    _swingAngle = 0;
}

void MShooterLayer::discard(RefPtr<MBubble>& bubble) {
    // The member is emptied before the node leaves its parent, while the local reference keeps the
    // bubble alive until that is done.
    if (const RefPtr<MBubble> held = std::exchange(bubble, nullptr))
        held->removeFromParent();
}

int MShooterLayer::loadedId() const {
    // Also None while a bubble is still on its way into the hand.
    const MBubble* hand = getShootBubble();
    return hand ? hand->getID() : BubbleId::None;
}

bool MShooterLayer::holdsAimedPower() const {
    // The earthquake bubble has a preview too, but does not count here.
    return isBombEffect() != kNoBlast || loadedId() == BubbleId::Rainbow;
}

bool MShooterLayer::isLevelInPlay() const {
    return screen::game()->getStepNum() > 0 &&
           GameCenterController::getInstance()->getGameStatus() != GameCenterController::GameStatus::Ended;
}

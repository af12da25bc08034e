#include "Classes/Game/Bubble/MBubbleMng.h"
#include "Classes/Game/Controller/GameCenterController.h"
#include "Classes/Game/GameUI/GameScreen.h"
#include "Classes/Game/GameUI/Shooter/MEFXShootingRole.h"
#include "Classes/Game/GameUI/Shooter/MShooterLayer.h"
#include "Classes/Game/GameUI/Shooter/PathTracer.h"
#include "Classes/Game/Guide/GuideFingerLayer.h"
#include "Classes/Game/Model/GameModel.h"
#include "Classes/Game/Model/MPlayerData.h"

using namespace engine;

namespace {

/// The test aims pass through points this far apart on a line this high above the launch point.
constexpr int kSweepStep = 10;
constexpr float kSweepHeight = 100;

void setDimmed(MBubble* bubble, bool dimmed) {
    bubble->setManualSleepState(dimmed);
    bubble->setNormalSleep(dimmed);
}

} // namespace

/// On the first level, dims every bubble but the groups that the loaded one can reach.
void MShooterLayer::showBubbleLight() {
    if (screen::game()->getLevel() > 0)
        return;
    checkBubbleLight();

    auto* board = MBubbleMng::getInstance();
    const Vec2 origin = GameCenterController::Origin;
    const int width = static_cast<int>(screen::windowSize().width);
    bool found = false;
    for (int x = 1; getShootBubble() && x < width; x += kSweepStep) {
        const Vec2 rest = aim_Check(PathTracer::slopeOf(origin, {x, origin.y + kSweepHeight}));
        if (rest.x != -1)
            found |= board->getBubbleLight(MMap::ScreenLocation2Grid(rest), loadedId());
    }
    MPlayerData::getInstance()->setIsCanShoot(found);
    if (!found)
        return;

    // The board has flagged the groups; it is the others that must sleep.
    for (const auto [index, bubble] : board->getBubbleMap())
        setDimmed(bubble, !bubble->isManualSleep());
}

void MShooterLayer::checkBubbleLight() {
    for (const auto [index, bubble] : MBubbleMng::getInstance()->getBubbleMap()) {
        if (bubble->isManualSleep())
            setDimmed(bubble, false);
    }
}

void MShooterLayer::showGuideFinger(bool visible) {
    screen::setVisible(_role->getGuideFinger(), visible);
}

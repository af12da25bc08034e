/*
 * Runs an explosion along a chain of linked bubbles. An id packs kind, axis and place on the
 * chain, and Piece unpacks them wherever a rule needs them. forceExplode() deals with its own
 * piece, then asks the neighbours through isConnect() and passes the explosion on to those that
 * answer yes. A heart goes through the ordinary burst, while changeBubble() swaps a chained piece
 * for the plain bubble of its colour.
 */
#include "Classes/Game/Bubble/Chain/MChainHeartBubble.h"

#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"
#include "engine/draw/Sprite.h"

using namespace engine;

namespace {

constexpr float kLinkDelay = 0.02f;
constexpr float kSettleDelay = 0.1f;

/// The two ends of each of the three axes.
constexpr std::array<std::array<Vec2, 2>, 3> kAxes{{{MMapDirection::Left, MMapDirection::Right},
                                                    {MMapDirection::TopRight, MMapDirection::BottomLeft},
                                                    {MMapDirection::TopLeft, MMapDirection::BottomRight}}};

/// The families come in threes, one for each axis, hearts first: a piece in the middle, then one for each end.
struct Piece {
    explicit Piece(int id) {
        // The division drops the last digit. ChainHeart + 52 gives 5, a heart on axis 1 at end 1;
        // ChainHeart + 132 gives 13, a chained piece on axis 13 / 3 % 3 = 1 at end 0.
        const int number = (id - BubbleId::ChainHeart) / 10;
        isHeart = number < 9;
        axis = number / 3 % 3;
        end = number % 3 - 1;
    }

    bool serves(int side) const { return end < 0 || end == side; }
    /// A chained piece at an end is the last of its chain.
    bool passesOnTowards(int side) const { return isHeart ? serves(side) : end < 0; }

    bool isHeart;
    int axis;
    /// Negative for a piece in the middle.
    int end;
};

} // namespace

bool MChainHeartBubble::init(int id) {
    const int color = BubbleId::colorOf(id);
    if (!initWithID(id, BubbleMode::Sprite, frameNameOf(color).c_str()))
        return false;
    Sprite* links = Sprite::createWithSpriteFrameName(frameNameOf(id - color));
    links->setAnchorPoint({});
    getBubbleSprite()->addChild(links);
    getBubbleSprite()->setCascadeOpacityEnabled(true);
    return true;
}

bool MChainHeartBubble::isChained(MBubble* member, int count) const {
    return count > 1 && Piece(getID()).isHeart && isChained(member->getID());
}

bool MChainHeartBubble::isConnect(const MBubble* exploding) const {
    const Piece source(exploding->getID());
    const Piece own(getID());
    if (!isChainBubble2(exploding->getID()) || own.isHeart || own.axis != source.axis)
        return false;
    for (const int side : {0, 1}) {
        // The side is seen from the exploding piece, which must pass the chain on that way; this
        // piece must be a middle one or the end on that same side.
        if (MMap::GridWithDirection(exploding->gridLocation(), kAxes[own.axis][side]) == gridLocation())
            return source.passesOnTowards(side) && own.serves(side);
    }
    return false;
}

float MChainHeartBubble::forceExplode(float time) {
    if (Piece(getID()).isHeart)
        MBubble::forceExplode(time);
    else
        after(time, [this] { changeBubble(); });

    clearAllSelected();
    for (MBubble* neighbor : getRelatedMBubbles(true, false)) {
        // Each link adds 0.02 seconds, so the third piece along goes off at time + 0.06.
        if (auto* piece = dynamic_cast<MChainHeartBubble*>(neighbor); piece && piece->isConnect(this))
            piece->explode(time + kLinkDelay);
    }
    return time;
}

void MChainHeartBubble::changeBubble() {
    MBubbleMng* board = MBubbleMng::getInstance();
    // If the swap fails, the chained piece must not stay behind, so it is deleted while it still
    // has its cell.
    if (!replaceOnGrid(MBubLoader::matchBubble(BubbleId::colorOf(getID()))) && isOnGrid())
        board->deleteBubbleWithLayer(gridLocation());
    board->validateDelay(kSettleDelay, kSettleDelay);
}

void MChainHeartBubble::explodeEffect() {
    if (!Piece(getID()).isHeart) {
        playEffect({"ChainEffect"});
        return;
    }
    MBubble::explodeEffect();
    playEffect({"ChainHeartEffect"});
}

float MChainHeartBubble::getExplodeEffectTime() const {
    return Piece(getID()).isHeart ? 0.4f : MBubble::getExplodeEffectTime();
}

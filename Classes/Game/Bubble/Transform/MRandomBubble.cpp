/*
 * Draws a weighted outcome, adds a colour where the outcome needs one, and puts the resulting
 * bubble into the cell.
 */
#include "Classes/Game/Bubble/Transform/MRandomBubble.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Always, .burst = {"RandomEffect", "play"}, .burstTime = 13.0f / 30};

constexpr std::array<int, 7> kOutcomes{BubbleId::Poison3, BubbleId::AddStep3, BubbleId::Flash,  BubbleId::Fire,
                                       BubbleId::Iron,    BubbleId::Star,     BubbleId::Plaster};
// In the order of kOutcomes, so both lists must change together. The sum is 580, which gives
// AddStep3 a share of 90/580, about 16 in 100.
constexpr std::array<int, 7> kWeights{100, 90, 80, 80, 80, 80, 70};

} // namespace

bool MRandomBubble::init() {
    return initWithKind(BubbleId::Random, kKind);
}

void MRandomBubble::putBubbleForNextId() {
    if (!isExplode())
        randomBubble();
}

int MRandomBubble::getRandomNormalBubbleId() {
    return MBubbleMng::getInstance()->drawBoardColor();
}

void MRandomBubble::randomBubble() {
    const int outcome = kOutcomes[chance::weightedIndex(kWeights)];
    // An outcome that is not special is the base of a row of ids, one for each colour, so the
    // drawn colour is added to it. A special one is a complete id and must stay as it is.
    const int color = isSpecialBubble(outcome) ? 0 : getRandomNormalBubbleId();
    replaceOnGrid(MBubLoader::matchBubble(outcome + color));
    explodeEffect();
}

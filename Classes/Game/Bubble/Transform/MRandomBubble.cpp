#include "Classes/Game/Bubble/Transform/MRandomBubble.h"

#include "Classes/Game/Bubble/BoardChance.h"
#include "Classes/Game/Bubble/MBubLoader.h"
#include "Classes/Game/Bubble/MBubbleMng.h"

namespace {

constexpr BubbleKind Kind{.joins = Joins::Always, .burst = {"RandomEffect", "play"}, .burstTime = 13.0f / 30};

constexpr std::array<int, 7> Outcomes{BubbleId::Poison3, BubbleId::AddStep3, BubbleId::Flash,  BubbleId::Fire,
                                      BubbleId::Iron,    BubbleId::Star,     BubbleId::Plaster};
constexpr std::array<int, 7> Weights{100, 90, 80, 80, 80, 80, 70};

} // namespace

bool MRandomBubble::init() {
    return initWithKind(BubbleId::Random, Kind);
}

void MRandomBubble::putBubbleForNextId() {
    if (isExplode())
        return;
    const int outcome = Outcomes[chance::weightedIndex(Weights)];
    const int color = isSpecialBubble(outcome) ? 0 : MBubbleMng::getInstance()->drawBoardColor();
    replaceOnGrid(MBubLoader::matchBubble(outcome + color));
    explodeEffect();
}

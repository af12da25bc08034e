/*
 * Shows score numbers from a reusable stock of pop-ups. A pop-up without a parent counts as idle,
 * so removing it from its host is what returns it to the stock. show has to come before
 * makeReadable, which needs the pop-up's host, text and scale to find the number a free place.
 */
#include "Classes/Game/Controller/ScorePopUps.h"

#include "Classes/Game/Controller/Stage.h"
#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/text/Label.h"

using namespace engine;

namespace scorePopUps {
namespace {

constexpr const char* kFile = "ExplodeScoreEffect";
constexpr const char* kPlace = "place";
constexpr size_t kStockSize = 96;
constexpr float kLineHeight = 24;
constexpr float kGap = 8;
/// A number worth looking at is drawn larger.
constexpr int kLeastBonus = 100;
constexpr float kBonusScale = 1.7f;
/// In widths and lines of a number, the nearest first.
constexpr Vec2 kStepsAside[] = {{0, 0},  {0, 1}, {0, -1}, {1, 0}, {-1, 0}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}, {0, 2},
                                {0, -2}, {1, 2}, {-1, 2}, {2, 0}, {-2, 0}, {0, 3}, {1, 3},  {-1, 3}, {2, 2},   {-2, 2}};

// The vector is allocated once and never destroyed, so no pop-up is released during static
// destruction at exit.
std::vector<RefPtr<CreateBubbleItem>>& stock() {
    static auto* popUps = new std::vector<RefPtr<CreateBubbleItem>>;
    return *popUps;
}

CreateBubbleItem* take() {
    const auto idle = std::ranges::find(stock(), nullptr, &Node::getParent);
    // With the whole stock on screen an extra pop-up is loaded. It does not join the stock, so
    // placesBeside does not see it.
    if (idle == stock().end())
        return CreateBubbleItem::LoadFromSBXI(kFile);
    // A level may have been left while it played.
    (*idle)->cleanup();
    (*idle)->setRotation(0);
    // Undoes the shift that makeReadable gave the number in its last use.
    if (Node* place = (*idle)->getByName<Node>(kPlace))
        place->setPosition({});
    return *idle;
}

/// Where the numbers of the pop-up's siblings stand.
std::vector<Vec2> placesBeside(const Node& popUp) {
    std::vector<Vec2> places;
    for (const auto& other : stock()) {
        if (other != &popUp && other->getParent() == popUp.getParent())
            places.push_back(other->getPosition() + other->getByName<Node>(kPlace)->getPosition());
    }
    return places;
}

/// The place nearest to the wanted one at which a number of that size covers no other and lies inside the stage.
Vec2 freePlaceNear(Vec2 wanted, Size number, const std::vector<Vec2>& taken) {
    const float halfWidth = number.width / 2;
    const auto inside = [&](Vec2 step) {
        // Only the sideways position is clamped: a number 48 wide that is wanted at x = 10 moves
        // to 24. It must not be wider than the stage, as std::clamp needs ordered limits.
        return Vec2(std::clamp(wanted.x + step.x * number.width, halfWidth, stage::size().width - halfWidth),
                    wanted.y + step.y * number.height);
    };
    for (const Vec2 step : kStepsAside) {
        const Vec2 place = inside(step);
        const auto covers = [&](Vec2 other) {
            // The tolerance of 1 lets numbers exactly one step apart count as separate despite
            // rounding.
            return std::abs(other.x - place.x) < number.width - 1 && std::abs(other.y - place.y) < number.height - 1;
        };
        if (std::ranges::none_of(taken, covers))
            return place;
    }
    // When every step is taken, an overlap at the wanted place is accepted.
    return inside({});
}

} // namespace

void fillStock() {
    while (stock().size() < kStockSize) {
        CreateBubbleItem* popUp = CreateBubbleItem::LoadFromSBXI(kFile);
        // Without this return a scene file that fails to load would keep the loop running forever.
        if (!popUp)
            return;
        stock().emplace_back(popUp);
    }
}

CreateBubbleItem* show(Node* host, Vec2 position, int score, int color, float delay) {
    const std::string timeline = std::to_string(color);
    CreateBubbleItem* popUp = host ? take() : nullptr;
    // Checked before the pop-up gets a parent, so one from the stock stays idle when the colour
    // has no timeline.
    if (!popUp || popUp->getAnimTime(timeline) <= 0)
        return nullptr;
    popUp->setPosition(position);
    host->addChild(popUp);
    if (auto* label = popUp->getByName<Label>("font1"))
        label->setString(std::to_string(score));
    if (Node* place = popUp->getByName<Node>(kPlace))
        place->setScale(score >= kLeastBonus ? kBonusScale : 1);
    popUp->playAnim(timeline, {}, true, delay);
    return popUp;
}

void makeReadable(CreateBubbleItem& popUp) {
    const auto* label = popUp.getByName<Label>("font1");
    Node* place = popUp.getByName<Node>(kPlace);
    if (!label || !place)
        return;
    // A label 40 wide at bonus scale needs (40 + 8) * 1.7 = 81.6 by 24 * 1.7 = 40.8.
    const Size number = Size(label->getContentSize().width + kGap, kLineHeight) * place->getScale();
    place->setPosition(freePlaceNear(popUp.getPosition(), number, placesBeside(popUp)) - popUp.getPosition());
}

} // namespace scorePopUps

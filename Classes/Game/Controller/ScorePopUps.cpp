#include "Classes/Game/Controller/ScorePopUps.h"

#include "Classes/Tool/CreateBubbleItem.h"
#include "engine/text/Label.h"

using namespace engine;

namespace scorePopUps {
namespace {

constexpr const char* kFile = "ExplodeScoreEffect";
constexpr size_t kStockSize = 96;

std::vector<RefPtr<CreateBubbleItem>>& stock() {
    static auto* popUps = new std::vector<RefPtr<CreateBubbleItem>>;
    return *popUps;
}

CreateBubbleItem* take() {
    const auto idle = std::ranges::find(stock(), nullptr, &Node::getParent);
    if (idle == stock().end())
        return CreateBubbleItem::LoadFromSBXI(kFile);
    // A level may have been left while it played.
    (*idle)->cleanup();
    (*idle)->setRotation(0);
    return *idle;
}

} // namespace

void fillStock() {
    while (stock().size() < kStockSize) {
        CreateBubbleItem* popUp = CreateBubbleItem::LoadFromSBXI(kFile);
        if (!popUp)
            return;
        stock().emplace_back(popUp);
    }
}

Node* show(Node* host, Vec2 position, int score, int color, float delay) {
    const std::string timeline = std::to_string(color);
    CreateBubbleItem* popUp = host ? take() : nullptr;
    if (!popUp || popUp->getAnimTime(timeline) <= 0)
        return nullptr;
    popUp->setPosition(position);
    host->addChild(popUp);
    if (auto* label = popUp->getByName<Label>("font1"))
        label->setString(std::to_string(score));
    popUp->playAnim(timeline, {}, true, delay);
    return popUp;
}

} // namespace scorePopUps

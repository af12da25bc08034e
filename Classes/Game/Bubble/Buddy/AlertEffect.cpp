/*
 * Loads the frame from a scene file and fits its edges to the window at once, so that the corners
 * keep their size and only the edges stretch.
 */
#include "Classes/Game/Bubble/Buddy/AlertEffect.h"

#include "Classes/Game/ScreenKit.h"
#include "engine/draw/NineSliceSprite.h"

using namespace engine;

AlertEffect* AlertEffect::LoadFromSBXI(const std::string& name) {
    AlertEffect* effect = SceneFile(name).read<AlertEffect>();
    if (effect)
        effect->setContent();
    return effect;
}

// One corner stands for all four. A window 1000 wide with corners 100 wide gives top and bottom
// edges of 800, each keeping its height. A missing corner counts as size zero, and missing edges
// are skipped.
void AlertEffect::setContent() {
    const Node* corner = getSbxVarByName("spCorner");
    const Size cornerSize = corner ? corner->getContentSize() : Size{};
    const Size window = screen::windowSize();
    for (const char* name : {"spTop", "spBottom"}) {
        if (auto* edge = getSbxVarByName<NineSliceSprite>(name))
            edge->setPreferredSize({window.width - 2 * cornerSize.width, edge->getPreferredSize().height});
    }
    for (const char* name : {"spLeft", "spRight"}) {
        if (auto* edge = getSbxVarByName<NineSliceSprite>(name))
            edge->setPreferredSize({edge->getPreferredSize().width, window.height - 2 * cornerSize.height});
    }
}

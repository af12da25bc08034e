#include "Classes/Tool/CoreFunc.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Scene.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"

using namespace engine;
using namespace support;

namespace {

Image plainPicture(Color3B color) {
    Image picture(40, 40);
    std::ranges::fill(picture.pixels(), withAlpha(color, 255));
    return picture;
}

} // namespace

TEST(Shaders, AnOverlayDarkensShadeAndKeepsGloss) {
    Scene* scene = freshStage();
    Screen screen;
    const AssetFolder assets;
    assets.write("shade.png", plainPicture({64, 64, 64}));
    assets.write("gloss.png", plainPicture({191, 191, 191}));
    const auto show = [scene](const std::string& file, Vec2 place) {
        auto* sprite = create<Sprite>(file);
        sprite->setPosition(place);
        scene->addChild(sprite);
        return sprite;
    };
    constexpr Color3B kTint{255, 0, 0};
    CoreFunc::handleColorOverlay(show("shade.png", {100, 100}), kTint);
    CoreFunc::handleColorOverlay(show("gloss.png", {200, 100}), kTint);
    CoreFunc::handleColorOverlayWithName(show("shade.png", {300, 100}), kTint, "gloss.png");

    screen.shoot();
    EXPECT_TRUE(screen.shows({100, 100}, {128, 0, 0}));
    EXPECT_TRUE(screen.shows({200, 100}, {255, 127, 127}));
    EXPECT_TRUE(screen.shows({300, 100}, {255, 127, 127})) << "the named picture takes the sprite's place";
}

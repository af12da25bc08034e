/*
 * Writes a material, its shaders and a picture to an asset folder, draws a sprite with them and
 * reads colours back from the screen. The material's values pass through the parser into uniforms,
 * defines and blending, and the pixel at (5, 5) shows whether they arrived. Number parsing and
 * damaged files are tested without a screen.
 */
#include "engine/render/Material.h"

#include "engine/base/Random.h"
#include "engine/draw/Sprite.h"
#include "engine/render/Properties.h"
#include "engine/scene/Scene.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"

using namespace engine;
using namespace support;

namespace {

constexpr std::string_view glowMaterial = R"(
material glow // the name
{
    technique { pass
    {
        shader {
            vertexShader = glow.vsh
            fragmentShader = glow.fsh
            defines = HALF 0.5
            /* u_tint = 9,
               9 */
            u_tint = 0, 1, 0, 1
            u_size = windowSize
            sampler u_blue { path = blue.png }
        }
        renderState {
            blend = true
            blendSrc = one
            blendDst = ZERO
        }
    } }
})";

// Each channel proves one input: with u_red at 0.25 and a window 640 wide, red is 0.25 (64), green
// is 1 * HALF = 0.5 (128) and blue comes from the picture (255).
constexpr std::string_view glowShader = R"(
uniform vec4 u_tint;
uniform vec2 u_size;
uniform float u_red;
uniform sampler2D u_blue;
void main() {
    gl_FragColor = u_tint * HALF + texture2D(u_blue, vec2(0.5)) + vec4(u_red * u_size.x / 640.0, 0, 0, 0);
})";

TEST(Properties, ValuesAreTypedByTheirForm) {
    // The count of numbers picks the type, and five fit none. The 16 of a matrix run column by
    // column, so the 7 at index 12 is the x of the translation.
    const std::pair<const char*, std::optional<Properties::Numbers>> cases[] = {
        {"0.5", 0.5f},
        {"-2", -2.0f},
        {"1, 2", Vec2(1, 2)},
        {"1,2,3", Vec3{1, 2, 3}},
        {"1e3", {}},
        {".5", {}},
        {"1.2.3", {}},
        {"1, 2, 3, 4, 5", {}},
        {"", {}},
        {"1,0,0,0,0,1,0,0,0,0,1,0,7,0,0,1", Mat4::translation({7, 0, 0})},
    };
    for (const auto& [text, value] : cases)
        EXPECT_TRUE(Properties::parseNumbers(text) == value) << text;
}

TEST(Material, DrawsASpriteOnlyWhileEnabled) {
    AssetFolder folder;
    folder.write("fx/glow.material", glowMaterial);
    folder.write("fx/glow.vsh", Program::kStandardVertexSource);
    folder.write("fx/glow.fsh", glowShader);
    folder.write("fx/blue.png", pictureOf({"b"}));
    Screen screen;
    Scene* scene = freshStage();
    auto* sprite = create<Sprite>(create<Texture>(pictureOf({"rr", "rr"})));
    scene->addChild(sprite);

    sprite->setCustomMaterial("fx/glow.material");
    ASSERT_TRUE(sprite->getCustomMaterial());
    EXPECT_EQ(sprite->getCustomMaterial()->getName(), "glow");
    sprite->getCustomMaterial()->setParamFloat("u_red", 0.25f);
    sprite->setMaterialEnable(true);
    screen.shoot();
    EXPECT_TRUE(screen.shows({5, 5}, {64, 128, 255}));

    sprite->setMaterialEnable(false);
    screen.shoot();
    EXPECT_TRUE(screen.shows({5, 5}, red));
    // The blending taken from the material stays with the sprite after the material is switched
    // off.
    EXPECT_EQ(sprite->getBlendFunc(), (BlendFunc{blend::kOne, blend::kZero}));

    sprite->setCustomMaterial("fx/gone.material");
    EXPECT_EQ(sprite->getCustomMaterial(), nullptr);
}

TEST(Material, DamagedFilesFailOrLoadButNeverCrash) {
    AssetFolder folder;
    LogCapture log;
    // The long run of open braces nests 100,000 deep, which a parser that recurses without a limit
    // would pay for with its stack.
    for (const std::string& text : {std::string(), std::string("a {"), std::string("}"), std::string(100'000, '{')}) {
        folder.write("bad.material", text);
        EXPECT_EQ(Material::load("bad.material"), nullptr);
    }
    Random random(1);
    for (int run = longRun(200, 20'000); run > 0; --run) {
        std::string text(glowMaterial);
        // The literal has seven characters, so index 7 picks its terminating zero and a NUL byte
        // gets into the text too.
        for (int i = 0; i < 3; ++i)
            text[random.below(text.size())] = "{}=/*\n,"[random.below(8)];
        folder.write("bad.material", text);
        Material::load("bad.material");
    }
}

} // namespace

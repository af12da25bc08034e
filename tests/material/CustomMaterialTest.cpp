#include "material/CustomMaterial.h"

#include "engine/draw/Sprite.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/Gallery.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace support;
using testing::ElementsAre;

namespace {

constexpr std::string_view kEverything = R"(
material all {
    renderState { blendSrc = src_alpha }
    technique { pass {
        uniforms { u_tooEarly = 1 }
        shader {
            vertexShader = a.vert
            fragmentShader = timed.frag
            u_plain = 3
            sampler u_noise {
                path = noise.png
                mipmap = TRUE
                wrapS = repeat
                magFilter = NEAREST
            }
            sampler u_own {
                editorTexture = true
                wrapT = REPEAT
            }
        }
        editorUniforms {
            u_plain = true
            u_power = true
            u_shift = true
            u_light = true
            u_tint = true
            u_turn = true
            u_screen = true
            u_unmarked = TRUE
        }
        uniforms {
            u_power = -0.5
            u_shift = 1, 2
            u_light = 1, 2, 3
            u_tint = 1, 0, 0, 1
            u_turn = 1,0,0,0, 0,1,0,0, 0,0,1,0, 7,0,0,1
            u_screen = windowSize
            u_unmarked = 4
            u_late = 5
        }
        editorUniforms { u_late = true }
        renderState { blend = true
                      blendDst = unheard }
        stranger { }
        uniforms { u_skipped = 1 }
    } }
    technique { pass { shader {
        vertexShader = a.vert
        fragmentShader = timed.frag
        defines = SECOND
    } } }
})";

struct CustomMaterials : testing::Test {
    CustomMaterials() {
        files.addFile("fx/a.vert", Program::kStandardVertexSource);
        files.addFile("fx/timed.frag", "uniform float u_time;\nvoid main() {}");
        files.addFile("fx/all.material", kEverything);
        files.addPicture("fx/noise.png", 8, 8);
        files.addPicture("dot.png", 8, 8);
        files.show("<Node><Sprite name='s' frame='dot.png' materialBall='fx/all.material u_power=2'/></Node>");
        sprite = &files.get<Sprite>("s");
        material = &dynamic_cast<CustomMaterial&>(*sprite->getCustomMaterial());
    }

    std::optional<UniformValue> uniform(const char* name, size_t technique = 0) const {
        const UniformValue* value = material->getTechniques()[technique].passes[0].programState->getUniform(name);
        return value ? std::optional(*value) : std::nullopt;
    }

    SceneFiles files;
    Sprite* sprite;
    CustomMaterial* material;
};

TEST_F(CustomMaterials, ListOnlyUniformsThatWereMarkedBeforehand) {
    EXPECT_EQ(material->getMaterialPath(), "fx/all.material");
    EXPECT_THAT(material->getParamsFloat(), ElementsAre(UniformParamFloat{"u_power", 2}));
    EXPECT_THAT(material->getParamsVec2(), ElementsAre(UniformParamVec2{"u_shift", {1, 2}}));
    EXPECT_THAT(material->getParamsVec3(), ElementsAre(UniformParamVec3{"u_light", {1, 2, 3}}));
    EXPECT_THAT(material->getParamsVec4(), ElementsAre(UniformParamVec4{"u_tint", {1, 0, 0, 1}}));
    EXPECT_THAT(material->getParamsMat4(), ElementsAre(UniformParamMat4{"u_turn", Mat4::translation({7, 0, 0})}));
    EXPECT_THAT(material->getParamsString(), ElementsAre(UniformParamString{"u_screen", "windowSize"}));
    EXPECT_TRUE(uniform("u_power") == UniformValue(2.0f));
    EXPECT_TRUE(uniform("u_late") == UniformValue(5.0f));
    EXPECT_FALSE(uniform("u_tooEarly") || uniform("u_skipped"));

    material->setParamsString("u_screen", "delta");
    material->setParamsVec2("u_new", {3, 4});
    EXPECT_TRUE(uniform("u_screen") == UniformValue(AutoBinding::Delta));
    EXPECT_TRUE(uniform("u_new") == UniformValue(Vec2(3, 4)));
    EXPECT_EQ(material->getParamsString()[0].value, "delta");
    EXPECT_EQ(material->getParamsVec2().size(), 1u);
}

TEST_F(CustomMaterials, SamplersTakeAFileBesideThemOrFollowTheSpritesFrame) {
    const RefPtr<Texture> noise = TextureCache::getInstance()->getTextureForKey("fx/noise.png");
    ASSERT_TRUE(uniform("u_noise") == UniformValue(noise));
    EXPECT_TRUE(noise->hasMipmaps());
    EXPECT_EQ(noise->getTexParameters(),
              (TexParams{TexParams::kLinearMipmapNearest, TexParams::kNearest, TexParams::kRepeat}));

    const RefPtr<Texture> sheet = create<Texture>(100, 200);
    auto* frame = create<SpriteFrame>(sheet, Rect(10, 50, 25, 100));
    sprite->setSpriteFrame(frame);
    EXPECT_TRUE(uniform("u_own") == UniformValue(sheet));
    EXPECT_TRUE(uniform("u_texRectOffset") == UniformValue(Vec2(0.1f, 0.25f)));
    EXPECT_TRUE(uniform("u_texRectSize") == UniformValue(Vec2(0.25f, 0.5f)));
    EXPECT_EQ(sheet->getTexParameters().wrapT, TexParams::kRepeat);

    SpriteFrameCache::getInstance()->addSpriteFrame(frame, "noise.png");
    Material::load("fx/all.material");
    EXPECT_TRUE(uniform("u_noise") == UniformValue(sheet));
}

TEST_F(CustomMaterials, TimeRunsOncePerPassWhileTheSpriteDrawsWithIt) {
    tick(3);
    EXPECT_FALSE(uniform("u_time"));
    sprite->setMaterialEnable(true);
    tick(3);
    for (const size_t technique : {0, 1})
        EXPECT_NEAR(std::get<float>(*uniform("u_time", technique)), 6 * frameTime, 1e-5);
    EXPECT_EQ(sprite->getBlendFunc(), BlendFunc::kAdditive);

    material->updateUniformTime(9999.8f);
    material->updateUniformTime(0.3f);
    EXPECT_TRUE(uniform("u_time") == UniformValue(0.0f));
}

TEST_F(CustomMaterials, DamagedFilesAreDrawnWithOrRefusedByName) {
    Random random(1);
    sprite->setMaterialEnable(true);
    for (int run = longRun(200, 2000); run > 0; --run) {
        const LogCapture log;
        const std::string text(kEverything);
        files.addFile("fx/bad.material", run % 2 ? damaged(text, random) : withWildNumbers(text, random));
        Material* loaded = Material::load("fx/bad.material");
        ASSERT_TRUE(loaded || log.countOf("fx/bad.material") == 1);
        sprite->setCustomMaterial(loaded);
        tick();
    }
    EXPECT_EQ(CustomMaterial::createWithFilename("gone.material"), nullptr);
}

TEST(MaterialGallery, EachKindOfParameterReachesItsShader) {
    Screen screen;
    SceneFiles files;
    addGallery(files);
    const LogCapture log;
    files.root = nimbrel::KIVReader(files.library).readNodeGraphFromFile("Materials");
    files.stage->addChild(files.root);
    screen.shoot();
    const std::pair<const char*, Color3B> middles[] = {{"off", {255, 160, 0}},      {"number", {172, 172, 172}},
                                                       {"triple", {255, 236, 230}}, {"quadruple", {64, 160, 0}},
                                                       {"matrix", {0, 160, 255}},   {"blended", {255, 160, 255}},
                                                       {"bound", {96, 150, 255}}};
    for (const auto& [name, color] : middles)
        EXPECT_TRUE(screen.shows(files.get(name).getWorldPosition(), color)) << name;
    EXPECT_THAT(log.lines(), testing::IsEmpty());
}

} // namespace

/*
 * Runs the texture cache and the sprite frame cache on pictures and sheets written to a folder of
 * assets. The fixture puts pictures on stage, a Screen draws them, and the colour at a known place
 * tells whether a picture or its denser "@2x" twin was used. Twins arrive later than the plain
 * picture, so viewport, ticks and shots have to come in that order. The caches, the renderer and
 * the engine's configuration are shared by the whole process. A replacement of one GL query gives
 * these tests a fixed limit on texture sizes.
 */
#include "engine/base/EngineConfig.h"
#include "engine/base/TaskPool.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"

#include <GLES2/gl2.h>
#include <dlfcn.h>
#include <gmock/gmock.h>

using namespace engine;
using support::blue;
using support::pictureOf;
using support::red;

namespace {

constexpr int kLargestSide = 4096;

/// One that shows so many pixels a point.
Viewport displayOf(float pixelsPerPoint) {
    const Size pixels = Director::getInstance()->getWinSize() * pixelsPerPoint;
    return {0, 0, int(pixels.width), int(pixels.height)};
}

} // namespace

/// Makes the driver one that takes no longer sides.
extern "C" void glGetIntegerv(GLenum name, GLint* value) {
    // RTLD_NEXT finds the next definition of the symbol after this one, which is the GL library's
    // own. Calling glGetIntegerv by name here would recurse without end. The static keeps the
    // lookup to a single time.
    static const auto ask = reinterpret_cast<decltype(&glGetIntegerv)>(dlsym(RTLD_NEXT, "glGetIntegerv"));
    ask(name, value);
    // This has to follow the real call, whose answer would otherwise overwrite the limit. Other
    // queries keep the driver's values.
    if (name == GL_MAX_TEXTURE_SIZE)
        *value = kLargestSide;
}

namespace {

class PictureCaches : public testing::Test {
protected:
    // A letter becomes a square of 10 pixels unless a size is given, so this picture is 20 by 10
    // and red at the place the tests look at. Twins are painted blue to be told from it.
    PictureCaches() { folder.write("a.png", pictureOf({"rg"})); }
    ~PictureCaches() override { EngineConfig::setDefaultEmptyPic(""); }

    /// Puts the pictures on stage, one above the other.
    static void show(const std::vector<std::string>& pictures) {
        Scene* scene = support::freshStage();
        for (const std::string& picture : pictures) {
            Sprite* sprite = Sprite::create(picture);
            sprite->setAnchorPoint({});
            // The count is read before the sprite is added, so the first one sits at 0 and the
            // second at 10. placeOf() relies on this and gives the middle of a picture's first
            // square.
            sprite->setPosition(0, 10.0f * scene->getChildrenCount());
            scene->addChild(sprite);
        }
    }
    static Vec2 placeOf(int picture) { return {5, 10.0f * picture + 5}; }

    // Wraps the properties of a single frame, always called "ball", in a sheet that cuts from
    // a.png. An empty `frame` gives a frame without a rectangle.
    void writeSheet(const std::string& name, const std::string& frame) {
        folder.write(name, "<plist><dict><key>picture</key><string>a.png</string><key>frames</key><dict>"
                           "<key>ball</key><dict>" +
                               frame + "</dict></dict></dict></plist>");
    }

    support::AssetFolder folder;
    support::LogCapture log;
    TextureCache& textures = *TextureCache::getInstance();
    Renderer& renderer = Director::getInstance()->getRenderer();
    SpriteFrameCache& frames = *SpriteFrameCache::getInstance();
};

TEST_F(PictureCaches, ADisplayShowsTheDenseTwinsWhileItIsLarge) {
    folder.write("a@2x.png", pictureOf({"bb"}, 20));
    folder.write("misfit.png", pictureOf({"r"}));
    // The twin is 40 by 20, but double the plain 10 by 10 would be 20 by 20, so it is refused and
    // the picture stays red.
    folder.write("misfit@2x.png", pictureOf({"bb"}, 20));
    show({"a.png", "misfit.png"});
    support::Screen screen(displayOf(2));
    // The switch has some slack: 1.1 pixels a point shows red on the way up but keeps blue on the
    // way down from 1.7, and only 0.8 brings red back. A display that hovers near one density thus
    // does not make pictures flip to and fro.
    for (const auto& [pixelsPerPoint, color] :
         {std::pair{1.1f, red}, {1.7f, blue}, {1.1f, blue}, {0.8f, red}, {1.7f, blue}}) {
        renderer.setViewport(displayOf(pixelsPerPoint));
        support::tick();
        screen.shoot();
        EXPECT_TRUE(screen.shows(placeOf(0), color)) << pixelsPerPoint;
        EXPECT_TRUE(screen.shows(placeOf(1), red)) << pixelsPerPoint;
        // The size in points stays that of the plain picture, whichever pixels are shown, so
        // layouts do not move.
        EXPECT_EQ(textures.addImage("a.png")->getContentSize(), Size(20, 10));
    }
}

TEST_F(PictureCaches, EachContextGetsTheTwinsAnewThatItsDriverTakes) {
    folder.write("a@2x.png", pictureOf({"bb"}, 20));
    // 4096 / 20 + 1 is 205 squares. The plain picture is 2050 pixels long and fits, while its twin
    // is 4100 and exceeds the driver's limit.
    folder.write("long.png", pictureOf({std::string(kLargestSide / 20 + 1, 'r')}));
    folder.write("long@2x.png", pictureOf({std::string(kLargestSide / 20 + 1, 'b')}, 20));
    show({"a.png", "long.png"});
    for (const char* context : {"first", "second"}) {
        SCOPED_TRACE(context);
        // A new Screen stands for a new context, in which the twin has to be loaded again: the
        // first shot is still red and the second one blue.
        support::Screen screen(displayOf(2));
        screen.shoot();
        EXPECT_TRUE(screen.shows(placeOf(0), red));
        screen.shoot();
        EXPECT_TRUE(screen.shows(placeOf(0), blue));
        EXPECT_TRUE(screen.shows(placeOf(1), red));
        for (const char* picture : {"a.png", "long.png"})
            EXPECT_TRUE(textures.addImage(picture)->takeFinerImage().empty()) << "it would stay in memory";
    }
}

TEST_F(PictureCaches, APackedPictureFindsItsDenseTwin) {
    struct : PackedAssets {
        void rename(std::string&, std::string& file) override {
            file = file == "c.png" ? "1.bin" : file == "c@2x.png" ? "2.bin" : file;
        }
        std::optional<Bytes> cached(const std::string&) override { return {}; }
        void decode(const std::string&, Bytes&) override {}
    } packer;
    FileUtils* files = FileUtils::getInstance();
    const std::string package = files->makeTemporaryFolder();
    pictureOf({"rg"}).savePng(package + "/1.bin");
    pictureOf({"rg"}, 20).savePng(package + "/2.bin");
    files->setPackageFolder(package);
    files->setPackedAssets(&packer);
    Texture* packed = textures.addImage("c.png");
    renderer.setViewport(displayOf(2));
    support::tick(2);
    // No Screen has drawn the texture, so the finer image still waits in it: two squares of 20
    // pixels make 40.
    EXPECT_EQ(packed->takeFinerImage().getWidth(), 40);
    // `packer` lives on this function's stack and must be unset before it goes.
    files->setPackedAssets(nullptr);
}

TEST_F(PictureCaches, GivesOnePremultipliedTextureAFileAndReloadsInPlace) {
    Image translucent(1, 1);
    translucent.at(0, 0) = {255, 100, 0, 51};
    folder.write("glass.png", translucent);
    const RefPtr<Texture> texture = textures.addImage("glass.png");
    ASSERT_TRUE(texture);
    // Colours are multiplied by alpha on loading: 255 * 51 / 255 is 51 and 100 * 51 / 255 is 20.
    EXPECT_EQ(texture->getImage().at(0, 0), (Color4B{51, 20, 0, 51}));
    EXPECT_EQ(textures.addImage(texture->getPath()), texture);

    folder.write("glass.png", pictureOf({"b"}));
    EXPECT_TRUE(textures.reloadTexture("glass.png"));
    // The pointer taken before the reload sees the new size, so holders of a texture need not
    // fetch it again.
    EXPECT_EQ(texture->getContentSize(), Size(10, 10));

    textures.removeTextureForKey("glass.png");
    // The one reference left is the test's own, which shows that the cache let go.
    EXPECT_EQ(texture->getReferenceCount(), 1u);
}

TEST_F(PictureCaches, MissingPicturesGetTheStandInAndBrokenOnesNothing) {
    EXPECT_EQ(textures.addImage("gone.png"), nullptr);
    EngineConfig::setDefaultEmptyPic("a.png");
    EXPECT_EQ(textures.addImage("gone.png"), textures.addImage("a.png"));
    EXPECT_EQ(textures.addImage("(null).tiff"), nullptr);

    const std::string whole = FileUtils::getInstance()->readText("a.png");
    for (const std::string& broken : {std::string(), whole.substr(0, whole.size() / 2), std::string("no picture")}) {
        folder.write("broken.png", broken);
        EXPECT_EQ(textures.addImage("broken.png"), nullptr);
    }
    // One line for each attempt: a failure is neither remembered silently nor reported twice.
    EXPECT_EQ(log.countOf("broken.png"), 3);
}

TEST_F(PictureCaches, AsynchronousLoadsCompleteLaterAndInOrder) {
    support::freshStage();
    folder.write("b.png", pictureOf({"b"}));
    Texture* cached = textures.addImage("a.png");
    std::vector<Texture*> results;
    for (const char* file : {"b.png", "a.png", "gone.png", "b.png"})
        textures.addImageAsync(file, [&](Texture* texture) { results.push_back(texture); });
    // With the pool idle the loading is done, so empty results prove that callbacks wait for a
    // tick, even the one for the cached a.png.
    TaskPool::getInstance()->waitUntilIdle();
    EXPECT_TRUE(results.empty());

    support::tick();
    Texture* loaded = textures.getTextureForKey("b.png");
    ASSERT_TRUE(loaded);
    // Results keep the order of the requests although they take different times, and both requests
    // for b.png get the same texture.
    EXPECT_THAT(results, testing::ElementsAre(loaded, cached, nullptr, loaded));
}

TEST_F(PictureCaches, FramesOfOneNameAreToldApartByTheirSheets) {
    writeSheet("one.plist", "");
    writeSheet("two.plist", "<key>rotated</key><true/><key>rect</key><array><integer>1</integer><integer>2</integer>"
                            "<integer>3</integer><integer>4</integer></array>");
    folder.write("bad.plist", "<plist><dict>");
    // Adding one.plist again does not make it the latest, and the two unusable sheets leave the
    // frames alone, so a plain lookup finds two.plist.
    for (const char* sheet : {"one.plist", "two.plist", "one.plist", "bad.plist", "gone.plist"})
        frames.addSpriteFramesWithFile(sheet);

    const SpriteFrame* latest = frames.getSpriteFrameByName("ball");
    ASSERT_TRUE(latest);
    EXPECT_EQ(latest->getRect(), Rect(1, 2, 3, 4));
    // The sheet gives no original size, so that of the rectangle is taken.
    EXPECT_EQ(latest->getOriginalSize(), Size(3, 4));
    EXPECT_TRUE(latest->isRotated());
    EXPECT_EQ(frames.getSpriteFrameByName("ball", {"one.plist"})->getSheetFile(), "one.plist");
    // "ne.plist" is only the tail of "one.plist" and must not match it. The lookup then falls back
    // to the latest frame, unless Fallback::None forbids that.
    EXPECT_EQ(frames.getSpriteFrameByName("ball", {"ne.plist"}), latest);
    EXPECT_EQ(frames.getSpriteFrameByName("ball", {"ne.plist"}, SpriteFrameCache::Fallback::None), nullptr);

    frames.removeSpriteFramesFromFile("two.plist");
    EXPECT_EQ(frames.getSpriteFrameByName("ball")->getSheetFile(), "one.plist");
    frames.removeSpriteFramesFromFile("one.plist");
    EXPECT_EQ(frames.getSpriteFrameByName("ball"), nullptr);
    // A sheet that was removed must not count as loaded any more, or adding it again would do
    // nothing.
    frames.addSpriteFramesWithFile("two.plist");
    EXPECT_NE(frames.getSpriteFrameByName("ball"), nullptr);
}

} // namespace

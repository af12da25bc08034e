/*
 * Feeds pictures, sprite sheets, particle files, fonts and other assets that are damaged or cut
 * short to their loaders, and draws what they return. The tests expect that a file either works or
 * leaves a line in the log, and that a broken patch gives way to the packaged file behind it. The
 * fixture writes the files into an asset folder, spoils them with a fixed random seed, and shows
 * the resulting nodes on a fresh stage for some frames. Limits are checked as well, such as
 * pictures that claim huge sizes or repeat their scans.
 */
#include "engine/draw/NineSliceSprite.h"
#include "engine/draw/ParticleSystemQuad.h"
#include "engine/draw/ProgressTimer.h"
#include "engine/draw/Sprite.h"
#include "engine/files/FileUtils.h"
#include "engine/files/JsonFile.h"
#include "engine/files/Plist.h"
#include "engine/render/Material.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"
#include "engine/scene/Scene.h"
#include "engine/text/Font.h"
#include "engine/text/Label.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Screen.h"
#include "tests/support/engine/Stage.h"

#include <SDL_image.h>
#include <gtest/gtest.h>
#include <sanitizer/lsan_interface.h>
#include <sys/resource.h>
#include <zlib.h>

using namespace engine;
using namespace support;
using namespace std::string_literals;
using namespace std::string_view_literals;

namespace {

// One rotated piece whose rectangle starts at 2, 2. The tests damage this text or move that
// corner.
constexpr const char* kSheet = R"(<dict><key>picture</key><string>good.png</string><key>frames</key><dict>
<key>piece</key><dict><key>rotated</key><integer>1</integer>
<key>rect</key><array><real>2</real><real>2</real><real>8</real><real>12</real></array>
<key>offset</key><array><real>1</real><real>1</real></array>
<key>size</key><array><real>12</real><real>16</real></array></dict></dict></dict>)";

constexpr const char* kEmitter = R"(<dict><key>textureFileName</key><string>good.png</string>
<key>maxParticles</key><integer>20</integer><key>emitterType</key><integer>0</integer>
<key>duration</key><real>1</real><key>particleLifespan</key><real>1</real><key>speed</key><real>50</real>
<key>startParticleSize</key><real>9</real><key>finishParticleSize</key><real>5</real><key>angle</key><real>9</real>
<key>startColorAlpha</key><real>1</real><key>radialAcceleration</key><real>3</real>
<key>blendFuncSource</key><integer>770</integer><key>blendFuncDestination</key><integer>1</integer></dict>)";

/// Sixteen red pixels a side, lossless.
constexpr auto kWebp =
    "\x52\x49\x46\x46\x1c\x00\x00\x00\x57\x45\x42\x50\x56\x50\x38\x4c\x0f\x00\x00\x00\x2f\x0f\xc0\x03\x00\x07\x10\xfd\x8f\xfe\x07\x22\xa2\xff\x01\x00"sv;

// The signature takes 8 bytes and the header chunk 25: length, name, 13 bytes of data and
// checksum.
constexpr size_t kFirstChunkBehindHeader = 33;

/// Whatever can be read of a damaged file is drawn too; the sanitizers do most of the checking.
struct DamagedFiles : testing::Test {
    DamagedFiles() { folder.write("good.png", pictureOf({"rr", "rr"}, 8)); }

    static std::string contentsOf(const std::string& name) { return FileUtils::getInstance()->readText(name); }

    static std::string checksumOf(const std::string& chunk) {
        // The format stores the checksum with its highest byte first and takes it over the chunk's
        // name and data, but not its length.
        const uint32_t checksum = SDL_SwapBE32(crc32(0, reinterpret_cast<const Bytef*>(chunk.data()), chunk.size()));
        return {reinterpret_cast<const char*>(&checksum), sizeof checksum};
    }

    /// Most programs write such a chunk between a picture's header and its pixels.
    static std::string pngWithComment() {
        const std::string comment = "tEXtTitle\0red"s;
        // The four letters of the name do not count, so 13 bytes give a length of 9.
        const std::string length = {0, 0, 0, static_cast<char>(comment.size() - 4)};
        return contentsOf("good.png").insert(kFirstChunkBehindHeader, length + comment + checksumOf(comment));
    }

    static std::string goodJpeg() {
        const std::string png = FileUtils::getInstance()->fullPath("good.png");
        SDL_Surface* surface = IMG_Load(png.c_str());
        // Saved beside the original, so the result can be read back as an asset.
        IMG_SaveJPG(surface, (png + ".jpg").c_str(), 90);
        SDL_FreeSurface(surface);
        return contentsOf("good.png.jpg");
    }

    /// Under a new name each time, which no cache knows.
    std::string store(const char* extension, std::string_view contents) {
        const std::string name = "file-" + std::to_string(++files) + extension;
        folder.write(name, contents);
        return name;
    }

    std::string spoiled(const std::string& text) {
        // About a third of the texts get raw damage. The others keep their structure and get
        // strange numbers, which reach further into the code.
        return random.below(3) == 0 ? damaged(text, random) : withWildNumbers(text, random);
    }

    void show(Node* node, int frames = 1) {
        node->setPosition(300, 500);
        scene->addChild(node);
        tick(frames);
        // Taken out again so that the next run draws only its own node.
        node->removeFromParent();
    }

    AssetFolder folder;
    LogCapture log;
    Scene* scene = freshStage();
    // The fixed seed makes a failure repeat with the same damage.
    Random random{11};
    int files = 0;
};

TEST_F(DamagedFiles, APictureOfAnyFormatIsReadOrNamedInTheLog) {
#ifdef __SANITIZE_ADDRESS__
    // Newer releases of the picture library lose the pixels of a JPEG file that breaks off.
    const __lsan::ScopedDisabler leaksAreNotOurs;
#endif
    for (const std::string& good : {pngWithComment(), goodJpeg(), std::string(kWebp)}) {
        Image image;
        // The whole file has to be readable first, or the damaged runs would prove nothing. The
        // colours leave some room because JPEG does not keep them exactly.
        ASSERT_TRUE(image.initWithFile(store(".picture", good)));
        EXPECT_GT(image.at(15, 15).r, 250);
        EXPECT_LT(image.at(15, 15).b, 5);
        for (int run = longRun(40, 2000); run > 0; --run) {
            const std::string name = store(".picture", damaged(good, random));
            EXPECT_TRUE(image.initWithFile(name) || log.countOf(name) == 1) << name;
        }
    }
}

TEST_F(DamagedFiles, APngWhoseChunksLeadBeyondItsEndIsRefused) {
    const std::string good = pngWithComment();
    // The length has its highest byte first. Changing the first byte claims about two billion
    // bytes, changing the last claims 127 instead of 9.
    for (const size_t lengthByte : {kFirstChunkBehindHeader, kFirstChunkBehindHeader + 3}) {
        std::string wrong = good;
        wrong[lengthByte] = '\x7f';
        EXPECT_FALSE(Image().initWithFile(store(".png", wrong)));
    }
    // Cuts at every place, from no bytes at all to all but the last.
    for (size_t size = 0; size < good.size(); ++size)
        EXPECT_FALSE(Image().initWithData(toBytes(good.substr(0, size)))) << size;
}

TEST_F(DamagedFiles, APictureThatClaimsToBeHugeGetsNoMemory) {
    const auto pngOf = [this](std::string_view sides) {
        std::string png = contentsOf("good.png");
        png.replace(16, 8, sides);
        // The header's checksum is made anew over its name and 13 bytes of data. Otherwise the
        // file would be refused for the checksum and its size would not be tested.
        return png.replace(29, 4, checksumOf(png.substr(12, 17)));
    };
    const auto jpegOf = [](std::string_view sides) {
        std::string jpeg = goodJpeg();
        // Behind the mark come two bytes of length and one of precision, then height and width.
        return jpeg.replace(jpeg.find("\xff\xc0") + 5, 4, sides);
    };
    const auto webpOf = [](std::string_view sides) { return std::string(kWebp).replace(21, 4, sides); };

    // The peak does not fall again, so it also shows memory that was given back at once.
    const auto peakMegabytes = [] {
        rusage usage{};
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss / 1024;
    };
    const long before = peakMegabytes();
    for (const std::string& file : {
             // At 4 bytes a pixel this would take 1.6 GB, and even the 8192 squares 256 MB, well
             // over the 100 allowed below.
             pngOf("\0\0\x4e\x20\0\0\x4e\x20"sv), // 20,000 each.
             pngOf("\0\0\x20\0\0\0\x20\0"sv),     // 8192 each.
             jpegOf("\x4e\x20\x4e\x20"sv), jpegOf("\x20\0\x20\0"sv),
             webpOf("\xff\xff\xff\x0f"sv), // 16384 each.
             webpOf("\xff\xdf\xff\x07"sv), // 8192 each.
         })
        EXPECT_FALSE(Image().initWithFile(store(".picture", file)));
    EXPECT_LT(peakMegabytes() - before, 100);
}

TEST_F(DamagedFiles, AJpegThatPaintsItselfOverAndOverIsRefused) {
    // Ten bytes that ask for another pass over the picture without bringing any data.
    const std::string emptyScan = "\xff\xda\0\x8\1\1\0\1\x3f\0"s;
    std::string start = goodJpeg();
    start.resize(start.size() - 2);                       // Without its end mark.
    start.replace(start.find("\xff\xc0"), 2, "\xff\xc2"); // The kind that builds up in several scans.
    // In this kind the first scan may carry only the lowest coefficient, so its range is cut from
    // 0 to 63 down to 0 to 0.
    start.replace(start.find("\x3f\0"s, start.find("\xff\xda")), 2, "\0\0"s);
    // Several scans are normal and must be read. Ten thousand add only 100 kB to the file but cost
    // a pass each.
    for (const auto& [scanCount, isRead] : {std::pair{20, true}, {10'000, false}}) {
        std::string file = start;
        for (int scan = 0; scan < scanCount; ++scan)
            file += emptyScan;
        EXPECT_EQ(Image().initWithFile(store(".jpg", file + "\xff\xd9")), isRead) << scanCount;
    }
}

TEST_F(DamagedFiles, ASheetGivesFramesThatDrawOrALineInTheLog) {
    const Screen screen({0, 0, 64, 113});
    auto* frames = SpriteFrameCache::getInstance();
    int shown = 0;
    for (int run = longRun(60, 3000); run > 0; --run) {
        const std::string name = store(".plist", spoiled(kSheet));
        // All lines are counted, since a complaint may name something other than the sheet.
        const size_t linesBefore = log.lines().size();
        frames->addSpriteFramesWithFile(name);
        EXPECT_TRUE(frames->isSpriteFramesWithFileLoaded(name) || log.lines().size() > linesBefore) << name;
        if (SpriteFrame* frame = frames->getSpriteFrameByName("piece")) {
            // Held here because removing it from the scene would not keep it for the timer, which
            // is built from it.
            const RefPtr<Sprite> sprite = create<Sprite>();
            sprite->setSpriteFrame(frame);
            show(sprite);
            auto* timer = create<ProgressTimer>(sprite.get());
            timer->setPercentage(70);
            show(timer);
            auto* panel = create<NineSliceSprite>();
            panel->setSpriteFrame(frame);
            panel->setPreferredSize({100, 100});
            show(panel);
            ++shown;
        }
        // Otherwise the piece of this run could be found in the next, whose own sheet failed.
        frames->removeSpriteFramesFromFile(name);
    }
    // Guards against a test that passes because nearly everything was refused.
    EXPECT_GT(shown, files / 2);
}

TEST_F(DamagedFiles, APatchThatIsCutShortGivesWayToWhatItHides) {
    const std::string material = "material glow {\n technique { }\n}";
    const std::string shader = "void main() { gl_FragColor = vec4(1); }";
    const std::string style = "info size=50 lineHeight=2";
    folder.addSystemFont();
    folder.write("sheet.plist", kSheet);
    folder.write("config.json", R"({"from": "package"})");
    folder.write("glow.material", material);
    folder.write("glow.frag", shader);
    folder.write("title.font", style);
    const std::string picture = contentsOf("good.png");

    const AssetFolder patch;
    const auto cut = [&](const std::string& name, const std::string& text) {
        // Nine bytes less leave the beginning intact, so a loader has to notice that the end is
        // missing.
        patch.write(name, text.substr(0, text.size() - 9));
    };
    cut("sheet.plist", kSheet);
    cut("config.json", R"({"from": "patch"})");
    cut("good.png", picture);
    // The patch has another name inside, which shows below which of the two files was used.
    cut("glow.material", "material torn {\n technique { }\n}");
    cut("glow.frag", shader);
    cut("title.font", style);
    EXPECT_TRUE(readPlist("sheet.plist").contains("frames"));
    EXPECT_EQ(readJson("config.json").value()["from"], "package");
    Texture* texture = TextureCache::getInstance()->addImage("good.png");
    ASSERT_TRUE(texture);
    // The picture came from the package, yet it is cached under the name that was asked for.
    EXPECT_EQ(texture, TextureCache::getInstance()->getTextureForKey("good.png"));
    ASSERT_TRUE(Material::load("glow.material"));
    EXPECT_EQ(Material::load("glow.material")->getName(), "glow");
    EXPECT_EQ(Program::readShader("glow.frag"), shader);
    EXPECT_EQ(Font::load("title.font")->getMetrics().ownSize, 50);
    EXPECT_EQ(log.countOf("Cannot read"), 7);
}

TEST_F(DamagedFiles, ASheetAndItsPictureGiveWayTogether) {
    const std::string sheet = kSheet;
    const std::string picture = contentsOf("good.png");
    std::string movedSheet = sheet;
    // Moves the left edge of the piece from 2 to 5, so the edge tells from which sheet a frame
    // came.
    movedSheet.replace(movedSheet.find("<real>2<"), 8, "<real>5<");
    const struct {
        // Only when both patched files are whole may they be used. If either is cut, sheet and
        // picture both come from the package, since a new sheet on an old picture would cut out
        // the wrong parts.
        const char* name;
        std::string patchedSheet;
        std::string patchedPicture;
        float x;
    } cases[] = {
        {"both whole", movedSheet, picture, 5},
        {"the picture is cut", movedSheet, picture.substr(0, 50), 2},
        {"the sheet is cut", movedSheet.substr(0, 50), picture, 2},
        {"a picture alone, cut", "", picture.substr(0, 50), 2},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.name);
        const AssetFolder package;
        // Made after the package so that it lies over it, and removed before it at the end of each
        // round.
        const AssetFolder patch;
        package.write("pair.plist", sheet);
        package.write("good.png", picture);
        // An empty text stands for a patch without a sheet of its own.
        if (!test.patchedSheet.empty())
            patch.write("pair.plist", test.patchedSheet);
        patch.write("good.png", test.patchedPicture);
        auto* frames = SpriteFrameCache::getInstance();
        frames->addSpriteFramesWithFile("pair.plist");
        SpriteFrame* piece = frames->getSpriteFrameByName("piece");
        ASSERT_TRUE(piece);
        EXPECT_EQ(piece->getRect().origin.x, test.x);
        // The full path leads to the patch, which lies on top, so equal paths mean that its
        // picture is in use.
        const bool isPatched = piece->getTexture()->getPath() == FileUtils::getInstance()->fullPath("good.png");
        EXPECT_EQ(isPatched, test.x == 5);
        // The next round uses the same names and has to read its own files.
        frames->removeSpriteFramesFromFile("pair.plist");
    }
}

TEST_F(DamagedFiles, AnEmitterRunsOrIsNamedInTheLog) {
    const Screen screen({0, 0, 64, 113});
    int shown = 0;
    for (int run = longRun(40, 2000); run > 0; --run) {
        const std::string name = store(".plist", spoiled(kEmitter));
        // Creation gives null when the file cannot be used, and then the log has to name it.
        if (const RefPtr<ParticleSystemQuad> system = create<ParticleSystemQuad>(name)) {
            // Several frames give the emitter time to send out particles, which are counted
            // afterwards.
            show(system, 8);
            shown += system->getParticleCount() > 0;
        } else {
            EXPECT_GT(log.countOf(name), 0) << name;
        }
    }
    EXPECT_GT(shown, files / 4);
}

TEST_F(DamagedFiles, AnOutlineFontShowsWhatItCan) {
    const Screen screen({0, 0, 64, 113});
    folder.addSystemFont();
    const std::string good = contentsOf("fonts/system/truetype/noto/NotoSansThai-Bold.ttf");
    // The directory and the tables of sizes come first, and one wrong byte there reaches every glyph.
    constexpr size_t kHead = 600;
    for (int run = longRun(30, 1000); run > 0; --run) {
        // Odd runs spoil any part of the file, even ones only its beginning.
        const std::string file =
            run % 2 ? damaged(good, random) : damaged(good.substr(0, kHead), random) + good.substr(kHead);
        auto* label = create<Label>("ระดับ 12", store(".ttf", file), 30);
        // Even a font that cannot be read must leave a label with some height, so the layout
        // around it does not collapse.
        EXPECT_GT(label->getContentSize().height, 0);
        show(label);
    }
}

} // namespace

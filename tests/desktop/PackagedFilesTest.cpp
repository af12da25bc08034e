/*
 * Reads every packaged file of the listed kinds through the engine's own loaders and demands
 * success with an empty log, then checks that each of 60 levels has bubbles. A table pairs file
 * extensions with reader functions, and its order matters because readers leave their results in
 * shared caches. The second test runs through the timelines of the newer scene files and looks for
 * a fully opaque night layer that would hide the stage. Both tests keep a scripted app alive while
 * they read.
 */
#include "Classes/Game/Model/MMapData.h"
#include "engine/audio/SoundFile.h"
#include "engine/draw/LayerColor.h"
#include "engine/files/FileUtils.h"
#include "engine/files/JsonFile.h"
#include "engine/files/Plist.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/text/Font.h"
#include "gorvan_sdk/GorVanClass/Tool/Archive.h"
#include "nimbrel/sbx/SBXReader.h"
#include "nimbrel/timeline/KIVAnimationManager.h"
#include "runtimes/skeleton/Atlas.h"
#include "tests/support/desktop/ScriptedApp.h"
#include "tests/support/engine/LogCapture.h"

#include <gmock/gmock.h>

using namespace engine;

namespace {

// A plist with a "frames" key is a sprite sheet and has to end up in the shared frame cache; any
// other only has to hold something.
bool readsDictionary(const std::string& file) {
    if (!readPlist(file).contains("frames"))
        return !readPlist(file).isEmpty();
    auto* frames = SpriteFrameCache::getInstance();
    frames->addSpriteFramesWithFile(file);
    return frames->isSpriteFramesWithFileLoaded(file);
}

bool readsScene(const std::string& file) {
    const bool isOlder = file.ends_with(".sbxi");
    // The older format gets a library of default loaders made for this one read; the newer one
    // uses the shared library, which the running app has filled.
    const RefPtr<nimbrel::KIVReader> reader =
        isOlder ? makeRef<nimbrel::SBXReader>(nimbrel::SBXReader::newDefaultNodeLoaderLibrary())
                : makeRef<nimbrel::KIVReader>(nimbrel::NodeLoaderLibrary::getInstance());
    // The fallback for classes that the library has no loader for, so that a scene naming one can
    // still be read.
    reader->setUnknownClassLoader(nimbrel::LayerLoader::create());
    // The reader is given the bare file name, not the path. A null node turns into false.
    return reader->readNodeGraphFromFile(nimbrel::KIVReader::lastPathComponent(file));
}

bool readsSound(const std::string& file) {
    // Decodes the whole sound, not just its header; no samples at all counts as a failure.
    return !SoundFile(FileUtils::getInstance()->readBytes(file), 44100).readAll().empty();
}

bool readsArchive(const std::string& file) {
    const auto* files = FileUtils::getInstance();
    // The result is negated: unpackFile returns zero or false when it succeeds. Each archive gets
    // a fresh folder, so no archive can overwrite what another left.
    return !gorvan::archive::unpackFile(files->realPath(file), files->makeTemporaryFolder());
}

/// As the game reads each kind of file. Scenes come last, for they take frames from the sheets.
const std::pair<const char*, bool (*)(const std::string&)> kReaders[] = {
    {".png", [](const std::string& file) { return Image().initWithFile(file); }},
    {".ogg", readsSound},
    {".plist", readsDictionary},
    {".json", [](const std::string& file) { return readJson(file).has_value(); }},
    {".font", [](const std::string& file) { return Font::load(file) != nullptr; }},
    {".otf", [](const std::string& file) { return Font::load(file) != nullptr; }},
    {".ttf", [](const std::string& file) { return Font::load(file) != nullptr; }},
    {".zip", readsArchive},
    {".atlas", [](const std::string& file) { return skeleton::Atlas::load(file) != nullptr; }},
    {".sbxi", readsScene},
    {".nimbrel", readsScene},
};

// Walks the folders depth first. A trailing slash marks a folder, and entries can be passed
// straight back to listFolder.
std::vector<std::string> filesBelow(const std::string& folder) {
    std::vector<std::string> files;
    for (const std::string& entry : FileUtils::getInstance()->listFolder(folder)) {
        if (entry.ends_with('/'))
            std::ranges::copy(filesBelow(entry), std::back_inserter(files));
        else
            files.push_back(entry);
    }
    return files;
}

TEST(PackagedFiles, AreReadWithoutAComplaint) {
    const support::ScriptedApp game; // Brings the loaders of every node.
    const auto files = filesBelow(std::string(FileUtils::kPackagedRoot));
    // Capturing begins after the app has started and the files are listed, so only lines logged by
    // the reads and the level check count.
    const support::LogCapture log;
    // The kinds form the outer loop, which keeps the order of the table: the last sheet is loaded
    // before the first scene, wherever the files lie.
    for (const auto& [extension, read] : kReaders) {
        int count = 0;
        for (const std::string& file : files) {
            if (!file.ends_with(extension))
                continue;
            EXPECT_TRUE(read(file)) << file;
            ++count;
        }
        // An extension without a single file would otherwise pass unnoticed.
        EXPECT_GT(count, 0) << extension;
    }
    for (int level = 0; level < 60; ++level)
        EXPECT_FALSE(MMapData::getInstance()->getBubbles(level).empty()) << level;
    EXPECT_THAT(log.lines(), testing::IsEmpty());
}

// Looks for visible layers of exactly this colour with opacity 255; at 254 a layer is already let
// through. The children of a hidden layer are still searched.
void collectOpaque(const Node& node, Color3B color, std::vector<std::string>& found) {
    if (const auto* layer = dynamic_cast<const LayerColor*>(&node);
        layer && layer->isVisible() && layer->getColor() == color && layer->getOpacity() == 255)
        found.push_back(layer->getName());
    for (const Node* child : node.getChildren())
        collectOpaque(*child, color, found);
}

/// A timeline puts back what it does not animate, and a `LayerColor` without an opacity of its own is opaque.
TEST(PackagedFiles, DimTheStageAndNeverHideIt) {
    constexpr Color3B kNight{0x1d, 0x1a, 0x4a};
    const support::ScriptedApp game;
    int timelines = 0;
    for (const std::string& file : filesBelow(std::string(FileUtils::kPackagedRoot))) {
        if (!file.ends_with(".nimbrel"))
            continue;
        const RefPtr<nimbrel::KIVReader> reader =
            makeRef<nimbrel::KIVReader>(nimbrel::NodeLoaderLibrary::getInstance());
        reader->setUnknownClassLoader(nimbrel::LayerLoader::create());
        const RefPtr<Node> root = reader->readNodeGraphFromFile(nimbrel::KIVReader::lastPathComponent(file));
        nimbrel::KIVAnimationManager* player = nimbrel::KIVAnimationManager::fromNode(root);
        for (const auto& timeline : player->getSequences()) {
            // Puts the scene into the first frame of the timeline. All timelines of a file run on
            // the same node tree, so each one also starts from what the previous one left.
            player->refreshStatusOnFirstFream(timeline->getSequenceId(), 0);
            std::vector<std::string> opaque;
            collectOpaque(*root, kNight, opaque);
            EXPECT_THAT(opaque, testing::IsEmpty()) << file << ' ' << timeline->getName();
            ++timelines;
        }
    }
    // Keeps the test from passing when no scene or no timeline was found.
    EXPECT_GT(timelines, 0);
}

} // namespace

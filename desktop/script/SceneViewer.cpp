/*
 * Shows a single scene file outside the game's own flow. Sprite sheets are loaded first, then a
 * reader chosen by the file's extension builds the node graph, and the result is placed over a
 * gradient in a new scene. The running scene is replaced last, so a file that cannot be read or a
 * wrong timeline leaves it in place. Further assets have to be mounted before the file that needs
 * them is shown.
 */
#include "desktop/script/SceneViewer.h"

#include "desktop/script/NodeQuery.h"
#include "engine/draw/LayerGradient.h"
#include "engine/files/FileUtils.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "nimbrel/sbx/SBXReader.h"

#include <filesystem>
#include <stdexcept>

using namespace engine;

namespace desktop {
namespace {

constexpr Color4B kBackdropTop{74, 104, 150, 255};
constexpr Color4B kBackdropBottom{38, 50, 84, 255};

void loadSheetsIn(const std::string& folder) {
    const auto* files = FileUtils::getInstance();
    for (const auto& path : files->listFolder(folder)) {
        // A .plist counts as a sheet only with a .png of the same name beside it. The sheet is
        // added by its bare file name, so its folder has to be on the search paths by then.
        if (path.ends_with(".plist") && files->fileExists(withExtension(path, ".png")))
            SpriteFrameCache::getInstance()->addSpriteFramesWithFile(nimbrel::KIVReader::lastPathComponent(path));
    }
}

RefPtr<nimbrel::KIVReader> readerFor(const std::string& file) {
    if (file.ends_with(".sbxi"))
        return makeRef<nimbrel::SBXReader>(nimbrel::SBXReader::newDefaultNodeLoaderLibrary());
    return makeRef<nimbrel::KIVReader>(nimbrel::NodeLoaderLibrary::getInstance());
}

void play(Node* root, const std::string& timeline) {
    auto* player = nimbrel::KIVAnimationManager::fromNode(root);
    std::string known;
    // The name is looked up first, so that a wrong one can be answered with the list of those the
    // file has.
    for (const auto& sequence : player->getSequences()) {
        if (sequence->getName() == timeline)
            return player->runAnimations(timeline);
        known += ' ' + sequence->getName();
    }
    throw std::runtime_error("the file has no such timeline; it has:" + known);
}

bool isDrawnRoundOrigin(const Node& node, Vec2 screenMiddle) {
    // A leaf counts by whether its middle is nearer to the origin than to the middle of the
    // screen. On 960x640 a leaf at (100, 50) is 112 from the origin and 466 from the middle, so it
    // does.
    if (node.getChildren().empty())
        return middleOf(node).length() < middleOf(node).distance(screenMiddle);
    // One child drawn elsewhere is enough to make the whole tree count as laid out for the screen.
    return std::ranges::all_of(node.getChildren(),
                               [&](const Node* child) { return isDrawnRoundOrigin(*child, screenMiddle); });
}

void centreIfSmall(Node& root) {
    const Size window = Director::getInstance()->getWinSize();
    const Rect box = root.getBoundingBox();
    // A small box is moved by the distance between its centre and the window's, which works for
    // any anchor. A full-sized root moves only if its content lies round the origin and would
    // otherwise sit in the corner.
    if (box.size.width < window.width || box.size.height < window.height / 2)
        root.setPosition(root.getPosition() + window.center() - box.center());
    else if (isDrawnRoundOrigin(root, window.center()))
        root.setPosition(window.center());
}

} // namespace

void mountAssets(const std::string& folder) {
    auto* files = FileUtils::getInstance();
    const std::filesystem::path package = files->realPath(std::string(FileUtils::kPackagedRoot));
    // An absolute folder replaces the path before it when joined with "/". A relative one lands
    // beside the package: "extra" next to /game/assets becomes /game/extra.
    const std::string path = (package / ".." / folder).lexically_normal();
    if (!files->folderExists(path))
        throw std::runtime_error("there is no folder " + path);
    files->addSearchPath(path, true);
    loadSheetsIn(path);
}

void showSceneFile(const std::string& file, const std::string& timeline, std::optional<Vec2> place) {
    loadSheetsIn(std::string(FileUtils::kPackagedRoot));

    const RefPtr<nimbrel::KIVReader> reader = readerFor(file);
    reader->setUnknownClassLoader(nimbrel::LayerLoader::create());
    Node* root = reader->readNodeGraphFromFile(file);
    if (!root)
        throw std::runtime_error("cannot read the scene file; the log above says why");
    if (!timeline.empty())
        play(root, timeline);
    if (place)
        root->setPosition(*place);
    else
        centreIfSmall(*root);

    auto* scene = Scene::create();
    scene->addChild(create<LayerGradient>(kBackdropTop, kBackdropBottom), -1);
    scene->addChild(root);
    Director::getInstance()->replaceScene(scene);
}

} // namespace desktop

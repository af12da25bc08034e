/*
 * Takes a scene file from its name to a finished tree, together with the files embedded in it. The
 * outermost read resets the reader; each embedded file gets a child reader that shares the budget
 * and the maps of players and script hosts. Within a file the order is sequences, batch frame
 * names, scripts, nodes and then the start of the scripts. Damage throws a SceneError past the
 * child readers to the outermost read, which logs it, answers null and keeps the list of files
 * concerned, so that a read by name can try again with what the cache puts in their place.
 */
#include "nimbrel/reader/KIVReader.h"

#include "engine/base/Log.h"
#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "nimbrel/reader/NimbrelProtobufCache.h"
#include "nimbrel/reader/SceneBudget.h"
#include "nimbrel/reader/SceneError.h"
#include "nimbrel/reader/SpriteFrameLookup.h"
#include "nimbrel/schema/nimbrel_info.pb.h"

using namespace engine;

namespace nimbrel {
namespace {

constexpr const char* kSceneExtension = ".nimbrel";
constexpr const char* kBatchExtension = ".batchnimbrel";

float resolutionScale = 1;

/// During a read, user objects list the properties that an embedding file may override. A file that an owner has read
/// and added meanwhile keeps its player.
void cleanUpNodeGraph(Node* node) {
    if (node->getUserObject() && !KIVAnimationManager::fromNode(node))
        node->setUserObject(nullptr);
    for (Node* child : node->getChildren())
        cleanUpNodeGraph(child);
}

} // namespace

KIVReader::KIVReader(NodeLoaderLibrary* library, KIVMemberVariableAssigner* assigner, KIVSelectorResolver* resolver,
                     NodeLoaderListener* listener)
    : _library(library), _assigner(assigner), _resolver(resolver), _listener(listener),
      _animationManager(makeRef<KIVAnimationManager>()), _animationManagers(std::make_shared<AnimationManagerMap>()) {
    _animationManager->setRootContainerSize(Director::getInstance()->getWinSize());
}

Node* KIVReader::readNodeGraphFromFile(const std::string& name, Ref* owner, std::optional<Size> parentSize) {
    if (name.empty())
        return nullptr;
    const std::string fileName = fileNameOf(name);
    setFileName(fileName);
    auto* cache = NimbrelProtobufCache::getInstance();
    std::vector<std::string> passedOver; // By this reader only.
    // The faulty file is listed first and its embedders after it, and any_of stops at the first
    // that gives way. If main embeds a damaged item, item is replaced and the read repeated; main
    // is asked only when item has no replacement.
    const auto givesWay = [&](const std::string& file) {
        const bool isReplaced = cache->replaceNimbrelInfo(file);
        // A damaged file stays replaced for later reads. One that only lacked a loader is put back
        // after the loop, since another reader's library may know the class.
        if (isReplaced && !_isDamage)
            passedOver.push_back(file);
        return isReplaced;
    };
    Node* root = nullptr;
    do {
        root = readNodeGraphFromData(cache->addNimbrelInfo(fileName), owner,
                                     parentSize.value_or(Director::getInstance()->getWinSize()));
    } while (!root && std::ranges::any_of(_faultyFiles, givesWay));
    for (const std::string& file : passedOver)
        cache->restoreNimbrelInfo(file);
    return root;
}

Node* KIVReader::readNodeGraphFromData(const NimbrelInfo::KivFile* file, Ref* owner, Size parentSize) {
    _file = file;
    _currentNode = nullptr;
    _owner = owner;
    _animationManager->forgetScene();
    _animationManager->setRootContainerSize(parentSize);
    _animationManagers = std::make_shared<AnimationManagerMap>();
    _scriptHosts = std::make_shared<TrovikKivManagerMap>();
    _scriptHost = nullptr;
    _frameNames.clear();
    _ownerCallbacks = {};
    _budget = std::make_shared<SceneBudget>();
    // These two stand when the root has no loader, because that read ends in null without a
    // SceneError.
    _faultyFiles = {_animationManager->getKIVFileName()};
    _isDamage = false;

    Node* root = nullptr;
    try {
        root = readFileWithCleanUp(true);
    } catch (const SceneError& error) {
        log::error("%s", error.what());
        _faultyFiles = error.files;
        _isDamage = error.isDamage;
        // The keys are bare pointers to nodes of the abandoned tree.
        _animationManagers->clear();
    }
    if (!root)
        return nullptr;

    // Has to wait for the whole tree: until cleanUpNodeGraph has run, the user objects hold the
    // lists of overridable properties.
    for (const auto& [fileRoot, player] : *_animationManagers)
        fileRoot->setUserObject(player);
    startAutoPlay();
    return root;
}

Scene* KIVReader::createSceneWithNodeGraphFromFile(const std::string& name, Ref* owner,
                                                   std::optional<Size> parentSize) {
    Node* root = readNodeGraphFromFile(name, owner, parentSize);
    if (!root)
        return nullptr;
    Scene* scene = Scene::create();
    scene->addChild(root);
    return scene;
}

bool KIVReader::readFrameNamesFromFile(const std::string& name) {
    if (name.find('.') == std::string::npos)
        return false;
    setFileName(name);
    _owner = nullptr;
    // readCachedString charges the budget, so one has to exist although no nodes are built.
    _budget = std::make_shared<SceneBudget>();
    _file = NimbrelProtobufCache::getInstance()->addNimbrelInfo(name);
    try {
        requireFile();
        readSequences();
    } catch (const SceneError& error) {
        log::error("%s", error.what());
        return false;
    }
    readFrameNames();
    return true;
}

// Null has two meanings, which takeEmbeddedRoot tells apart by `_lastSubFileLacksLoader`: false
// when the cache has no such file, true when the file was read but its root has no loader.
Node* KIVReader::readSubFile(const std::string& name, Node* parent) {
    _lastSubFile = subFileNameOf(_rootPath + name);
    _lastSubFileLacksLoader = false;
    const NimbrelInfo::KivFile* file = NimbrelProtobufCache::getInstance()->addNimbrelInfo(_lastSubFile);
    if (!file)
        return nullptr;
    // Only the chain of embedding files counts. If a embeds b and b embeds a, the reader of b
    // meets a's message in its parent and fails, while two copies of b side by side in a are fine.
    // The test relies on the cache giving the same message for the same name.
    for (const KIVReader* reader = this; reader; reader = reader->_parent) {
        if (reader->_file == file)
            fail(_lastSubFile + " embeds itself");
    }

    const RefPtr<KIVReader> child = newSubFileReader();
    child->inheritFrom(*this);
    child->setFileName(_lastSubFile);
    child->_file = file;
    child->_animationManager->setRootContainerSize(_animationManager->getContainerSize(parent));
    // There is no try here, so damage in an embedded file abandons the whole scene. The lists of
    // overridable properties stay, because the embedding file still needs them.
    Node* root = child->readFileWithCleanUp(false);
    _lastSubFileLacksLoader = !root;
    if (root)
        child->startAutoPlay();
    return root;
}

// The maps and the budget are shared, so what the child adds counts for the whole scene. The set
// of loaded sheets is a copy, and the parent does not see what the child adds to it. The bare
// parent pointer holds because the parent waits in readSubFile while the child reads.
void KIVReader::inheritFrom(const KIVReader& parent) {
    _parent = &parent;
    _unknownClassLoader = parent._unknownClassLoader;
    _assigner = parent._assigner;
    _resolver = parent._resolver;
    _listener = parent._listener;
    _owner = parent._owner;
    _animationManagers = parent._animationManagers;
    _scriptHosts = parent._scriptHosts;
    _budget = parent._budget;
    _loadedSpriteSheets = parent._loadedSpriteSheets;
    setKIVRootPath(parent._rootPath);
}

void KIVReader::setFileName(const std::string& name) {
    // Once set, by a name or by setBatch, the flag stays for the reader's life.
    _batch = _batch || name.ends_with(kBatchExtension);
    _animationManager->setKIVFileName(name);
}

void KIVReader::requireFile() const {
    if (!_file)
        fail("the file is missing, empty or no scene file");
}

Node* KIVReader::readFileWithCleanUp(bool cleanUp) {
    requireFile();
    _budget->takeFile(_file->ByteSizeLong());
    checkBudget();
    _animationManager->setOwner(_owner);
    readSequences();
    // Must come before the nodes, since the first of them hands a copy of this table to the batch
    // node.
    if (_batch)
        readFrameNames();
    readFileNimbrel(_file->trovik());

    // When this root is itself an embedded file, both files share one node. The embedding file
    // enters its player last, and so replaces the embedded one's in the map.
    Node* root = readNodeGraph(nullptr, _file->root());
    if (!root)
        return nullptr;
    (*_animationManagers)[root] = _animationManager;
    // For the outermost file only; the walk reaches the embedded trees as well, whose lists are no
    // longer needed by then.
    if (cleanUp)
        cleanUpNodeGraph(root);
    startScripts(root);
    return root;
}

void KIVReader::checkBudget() const {
    if (_budget->isSpent())
        fail("the scene is too large or too deep with all that it embeds");
}

// A sheet maps to its textures and a loose texture to itself: a.png gives the entry a.png with the
// list {a.png}. Loose textures come second and win when a name is in both. Nothing is cleared
// here, so repeated calls of readFrameNamesFromFile add up.
void KIVReader::readFrameNames() {
    const NimbrelInfo::BatchKiv& batch = _file->batchkiv();
    for (const auto& [sheet, textures] : batch.frames())
        _frameNames[sheet].assign(textures.texturename().begin(), textures.texturename().end());
    for (const std::string& texture : batch.textures().texturename())
        _frameNames[texture] = {texture};
}

void KIVReader::startAutoPlay() {
    if (const int id = _animationManager->getAutoPlaySequenceId(); id != kNoSequence)
        _animationManager->runAnimations(id, 0);
}

RefPtr<KIVReader> KIVReader::newSubFileReader() const {
    return makeRef<KIVReader>(_library);
}

std::string KIVReader::fileNameOf(const std::string& name) const {
    return name.find('.') == std::string::npos ? name + kSceneExtension : name;
}

// The extension given is dropped. For "ui/item.x" the result is "ui/item.batchnimbrel" if only
// that file exists; with both or neither it is "ui/item.nimbrel".
std::string KIVReader::subFileNameOf(const std::string& name) const {
    const std::string base = deletePathExtension(name);
    const FileUtils* files = FileUtils::getInstance();
    const bool isBatch = !files->fileExists(base + kSceneExtension) && files->fileExists(base + kBatchExtension);
    return base + (isBatch ? kBatchExtension : kSceneExtension);
}

void KIVReader::enableCascading(Node* node) const {
    node->setCascadeOpacityEnabled(true);
}

Ref* KIVReader::getTarget(TargetType type) const {
    switch (type) {
    case TargetType::DocumentRoot: return _animationManager->getRootNode();
    case TargetType::Owner: return _owner;
    default: return nullptr;
    }
}

void KIVReader::addOwnerCallbackNode(Node* node) {
    _ownerCallbacks.nodes.emplace_back(node);
}

void KIVReader::setKIVRootPath(const std::string& path) {
    _rootPath = path;
    _animationManager->setKIVRootPath(path);
}

void KIVReader::setPlist(const std::set<std::string>& sheetNames, const std::set<std::string>& secondSet) {
    _sheetNames = sheetNames;
    _animationManager->setReaderPlist(sheetNames, secondSet);
}

bool KIVReader::hasString(int index) const {
    return index >= 0 && index < _file->stringcache_size();
}

// The index comes from the file, hence the check: a table of 3 takes 0 to 2. The reference points
// into the message and lives no longer than that.
const std::string& KIVReader::readCachedString(int index) const {
    if (!hasString(index))
        fail(format("string %d lies outside the table of %d", index, _file->stringcache_size()));
    const std::string& text = _file->stringcache(index);
    _budget->takeName(text.size());
    checkBudget();
    return text;
}

void KIVReader::takeText(const std::string& text) const {
    _budget->takeText(text.size());
    checkBudget();
}

void KIVReader::takeProperty() const {
    _budget->takeProperty();
    checkBudget();
}

SpriteFrame* KIVReader::getSpriteFrameByName(const std::string& frameName, const std::string& sheetName,
                                             bool useDefault) {
    return SpriteFrameLookup{_rootPath, _sheetNames, _loadedSpriteSheets}.find(frameName, sheetName, useDefault);
}

const std::string& KIVReader::getScriptName() const {
    return readCachedString(_currentNode->trovikname());
}

void KIVReader::fail(const std::string& reason) const {
    throw SceneError(describePlace(reason), filesRound(), true);
}

std::string KIVReader::describePlace(const std::string& reason) const {
    std::string place = "Cannot read " + _animationManager->getKIVFileName();
    if (_currentNode) {
        // Looks the strings up directly, because readCachedString would call `fail` on a bad
        // index, and `fail` comes back here.
        const auto text = [this](int index) { return hasString(index) ? _file->stringcache(index).c_str() : "?"; };
        place +=
            format(" at node \"%s\" (%s)", text(_currentNode->membervariablename()), text(_currentNode->classname()));
    }
    return place + ": " + reason;
}

/// This one first.
std::vector<std::string> KIVReader::filesRound() const {
    std::vector<std::string> files;
    for (const KIVReader* reader = this; reader; reader = reader->_parent)
        files.push_back(reader->_animationManager->getKIVFileName());
    return files;
}

float KIVReader::getResolutionScale() {
    return resolutionScale;
}

void KIVReader::setResolutionScale(float scale) {
    resolutionScale = scale;
}

std::string KIVReader::lastPathComponent(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

// Without a dot, rfind gives npos and the whole path is kept; "a.b.png" becomes "a.b".
std::string KIVReader::deletePathExtension(const std::string& path) {
    return path.substr(0, path.rfind('.'));
}

// Changes ASCII letters only, whatever the locale, so the bytes of multibyte UTF-8 characters stay
// intact.
std::string KIVReader::toLowerCase(std::string text) {
    for (char& c : text) {
        if (c >= 'A' && c <= 'Z')
            c += 'a' - 'A';
    }
    return text;
}

} // namespace nimbrel

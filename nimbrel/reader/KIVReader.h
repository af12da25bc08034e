#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"
#include "nimbrel/reader/KIVMemberVariableAssigner.h"
#include "nimbrel/reader/KIVSelectorResolver.h"
#include "nimbrel/reader/LayerLoader.h"
#include "nimbrel/reader/NodeLoaderLibrary.h"
#include "nimbrel/reader/NodeLoaderListener.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Scene;
}

namespace NimbrelInfo {
class KivFile;
class SequenceProperty;
class Trovik;
} // namespace NimbrelInfo

namespace nimbrel {

class KIVFile;
class SceneBudget;
class TrovikKivManager;

/// The root node of every file of one read, sub-files included, with that file's timeline player.
using AnimationManagerMap = std::map<engine::Node*, engine::RefPtr<KIVAnimationManager>>;
using AnimationManagerMapPtr = std::shared_ptr<AnimationManagerMap>;
/// The same for the files that have scripts, with their hosts.
using TrovikKivManagerMap = std::map<engine::Node*, engine::RefPtr<TrovikKivManager>>;
using TrovikKivManagerMapPtr = std::shared_ptr<TrovikKivManagerMap>;

/// Turns one scene file into a living node tree bound to its owner. A reader serves one read and may live on the
/// stack. Every node is named after its member name, or else its class, and every file's root carries that file's
/// timeline player as its user object.
class KIVReader : public engine::Ref {
public:
    using TargetType = nimbrel::TargetType;
    using FrameNameTable = std::map<std::string, std::vector<std::string>>;

    /// The three interfaces are not retained. They are asked after the targets and nodes that implement them.
    explicit KIVReader(NodeLoaderLibrary* library, KIVMemberVariableAssigner* assigner = nullptr,
                       KIVSelectorResolver* resolver = nullptr, NodeLoaderListener* listener = nullptr);

    /// The autoreleased root; null, with a line in the log, for a file that is missing, damaged or of unknown classes.
    /// A patch first gives way to what it hides. A name without a dot gets ".nimbrel". The parent size defaults to the
    /// window's.
    engine::Node* readNodeGraphFromFile(const std::string& name, engine::Ref* owner = nullptr,
                                        std::optional<engine::Size> parentSize = {});
    engine::Node* readNodeGraphFromData(const NimbrelInfo::KivFile* file, engine::Ref* owner, engine::Size parentSize);
    engine::Scene* createSceneWithNodeGraphFromFile(const std::string& name, engine::Ref* owner = nullptr,
                                                    std::optional<engine::Size> parentSize = {});
    /// Reads the sequences and the frame-name table of a batch file without building nodes.
    bool readFrameNamesFromFile(const std::string& name);

    /// Stands in for every class that has no loader, so that a tool can show a screen without its code.
    void setUnknownClassLoader(NodeLoader* loader) { _unknownClassLoader = loader; }

    KIVAnimationManager* getAnimationManager() const { return _animationManager; }
    void setAnimationManager(KIVAnimationManager* player) { _animationManager = player; }
    const AnimationManagerMapPtr& getAnimationManagers() const { return _animationManagers; }
    void setAnimationManagers(AnimationManagerMapPtr players) { _animationManagers = std::move(players); }

    /// Null unless the file has scripts, or is read after one that has.
    TrovikKivManager* getTrovikKivManager() const { return _scriptHost; }
    const TrovikKivManagerMapPtr& getTrovikKivManagerMapPtr() const { return _scriptHosts; }

    engine::Ref* getOwner() const { return _owner; }
    /// The root of the file being read or the owner; null for any other type.
    engine::Ref* getTarget(TargetType type) const;
    KIVMemberVariableAssigner* getKIVMemberVariableAssigner() const { return _assigner; }
    KIVSelectorResolver* getKIVSelectorResolver() const { return _resolver; }
    /// Asks the callback's target for a handler, then the reader's resolver. The handler falls silent when the target
    /// dies.
    template <class Handler>
    Handler resolveSelector(Handler (KIVSelectorResolver::*resolve)(engine::Ref*, const std::string&),
                            const std::optional<CallbacksData>& callback) const {
        if (!callback)
            return {};
        const auto& [name, target] = *callback;
        auto* own = dynamic_cast<KIVSelectorResolver*>(target);
        Handler handler = own ? (own->*resolve)(target, name) : Handler();
        if (!handler && _resolver)
            handler = (_resolver->*resolve)(target, name);
        return handler ? Handler(engine::whileAlive(target, std::move(handler))) : Handler();
    }

    /// Goes before every file name that the scene file holds.
    const std::string& getKIVRootPath() const { return _rootPath; }
    void setKIVRootPath(const std::string& path);
    /// Frames are looked for in `sheetNames` first.
    void setPlist(const std::set<std::string>& sheetNames, const std::set<std::string>& secondSet);
    const std::set<std::string>& getPlist() const { return _sheetNames; }
    std::set<std::string>& getLoadedSpriteSheet() { return _loadedSpriteSheets; }
    void setBatch(bool batch) { _batch = batch; }
    const FrameNameTable& getFrameNames() const { return _frameNames; }
    bool isTrovikNode() const { return _isTrovikNode; }

    /// A reader that says true records the bindings of menu items and widgets for a script instead of resolving them.
    virtual bool isJSControlled() const { return false; }
    void addOwnerCallbackNode(engine::Node* node);
    void addOwnerCallbackName(const std::string& name) { _ownerCallbacks.names.emplace_back(name); }
    void addOwnerCallbackControlEvents(int events) { _ownerCallbacks.controlEvents.emplace_back(events); }
    const std::vector<engine::WeakPtr<engine::Node>>& getOwnerCallbackNodes() const { return _ownerCallbacks.nodes; }
    const engine::ValueVector& getOwnerCallbackNames() const { return _ownerCallbacks.names; }
    const engine::ValueVector& getOwnerCallbackControlEvents() const { return _ownerCallbacks.controlEvents; }

    // For loaders and decoders, during a read.
    /// Each use counts against what the scene may take, since a node may keep a copy.
    const std::string& readCachedString(int index) const;
    /// The same for a text that a node may lay out.
    void takeText(const std::string& text) const;
    /// The same for a property, however often a node has it.
    void takeProperty() const;
    engine::SpriteFrame* getSpriteFrameByName(const std::string& frameName, const std::string& sheetName,
                                              bool useDefault);
    /// The names that the timelines animate on the node being read.
    const std::set<std::string>& getAnimatedProperties() const { return _animatedProperties; }
    const std::string& getScriptName() const;
    /// The root of an embedded file, playing its auto-play sequence; null when the file cannot be read.
    virtual engine::Node* readSubFile(const std::string& name, engine::Node* parent);
    /// Abandons the read of a damaged file; the log line names it and the node being read.
    [[noreturn]] void fail(const std::string& reason) const;

    static float getResolutionScale();
    static void setResolutionScale(float scale);

    static std::string lastPathComponent(const std::string& path);
    static std::string deletePathExtension(const std::string& path);
    static std::string toLowerCase(std::string text);
    static bool endsWith(std::string_view text, std::string_view suffix) { return text.ends_with(suffix); }

protected:
    // Where the older layer format differs.
    virtual engine::RefPtr<KIVReader> newSubFileReader() const;
    virtual std::string fileNameOf(const std::string& name) const;
    virtual std::string subFileNameOf(const std::string& name) const;
    virtual void enableCascading(engine::Node* node) const;

    NodeLoaderLibrary* getLibrary() const { return _library; }

private:
    void inheritFrom(const KIVReader& parent);
    void setFileName(const std::string& name);
    void requireFile() const;
    void checkBudget() const;
    engine::Node* readFileWithCleanUp(bool cleanUp);
    void readSequences();
    void readFrameNames();
    void readFileNimbrel(const NimbrelInfo::Trovik& scripts);
    void registerScriptHost(engine::Node* root);
    void assignTrovikName(const NimbrelInfo::Node& message, engine::Node* node);
    void startScripts(engine::Node* root);
    void startAutoPlay();
    bool hasString(int index) const;

    engine::Node* readNodeGraph(engine::Node* parent, const NimbrelInfo::Node& message);
    NodeLoader* findLoader(const NimbrelInfo::Node& message) const;
    std::string describePlace(const std::string& reason) const;
    std::vector<std::string> filesRound() const;
    std::string describeNode(const std::string& memberName) const;
    void setRootNodeForOrtherManger(engine::Node* node);
    void readAnimatedProperties(engine::Node* node, const NimbrelInfo::Node& message);
    KIVSequenceProperty* readTrack(const NimbrelInfo::SequenceProperty& message);
    engine::Node* takeEmbeddedRoot(KIVFile& placeholder, const std::string& memberName);
    void assignKIVMemberVariable(TargetType targetType, const std::string& memberName, const std::string& className,
                                 engine::Node* node);
    void assignCustomProperties(engine::Node* node, const engine::ValueMap& properties);
    void notifyLoaded(engine::Node* node, NodeLoader* loader);

    engine::RefPtr<NodeLoaderLibrary> _library;
    engine::RefPtr<NodeLoader> _unknownClassLoader;
    KIVMemberVariableAssigner* _assigner;
    KIVSelectorResolver* _resolver;
    NodeLoaderListener* _listener;
    engine::RefPtr<engine::Ref> _owner;
    engine::RefPtr<KIVAnimationManager> _animationManager;
    AnimationManagerMapPtr _animationManagers;
    engine::RefPtr<TrovikKivManager> _scriptHost;
    TrovikKivManagerMapPtr _scriptHosts = std::make_shared<TrovikKivManagerMap>();

    const KIVReader* _parent = nullptr; ///< The reader of the embedding file.
    std::shared_ptr<SceneBudget> _budget;
    // After a read that failed, as in its SceneError.
    std::vector<std::string> _faultyFiles;
    bool _isDamage = false;
    const NimbrelInfo::KivFile* _file = nullptr;
    const NimbrelInfo::Node* _currentNode = nullptr;
    std::set<std::string> _animatedProperties;
    std::string _lastSubFile;
    bool _lastSubFileLacksLoader = false;

    std::string _rootPath;
    std::set<std::string> _sheetNames;
    std::set<std::string> _loadedSpriteSheets;
    FrameNameTable _frameNames;
    RecordedCallbacks _ownerCallbacks;
    bool _batch = false;
    bool _isTrovikNode = false;
};

} // namespace nimbrel

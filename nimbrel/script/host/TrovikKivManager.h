#pragma once

#include "engine/base/Geometry.h"
#include "engine/base/Ref.h"
#include "engine/base/Value.h"
#include "nimbrel/script/host/TreeParameters.h"
#include "nimbrel/script/host/TrovikErrorInfo.h"
#include "nimbrel/script/wait/AsyncWaiterContainer.h"
#include "runtimes/tree/KeptText.h"
#include "runtimes/tree/format/Value.h"

#include <functional>
#include <optional>

namespace engine {
class Control;
class EventListener;
class Node;
class ProgressTimer;
} // namespace engine

namespace spine {
class SkeletonAnimation;
}
namespace spine4 {
class SkeletonAnimation;
}
namespace kiv {
class KivBehaviacTree;
}

namespace nimbrel {

class KIVAnimationManager;
class NotifyDevelopmentDelegate;
class ScriptObserver;
class TrovikKivManager;

/// A host that hears the buttons of a file, and the path by which it knows that file.
struct RootKivManger {
    std::string path;
    engine::WeakPtr<TrovikKivManager> host;
};

/// The script host of one scene file: it turns clicks, messages and calls into running trees, and is their only way to
/// the file's nodes, timelines and variables. The timer on the file's root holds it, so it goes with the scene; it
/// points weakly to every node, so any of them may be removed at any time.
class TrovikKivManager : public engine::Ref, public AsyncWaiterContainer {
public:
    using Text = const std::string&;
    using Error = TrovikErrorInfo&;
    using List = std::vector<behaviac::KeptText>;
    /// Kind ("btn", "msg" or "func"), then key, to the tree file.
    using Triggers = std::map<std::string, std::map<std::string, std::string>>;
    /// Function, then "boolKeys" or "stringKeys", to the names.
    using FunctionParameters = std::map<std::string, std::map<std::string, List>>;

    TrovikKivManager();
    ~TrovikKivManager() override;

    // What the reader hands in.
    void setTriggers(Triggers triggers) { _triggers = std::move(triggers); }
    void setFunctionParameters(FunctionParameters parameters) { _functionParameters = std::move(parameters); }
    void setKIVAnimationManager(KIVAnimationManager* player);
    KIVAnimationManager* getKIVAnimationManager() const { return _player; }
    void setRootNode(engine::Node* root);
    engine::Node* getRootNode() const { return _root; }
    /// Makes this file known, as `name`, to the host that embeds it and to all hosts round that one.
    void embedIn(TrovikKivManager& parent, Text name);
    /// For a file with scripts of its own: the buttons of files embedded from now on are heard here too.
    void hearEmbeddedFiles() { _ancestors.push_back({"", this}); }
    void onAssignKIVTrovikKivManagerTrovikName(Text key, engine::Node* node);
    /// Does nothing for a node that is no button.
    void onResolveKIVControlTrovik(Text key, engine::Node* node);
    void onAssignKIVTrovikKivManagerTrovikPath(Text path, TrovikKivManager* subHost) { _subHosts[path] = subHost; }
    /// Once the file and its sub-files are read.
    void parseTreeMapAndStartUpdate();

    /// For the trees started from now on.
    void setScriptObserver(ScriptObserver* observer);
    void setNotifyDevelopmentDelegate4AllChildren(NotifyDevelopmentDelegate* delegate);
    NotifyDevelopmentDelegate* getNotifyDevelopmentDelegate() const { return _delegate; }

    // Trees. Those that answer a name answer that of the new agent, "file::number", or "" when nothing was started.
    /// An agent that has not begun; null for a tree that cannot be read, and when the file's root has gone.
    engine::RefPtr<kiv::KivBehaviacTree> createBehaviacTree(Text file, const TreeParameters& parameters);
    std::string runBehaviacTree(Text file, const TreeParameters& parameters = {});
    void runBehaviacWhitButtonClick(Text key);
    void runBehaviacWhitMsg(const engine::ValueMap& message);
    std::string runBehaviacWhitFunName(Text name, const BoolParameters& bools, const StringParameters& strings);
    bool hasBehaviacWithFuncName(Text name) const { return findTree("func", name); }
    /// To every host on stage, this one included, at once.
    static void messageSend(Text key, Text value);
    void update(float dt);
    void onTreeRunEnd(behaviac::EBTStatus status, Text agentName);
    void onSubTreeRunEnd(behaviac::EBTStatus, Text /*agentName*/, Text /*subTreeName*/) {}
    /// The tree takes no further step, also when it is in the middle of a tick. Agents are known here from the first
    /// update after their creation on.
    void removeBehaviacTree(Text agentName);
    /// Those that have ended count until the end of the next update.
    std::size_t getTreeCount() const { return _running.size() + _pending.size() + _ended.size(); }

    // Variables: global ones are the process's, coder variables the game's word to this file, custom ones its own.
    static std::string getGlobalString(Text name, Error error);
    static float getGlobalFloat(Text name, Error error);
    static void setGlobalDataVar(Text name, Text value);
    std::string getCoderString(Text name, Error error) const { return readVariable(_coderVariables, name, error); }
    float getCoderFloat(Text name, Error error) const;
    void setCoderDataVar(Text name, Text value) { _coderVariables[name] = value; }
    std::string getCustomString(Text name, Error error) const { return readVariable(_customVariables, name, error); }
    float getCustomFloat(Text name, Error error) const;
    void setCustomDataVar(Text name, Text value) { _customVariables[name] = value; }

    // Lists. Each host has its own; one that is named for the first time is empty.
    void listVarAdd(Text name, Text value) { _lists[name].push_back(value); }
    float listVarCount(Text name) const { return static_cast<float>(listOf(name).size()); }
    void listVarDeleteAll(Text name) { _lists.erase(name); }
    void listVarDeleteOne(Text name, int index, Error error);
    float listVarFindValueID(Text name, Text value, Error error) const;
    bool listVarHasValue(Text name, Text value) const;
    std::string listVarIndexValue(Text name, int index, Error error);
    /// Needs an entry at the index, so it cannot append.
    void listVarInsertBefore(Text name, int index, Text value, Error error);
    void listVarReplace(Text name, int index, Text value, Error error);

    // Nodes by script key, sub-files by path ("outer::inner"). A node of the wrong kind counts as missing.
    TrovikKivManager* getTrovikKivManagerByPath(Text path, Error error) const;
    KIVAnimationManager* getSubKIVAnimationManager(Text path) const;
    engine::Node* getNodeByKey(Text key, Error error) const;
    engine::Node* getLabelByKey(Text key, Error error) const;
    engine::ProgressTimer* getProgressByKey(Text key, Error error) const;
    engine::Control* getControlByKey(Text key, Error error) const;
    spine::SkeletonAnimation* getSpineByKey(Text key, Error error) const;
    spine4::SkeletonAnimation* getSpine4ByKey(Text key, Error error) const;

    void showNode(Text key, Error error) const;
    void setLabelTitle(Text key, Text text, Error error) const;
    void updatePlaceHolder(Text key, Text first, Text second, Text third, Text fourth, Error error) const;
    void kivProgressBar(Text key, float percent, Error error) const;
    float getNodeGlobalPostionX(Text key, Error error) const { return worldPositionOf(key, error).x; }
    float getNodeGlobalPostionY(Text key, Error error) const { return worldPositionOf(key, error).y; }
    void setSpriteImage(Text key, Text image, Error error) const;
    void setSpritePlist(Text key, Text sheet, Text frame, Error error) const;

    /// The way of an animation file, laid between two world points.
    struct Flight {
        std::string file;
        engine::Vec2 start;
        engine::Vec2 end;
        /// Whether the node faces along its way.
        bool turns = false;
    };
    void nodeSetAnimAction(Text key, const Flight& flight, Error error) const;
    /// After an error the completion never comes.
    static void runAnimFile(engine::Node* node, const Flight& flight, std::function<void()> completion, Error error);

    // Timelines, by their ids as decimal text, and media.
    static std::optional<int> parseTimeLineId(Text id, Error error);
    void playTimeLine(Text id, Error error);
    void playOneTimeLine(int id, int tag) const;
    /// A new tag, by which one run of a timeline can be told from the others.
    int getAnimIndex() { return static_cast<int>(++_animationIndex); }
    void stopTimeLine() const;
    static void playWiseSound(Text bank, Text event);
    static bool rewardVideoIsLoad(Text page);

    // The same services in a sub-file.
    /// Calls any of them there with these values and the error record. A wrong path gives 0 or nothing.
    template <class Service, class... Values>
    auto askSubFile(Text path, Error error, Service service, const Values&... values) const {
        using Result = std::invoke_result_t<Service, TrovikKivManager&, const Values&..., Error>;
        TrovikKivManager* file = getTrovikKivManagerByPath(path, error);
        return file ? (file->*service)(values..., error) : Result();
    }
    engine::Node* getSubkivNodeByKey(Text path, Text key, Error error) const;
    engine::Control* getSubkivControlByKey(Text path, Text key, Error error) const;
    spine::SkeletonAnimation* getSubkivSpineByKey(Text path, Text key, Error error) const;
    spine4::SkeletonAnimation* getSubkivSpine4ByKey(Text path, Text key, Error error) const;
    void setSubkivSpriteImage(Text path, Text key, Text image, Error error) const;
    void setSubkivSpritePlist(Text path, Text key, Text sheet, Text frame, Error error) const;
    void playSubkivTimeLine(Text path, Text id, Error error) const;
    void stopSubkivTimeLine(Text path, Error error) const;

    // For callers outside this repository.
    const FunctionParameters& getFunctionParameters() const { return _functionParameters; }
    /// The name that error texts give the file.
    void setTrovikId(Text id) { _id = id; }
    const std::string& getTrovikId() const { return _id; }
    /// Lets a tree that is parked on a waiter look at it now. Knows agents as `removeBehaviacTree` does.
    void updateTreeWithName(Text agentName);
    void updateTreeWithName(const auto& /*unused*/, const auto& /*unused*/, Text agentName) {
        updateTreeWithName(agentName);
    }
    /// Also stops the timelines of this file and of its sub-files.
    void stopAllBehaviacTree();
    List& getGlobalVector(Text name) { return _lists[name]; }
    void setList(Text name, List list) { _lists[name] = std::move(list); }
    float getSubkivNodeGlobalPostionX(Text path, Text key, Error error) const;
    float getSubkivNodeGlobalPostionY(Text path, Text key, Error error) const;
    void setSubkivLabelTitle(Text path, Text key, Text text, Error error) const;
    void updateSubkivPlaceHolder(Text path, Text key, Text first, Text second, Text third, Text fourth,
                                 Error error) const;
    void subkivProgressBar(Text path, Text key, float percent, Error error) const;

private:
    /// Of agent names, "file::number", by the number: the order in which the trees were started.
    struct ByNumber {
        bool operator()(Text a, Text b) const;
    };
    using Agents = std::map<std::string, engine::RefPtr<kiv::KivBehaviacTree>, ByNumber>;
    using Variables = behaviac::KeptMap<behaviac::KeptText>;

    void onButtonClick(Text key);
    void onClickSubKivButton(Text path, Text key) { runBehaviacWhitButtonClick(path + "::" + key); }
    const std::string* findTree(Text kind, Text key) const;
    std::string runTrigger(Text kind, Text key, const TreeParameters& parameters);
    bool isCrowded(Text file);
    void addBehaviacTree(kiv::KivBehaviacTree* agent, Text name);
    std::string treePathOf(Text file);
    unsigned getTreeIndex() { return ++_treeIndex; }

    const List& listOf(Text name) const;
    std::string readVariable(const Variables& variables, Text name, Error error) const;
    std::optional<List::iterator> findEntry(Text name, int index, const char* purpose, Error error);

    template <class Kind>
    Kind* findNode(Text key, Error error) const;
    template <class Kind>
    Kind* findSubFileNode(Text path, Text key, Error error) const;
    engine::Vec2 worldPositionOf(Text key, Error error) const;

    std::string _id;
    engine::WeakPtr<engine::Node> _root;
    engine::RefPtr<KIVAnimationManager> _player;
    std::map<std::string, engine::WeakPtr<engine::Node>> _nodes;
    /// Of the files embedded at any depth.
    std::map<std::string, engine::RefPtr<TrovikKivManager>> _subHosts;
    std::vector<RootKivManger> _ancestors;
    engine::WeakPtr<engine::EventListener> _messageListener;
    engine::WeakPtr<NotifyDevelopmentDelegate> _delegate;
    engine::WeakPtr<ScriptObserver> _observer;

    Triggers _triggers;
    FunctionParameters _functionParameters;
    /// Spares a loop the search for its file in every pass.
    behaviac::KeptMap<behaviac::KeptText> _treePaths;
    Agents _running;
    /// Created since the last update.
    Agents _pending;
    /// Let go at the end of the next update.
    Agents _ended;
    bool _hasReportedCrowd = false;
    unsigned _treeIndex = 0;
    unsigned _animationIndex = 0;

    Variables _coderVariables;
    Variables _customVariables;
    behaviac::KeptMap<List> _lists;
};

} // namespace nimbrel

#pragma once

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "nimbrel/sbx/SBXReader.h"

/// An engine node that is the root of one of the layer files that house ads bring. It holds the file's timeline player
/// and is its delegate; the named nodes and callbacks are left to the class that derives from it.
template <class Base>
class LayerFileNode : public Base,
                      public nimbrel::NodeLoaderListener,
                      public nimbrel::KIVMemberVariableAssigner,
                      public nimbrel::KIVSelectorResolver,
                      public nimbrel::KIVAnimationManagerDelegate {
public:
    void setAnimationManager(nimbrel::KIVAnimationManager* player) {
        _player = player;
        if (player)
            player->setDelegate(this);
    }

    /// Starts the auto-play sequence, unless one is running.
    void onEnter() override {
        Base::onEnter();
        if (_player && !_player->getRunningSequenceName())
            _player->runAnimations(_player->getAutoPlaySequenceId(), 0);
    }

    bool onAssignKIVMemberVariable(engine::Ref* target, const std::string& name, engine::Node* node) final {
        return target == this && takeMember(name, node);
    }
    nimbrel::ControlHandler onResolveKIVControlSelector(engine::Ref* target, const std::string& name) final {
        return target == this ? handlerNamed(name) : nullptr;
    }
    void onNodeLoaded(engine::Node*, nimbrel::NodeLoader*) override {}
    void completedAnimationSequenceNamed(const std::string&, int, int) override {}

protected:
    /// The autoreleased root; null when the file is missing or unreadable, or its root is not of that class.
    template <class Loader, class Root>
    static Root* read(const std::string& file, const std::string& className) {
        if (!engine::FileUtils::getInstance()->fileExists(file))
            return nullptr;
        nimbrel::NodeLoaderLibrary* library = nimbrel::SBXReader::newDefaultNodeLoaderLibrary();
        library->registerNodeLoader<Loader>(className);
        nimbrel::SBXReader reader(library);
        auto* root = dynamic_cast<Root*>(reader.readNodeGraphFromFile(file));
        if (root)
            root->setAnimationManager(reader.getAnimationManager());
        return root;
    }

    /// True when the name is one of this class's.
    virtual bool takeMember(const std::string& /*name*/, engine::Node*) { return false; }
    virtual nimbrel::ControlHandler handlerNamed(const std::string& /*name*/) { return nullptr; }

    /// For `takeMember`. A node of another kind leaves the member null and writes the assertion line.
    template <class T>
    static bool store(engine::WeakPtr<T>& member, engine::Node* node) {
        member = dynamic_cast<T*>(node);
        if (!member)
            engine::log::assertion("a named node of the layer file is not of the kind needed");
        return true;
    }

    /// False when the file has no such timeline.
    bool play(const std::string& timeline) {
        if (!_player || _player->getSequenceId(timeline) == nimbrel::kNoSequence)
            return false;
        _player->runAnimations(timeline);
        return true;
    }

private:
    engine::RefPtr<nimbrel::KIVAnimationManager> _player;
};

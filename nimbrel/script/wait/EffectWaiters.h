#pragma once

#include "engine/base/Log.h"
#include "engine/scene/Node.h"
#include "nimbrel/script/host/TrovikKivManager.h"
#include "nimbrel/script/wait/AsyncWaiter.h"
#include "nimbrel/script/wait/WaitableStateBase.h"
#include "nimbrel/timeline/KIVAnimationManager.h"

// What can be waited for in both ways. `Base` says what its end does: wake the tree, or start a callback tree.
namespace nimbrel {

/// Plays an animation file on a node. Dropped before the end, it stops the node.
template <class Base>
class NodeAnimWait : public Base {
public:
    NodeAnimWait(engine::Node* node, TrovikKivManager::Flight flight) : _node(node), _flight(std::move(flight)) {}

    ~NodeAnimWait() override {
        if (_finished)
            return;
        if (_node)
            _node->stopAllActions();
        engine::log::debug(std::is_same_v<Base, AsyncWaiter> ? "[behav] NodeAnimAsyncWaiter::~NodeAnimAsyncWaiter()"
                                                             : "[behav] NodeAnimWaiter::~NodeAnimWaiter()");
    }

    void run(TrovikErrorInfo& error) override {
        _finished = false;
        const auto done = [this] {
            _finished = true;
            this->onSuccessEnd();
        };
        TrovikKivManager::runAnimFile(_node, _flight, engine::whileAlive(this, done), error);
    }

    void abandon() override { _finished = true; }

private:
    engine::WeakPtr<engine::Node> _node;
    TrovikKivManager::Flight _flight;
    bool _finished = true;
};

/// Plays a timeline. It fails when that is stopped or replaced, and at once when there is none to play.
template <class Base>
class TimelineWait : public Base, public KIVAnimationManagerDelegate {
public:
    TimelineWait(KIVAnimationManager* player, std::optional<int> sequenceId)
        : _player(player), _sequenceId(sequenceId) {}

    ~TimelineWait() override {
        if (_listening)
            engine::log::debug(std::is_same_v<Base, AsyncWaiter>
                                   ? "[behav] PlayTimeLineAsyncWaiter::~PlayTimeLineAsyncWaiter()"
                                   : "[behav] PlayTimelineWaiter::~PlayTimelineWaiter()");
    }

    void run(TrovikErrorInfo&) override {
        _listening = true;
        if (_player && _sequenceId)
            _player->runAnimationsWithListen(*_sequenceId, this);
        // The player also declines when a listener of the timeline that it stopped has played another.
        if (!_player || _player->getListener() != this)
            end(false);
    }

    void completedAnimationSequenceNamed(const std::string&, int, int) override { end(true); }
    void stopAnimationSequenceNamed(const std::string&, int, int) override { end(false); }
    void animManagerReleased() override { _listening = false; }

private:
    void end(bool completed) {
        if (std::exchange(_listening, false))
            completed ? this->onSuccessEnd() : this->onFailureEnd();
    }

    engine::WeakPtr<KIVAnimationManager> _player;
    std::optional<int> _sequenceId;
    bool _listening = false;
};

using NodeAnimWaiter = NodeAnimWait<WaitableStateBase>;
using NodeAnimAsyncWaiter = NodeAnimWait<AsyncWaiter>;
using PlayTimelineWaiter = TimelineWait<WaitableStateBase>;
using PlayTimeLineAsyncWaiter = TimelineWait<AsyncWaiter>;

} // namespace nimbrel

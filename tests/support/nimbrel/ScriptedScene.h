#pragma once

#include "nimbrel/script/host/JhTrovikLayer.h"
#include "nimbrel/script/host/ScriptObserver.h"
#include "nimbrel/script/host/TrovikKivManager.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/nimbrel/SceneFiles.h"

#include <gmock/gmock.h>

#include <deque>

namespace support {

/// A hosted scene that embeds a file of the same nodes as "sub", with a game and ads that note what scripts ask of
/// them.
///
/// Trees are written short here: "a(x, b(y), $property); c()" is a sequence of calls. Besides the catalogue there are
/// "see(text)", "num(number)" and "is(condition)", which note a value, and "set(property, value)". Every tree starts
/// with the numbers `zero`, `one`, `two`, `ten`, `soon` (0.2) and `minus` (-2.7), and the texts `a` and `b` ("A", "B").
class ScriptedScene : public testing::Test, public SceneFiles, private nimbrel::ScriptObserver {
public:
    /// Lets the game and the ads answer all that was asked so far. A video at the placement "good" is rewarded.
    void answer();
    void note(const std::string& event);

    std::deque<std::function<void()>> answers;
    /// In order and parted by "; ": values seen, errors and requests, with "@" and the time if that is not the start.
    std::string events;

protected:
    ScriptedScene();
    ~ScriptedScene() override;

    void addTree(const std::string& name, std::string_view script);
    /// Puts a new scene in the place of the last, and forgets the events.
    void open(const std::string& file = "Main");
    /// As the function "main" of a new scene.
    void run(std::string_view script);

    nimbrel::TrovikKivManager* subHost() const;
    engine::Node* node(const std::string& key) const;

    engine::WeakPtr<JhTrovikLayer> layer;
    engine::WeakPtr<nimbrel::TrovikKivManager> host;
    /// Called by the notification "hook".
    std::function<void()> hook;

private:
    void onTreeStart(const std::string&) override {}
    void onTreeEnd(const std::string&, behaviac::EBTStatus, const std::map<std::string, std::string>&) override {}
    void onStepStart(const std::string& agentName, const std::string& blockId) override;
    void onError(const std::string& report) override;
    void hear(const TrovikNotifyData& data);

    double _openedAt = 0;
};

} // namespace support

#pragma once

#include "engine/scene/Layer.h"
#include "nimbrel/script/host/NotifyDevelopmentDelegate.h"
#include "nimbrel/script/host/TreeParameters.h"
#include "nimbrel/script/wait/NotifyDevelopmentWaiter.h"

#include <functional>
#include <set>

namespace nimbrel {
class KIVReader;
class NodeLoaderLibrary;
} // namespace nimbrel

/// What a script tells the game. A copy is safe to keep: ending its waiter late, or twice, does nothing.
struct TrovikNotifyData {
    /// The host of the file whose script speaks; that may be a sub-file.
    engine::WeakPtr<nimbrel::TrovikKivManager> manager;
    engine::RefPtr<nimbrel::NotifyDevelopmentWaiter> waiter;
    std::string name;
    std::string parameter;
    /// The script stands still until `waiter->notifyDevelopmentEnd()`.
    bool waits = false;
    engine::WeakPtr<engine::Node> node;
};

/// Shows a scripted scene file for code that knows nothing of its nodes: that code sets variables, calls functions and
/// hears notifications. A file that cannot be read leaves the layer empty, with a line in the log.
class JhTrovikLayer : public engine::Layer, public nimbrel::NotifyDevelopmentDelegate {
public:
    using NotifyCallback = std::function<void(const TrovikNotifyData&)>;
    using Sheets = std::set<std::string>;

    /// Without a library the file may use the default node classes.
    static JhTrovikLayer* createTrovikLayer(const std::string& file, nimbrel::NodeLoaderLibrary* library = nullptr);
    static JhTrovikLayer* creatBatchTrovikLayer(const std::string& file, const Sheets& sheets);
    static JhTrovikLayer* creatBatchTrovikLayer(const std::string& file, const Sheets& sheets, const Sheets& secondSet);

    static void setGlobalDataVar(const std::string& name, const std::string& value);
    void setCoderDataVar(const std::string& name, const std::string& value);

    /// Runs the function's first tick at once. The name of its agent; "" when nothing was started.
    std::string runBehaviacWhitFunName(const std::string& name, const nimbrel::BoolParameters& bools = {},
                                       const nimbrel::StringParameters& strings = {});
    bool hasBehaviacWithFuncName(const std::string& name) const;
    /// Null for a file without scripts.
    nimbrel::TrovikKivManager* getTrovikKivManger() const { return _host; }

    /// Each replaces the one before. Notifications come inside the script's step, and may remove the layer.
    void registerOnNotify(NotifyCallback callback) { _onNotify = std::move(callback); }

    void onEnter() override;
    void onExit() override;
    void onNotifyDevelopment(nimbrel::TrovikKivManager* manager, nimbrel::NotifyDevelopmentWaiter* waiter,
                             const std::string& name, const std::string& parameter, bool waits,
                             engine::Node* node) override;

    // For callers outside this repository.
    void registerOnEnter(std::function<void()> callback) { _onEnter = std::move(callback); }
    void registerOnExit(std::function<void()> callback) { _onExit = std::move(callback); }

private:
    static JhTrovikLayer* read(nimbrel::KIVReader& reader, const std::string& file);
    void setTrovikKivManger(nimbrel::TrovikKivManager* host);

    engine::RefPtr<nimbrel::TrovikKivManager> _host;
    NotifyCallback _onNotify;
    std::function<void()> _onEnter;
    std::function<void()> _onExit;
};

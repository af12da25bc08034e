#pragma once

#include "nimbrel/script/host/TreeParameters.h"
#include "nimbrel/script/host/TrovikErrorInfo.h"
#include "runtimes/tree/Agent.h"

#include <vector>

namespace nimbrel {
class LoopWaiter;
class ScriptObserver;
class TrovikKivManager;
class WaitableStateBase;
} // namespace nimbrel

namespace kiv {

class KivBehaviacTreeDelegate;

/// One run of one script: its own variables, and the one waiter that it may stand still for. What a tree can call on it
/// is listed in Catalogue.def.
class KivBehaviacTree : public behaviac::Agent {
public:
    using Text = const std::string&;

    // The properties, which trees read and write.
    bool temporaryVariablesBool = false;
    float temporaryVariablesFloat = 0;
    int temporaryVariablesInt = 0;
    std::string temporaryVariablesString;
    bool videoIsSuccess = false;

    void attach(nimbrel::TrovikKivManager* host, std::string name, nimbrel::ScriptObserver* observer,
                const nimbrel::TreeParameters& parameters);
    const std::string& getName() const { return _name; }
    /// Never null during a tick.
    nimbrel::TrovikKivManager* getHost() const { return _host; }

    /// Begins, with one tick at once, or at the host's next update when too much runs already.
    void runBehaviacTree();
    void update();
    /// A waiter's call: a tree that is parked on it goes on now and not at the next update.
    void updateBySubTree();
    /// Ends the run without telling anyone, also from inside its own tick.
    void stop();

    /// Lets go of the waiter held so far.
    void setWaitableStateBase(nimbrel::WaitableStateBase* waiter);
    void unpark() { _parked = false; }
    /// How the waiter stands; failure without one. Parks the tree, and lets go of a waiter that has succeeded.
    behaviac::EBTStatus getWaitableState();
    /// The same without parking; success also sets `videoIsSuccess`.
    behaviac::EBTStatus getRewardVideoAdsState();

    void addKivBehaviacTreeDelegate(KivBehaviacTreeDelegate* delegate);
    void removeKivBehaviacTreeDelegate(KivBehaviacTreeDelegate* delegate);
    void removeAllKivBehaviacTreeDelegate() { _delegates.clear(); }

    // For the body of a loop; elsewhere they answer 0 and do nothing.
    void setLoop(nimbrel::LoopWaiter* loop);
    float getLoopTimes() const;
    void onLoopEnd();

    // A name that was never stored reads as 0, false or "", and is reported.
    void storageTemporaryVariables(Text name, float value) { _numbers[name] = value; }
    void storageTemporaryVariablesString(Text name, Text value) { _texts[name] = value; }
    float getLocalTreeFloat(Text name) const { return lookUp(_numbers, name, "数字临时变量"); }
    std::string getLocalTreeString(Text name) const { return lookUp(_texts, name, "字符串临时变量"); }
    bool getFunBoolVar(Text name) const { return lookUp(_parameters.bools, name, "Bool函数参数"); }
    std::string getFunStringVar(Text name) const { return lookUp(_parameters.strings, name, "字符串函数参数"); }

    // What the next sub-tree or loop is started with.
    void addFunLocalBoolToMap(Text name, bool value) { _callArguments.bools[name] = value; }
    void addFunLocalStringToMap(Text name, Text value) { _callArguments.strings[name] = value; }
    void clearFunLocalMap() { _callArguments = {}; }
    nimbrel::TreeParameters getCallArguments() const;

    void onTreeStepStart(std::string_view blockId) const;
    void processError(std::string_view blockId, const TrovikErrorInfo& error) const;

private:
    struct KeptParameters {
        behaviac::KeptMap<bool> bools;
        behaviac::KeptMap<behaviac::KeptText> strings;
    };

    template <class T>
    T lookUp(const behaviac::KeptMap<T>& values, Text name, const char* kind) const {
        if (const auto found = values.find(name); found != values.end())
            return found->second;
        processError("", TrovikErrorInfo::ofAgent(kind + ("[" + name + "]没有被储存")));
        return {};
    }

    void updateAtOnce();
    behaviac::EBTStatus pollWaiter();
    void reportEnd(behaviac::EBTStatus status);

    engine::WeakPtr<nimbrel::TrovikKivManager> _host;
    engine::WeakPtr<nimbrel::ScriptObserver> _observer;
    std::string _name;
    bool _running = false;
    /// The tree has asked for the waiter's state since the wait began.
    bool _parked = false;
    engine::RefPtr<nimbrel::WaitableStateBase> _waiter;
    engine::WeakPtr<nimbrel::LoopWaiter> _loop;
    std::vector<engine::WeakPtr<KivBehaviacTreeDelegate>> _delegates;

    behaviac::KeptMap<float> _numbers;
    behaviac::KeptMap<behaviac::KeptText> _texts;
    KeptParameters _parameters;
    KeptParameters _callArguments;
};

} // namespace kiv

#pragma once

#include "runtimes/tree/KeptText.h"

#include <memory>
#include <set>
#include <string>
#include <unordered_map>

namespace behaviac {

class AgentMeta;
struct Tree;

/// Registers the agent types when the workspace starts, and takes them back when it is cleaned up.
class BehaviorLoader {
public:
    virtual ~BehaviorLoader() = default;

    virtual bool load() = 0;
    virtual bool unLoad() = 0;
};

/// What all agents share: the parsed trees, the folder they come from, and the clock.
class Workspace {
public:
    static Workspace* GetInstance();

    void SetBehaviorLoader(BehaviorLoader* loader) { _loader = loader; }
    /// Runs the loader, unless it has run since the last clean-up.
    void start();
    /// Also forgets the parsed trees; agents keep the ones they run.
    void Cleanup();

    void SetFilePath(const std::string& folder) { _folder = folder.ends_with('/') ? folder : folder + '/'; }
    /// Reads a tree once. A faulty file gives way to the one that it hides; the log hears of it once, with the line.
    /// Null when none is sound.
    std::shared_ptr<const Tree> load(const std::string& path, const std::shared_ptr<const AgentMeta>& meta);

    void SetFrameSinceStartup(int frame) { _frame = frame; }
    int GetFrameSinceStartup() const { return _frame; }
    void SetTimeSinceStartup(double seconds) { _seconds = seconds; }
    double GetTimeSinceStartup() const { return _seconds; }

private:
    BehaviorLoader* _loader = nullptr;
    bool _started = false;
    std::string _folder = "/";
    std::unordered_map<std::string, std::shared_ptr<const Tree>> _trees;
    std::set<KeptText> _faultyFiles;
    int _frame = 0;
    double _seconds = 0;
};

} // namespace behaviac

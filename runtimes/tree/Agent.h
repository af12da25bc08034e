#pragma once

#include "engine/base/Ref.h"
#include "runtimes/tree/KeptText.h"
#include "runtimes/tree/format/Value.h"

#include <memory>
#include <vector>

namespace behaviac {

class AgentMeta;
class TreeRun;

/// What a tree runs on: the owner of the methods and properties that it names. Any of those methods may reset, tick
/// or let go of the agent.
class Agent : public engine::Ref {
public:
    static constexpr const char* kTypeName = "behaviac::Agent";

    /// Null, with a line in the log, for a type that is not registered.
    static engine::RefPtr<Agent> Create(const std::string& typeName);
    static void LogMessage(const std::string& message);

    Agent();
    ~Agent() override;

    /// Whether the tree can be read. The path has no extension.
    bool btload(const std::string& path);
    void btsetcurrent(const std::string& path);
    /// One tick of the current tree.
    EBTStatus btexec();
    /// The next tick starts the tree anew; one that is under way goes no further.
    void btresetcurrent();

    // Lists of texts that every agent keeps for its trees, by name. One that was never added to is empty.
    void VectorAdd(const std::string& list, const std::string& value) { _vectors[list].push_back(value); }
    void VectorClear(const std::string& list) { _vectors.erase(list); }
    bool VectorContains(const std::string& list, const std::string& value);
    int VectorLength(const std::string& list);
    /// Takes out the first entry that equals the value.
    void VectorRemove(const std::string& list, const std::string& value);

private:
    void replaceRun(engine::RefPtr<TreeRun> run);

    std::shared_ptr<const AgentMeta> _meta;
    engine::RefPtr<TreeRun> _run;
    KeptMap<std::vector<KeptText>> _vectors;
};

} // namespace behaviac

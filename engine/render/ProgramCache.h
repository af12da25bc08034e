#pragma once

#include "engine/render/Program.h"

#include <string>
#include <unordered_map>

namespace engine {

/// Programs by key. Holds Program::WorldColorTexture from the start.
class ProgramCache {
public:
    static ProgramCache* getInstance();

    /// Null when missing.
    Program* getProgram(const std::string& key) const;
    void addProgram(Program* program, const std::string& key);
    /// The program under the key, built from the two texts if there is none yet.
    Program* getOrAdd(const std::string& key, const std::string& vertexSource, const std::string& fragmentSource);

private:
    ProgramCache();

    std::unordered_map<std::string, RefPtr<Program>> _programs;
};

} // namespace engine

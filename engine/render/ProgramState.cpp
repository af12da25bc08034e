/*
 * Stores values for the uniforms of a program by name, and hands out one shared state per program.
 * A uniform holds either a fixed value or an AutoBinding in the same variant, so setting one
 * replaces the other. The overloads of shared() for keys and files go through the ProgramCache and
 * end in the one that takes a program.
 */
#include "engine/render/ProgramState.h"

#include "engine/base/Log.h"
#include "engine/render/ProgramCache.h"

namespace engine {
namespace {

constexpr std::pair<std::string_view, AutoBinding> kAutoBindings[] = {
    {"time", AutoBinding::Time},
    {"delta", AutoBinding::Delta},
    {"windowSize", AutoBinding::WindowSize},
    {"mvp", AutoBinding::ModelViewProjection},
    {"projection", AutoBinding::Projection},
};

} // namespace

bool ProgramState::init(Program* program) {
    _program = program;
    return program != nullptr;
}

ProgramState* ProgramState::shared(Program* program) {
    static auto* states = new std::unordered_map<Program*, RefPtr<ProgramState>>;
    if (!program)
        return nullptr;
    if (!states->contains(program)) {
        // A state that nobody else holds, of a program that only the state holds, can never be asked for again.
        std::erase_if(*states, [](const auto& entry) {
            // The single references are the map's to the state and the state's to the program. A
            // program that the ProgramCache holds as well has two, so its state stays.
            return entry.first->getReferenceCount() == 1 && entry.second->getReferenceCount() == 1;
        });
        (*states)[program] = create<ProgramState>(program);
    }
    return states->at(program);
}

ProgramState* ProgramState::shared(const std::string& programKey) {
    return shared(ProgramCache::getInstance()->getProgram(programKey));
}

ProgramState* ProgramState::shared(const std::string& vertexFile, const std::string& fragmentFile,
                                   const std::string& defines) {
    ProgramCache* programs = ProgramCache::getInstance();
    // The line breaks keep the parts apart: "ab" with "c" and "a" with "bc" get different keys. A
    // failed load stores null, so the result is null and the next call tries again.
    const std::string key = vertexFile + '\n' + fragmentFile + '\n' + defines;
    if (!programs->getProgram(key))
        programs->addProgram(Program::createWithFiles(vertexFile, fragmentFile, defines), key);
    return shared(key);
}

void ProgramState::setUniform(std::string_view name, UniformValue value) {
    // A name has one entry at most. Adding one may move the list, which invalidates pointers from
    // getUniform().
    if (const auto found = std::ranges::find(_uniforms, name, &Uniform::name); found != _uniforms.end())
        found->value = std::move(value);
    else
        _uniforms.push_back({std::string(name), std::move(value)});
}

void ProgramState::bindUniform(std::string_view name, std::string_view engineValue) {
    for (const auto& [text, binding] : kAutoBindings) {
        if (text == engineValue)
            return setUniform(name, binding);
    }
    log::warn("The uniform %s cannot follow \"%s\"; known are time, delta, windowSize, mvp, projection",
              std::string(name).c_str(), std::string(engineValue).c_str());
}

const UniformValue* ProgramState::getUniform(std::string_view name) const {
    const auto found = std::ranges::find(_uniforms, name, &Uniform::name);
    return found == _uniforms.end() ? nullptr : &found->value;
}

void ProgramState::assign(const ProgramState& other) {
    _program = other._program;
    // The values are merged: a state with a=1 and b=2 that takes over b=3 ends up with a=1 and
    // b=3.
    for (const Uniform& uniform : other._uniforms)
        setUniform(uniform.name, uniform.value);
}

} // namespace engine

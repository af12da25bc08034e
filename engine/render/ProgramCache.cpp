/*
 * Keeps one table of programs for the whole process, with the standard one in it from construction
 * on, and builds others on demand.
 */
#include "engine/render/ProgramCache.h"

namespace engine {
namespace {

constexpr const char* kColorTextureFragmentSource = R"(
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;

void main() {
    gl_FragColor = v_color * texture2D(u_texture, v_texCoord);
}
)";

} // namespace

ProgramCache* ProgramCache::getInstance() {
    // Allocated once and never deleted, so the table is still there while other static objects are
    // destroyed.
    static auto* instance = new ProgramCache;
    return instance;
}

ProgramCache::ProgramCache() {
    addProgram(create<Program>(Program::kStandardVertexSource, kColorTextureFragmentSource),
               Program::kWorldColorTexture);
}

Program* ProgramCache::getProgram(const std::string& key) const {
    const auto found = _programs.find(key);
    return found == _programs.end() ? nullptr : found->second.get();
}

void ProgramCache::addProgram(Program* program, const std::string& key) {
    _programs[key] = program;
}

Program* ProgramCache::getOrAdd(const std::string& key, const std::string& vertexSource,
                                const std::string& fragmentSource) {
    // A known key wins over the texts, which are then ignored. A null left by a failed build
    // counts as missing, so the next call builds again.
    if (!getProgram(key))
        addProgram(create<Program>(vertexSource, fragmentSource), key);
    return getProgram(key);
}

} // namespace engine

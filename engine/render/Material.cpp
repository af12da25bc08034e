/*
 * Builds a material from a file of nested blocks and applies it when something draws. The parse
 * methods go down from material to technique, pass, shader and sampler, and leave each pass with
 * its program state and blending. At drawing time use goes through those passes and hands back one
 * state and one blend function. Blocks with an unknown keyword are passed over without a message.
 */
#include "engine/render/Material.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FolderOf.h"
#include "engine/render/Properties.h"
#include "engine/render/TextureCache.h"

#include <strings.h>

namespace engine {
namespace {

constexpr std::pair<const char*, uint32_t> kBlendFactors[] = {
    {"ZERO", blend::kZero},
    {"ONE", blend::kOne},
    {"SRC_COLOR", blend::kSrcColor},
    {"ONE_MINUS_SRC_COLOR", blend::kOneMinusSrcColor},
    {"SRC_ALPHA", blend::kSrcAlpha},
    {"ONE_MINUS_SRC_ALPHA", blend::kOneMinusSrcAlpha},
    {"DST_ALPHA", blend::kDstAlpha},
    {"ONE_MINUS_DST_ALPHA", blend::kOneMinusDstAlpha},
    {"DST_COLOR", blend::kDstColor},
    {"ONE_MINUS_DST_COLOR", blend::kOneMinusDstColor},
    {"SRC_ALPHA_SATURATE", blend::kSrcAlphaSaturate},
};

Material::Loader& loader() {
    // Never deleted, so it can still be called while other statics are being destroyed.
    static auto* installed = new Material::Loader;
    return *installed;
}

} // namespace

uint32_t RenderState::_parseBlend(const std::string& name) {
    for (const auto& [text, factor] : kBlendFactors) {
        if (strcasecmp(text, name.c_str()) == 0)
            return factor;
    }
    return blend::kOne;
}

void RenderState::set(std::string_view name, std::string_view value) {
    if (name == "blend")
        blendEnabled = blendEnabled || value == "true";
    else if (name == "blendSrc")
        blendFunc.src = _parseBlend(std::string(value));
    else if (name == "blendDst")
        blendFunc.dst = _parseBlend(std::string(value));
}

Material* Material::load(const std::string& file) {
    // An installed loader takes over completely, so if it called load itself, it would come
    // straight back to itself.
    return loader() ? loader()(file) : create<Material>(file);
}

// An empty function brings back the plain Material.
void Material::setLoader(Loader replacement) {
    loader() = std::move(replacement);
}

bool Material::initWithFile(const std::string& file) {
    const FileUtils* files = FileUtils::getInstance();
    if (!files->fileExists(file))
        log::error("The material %s is missing", file.c_str());
    return files->load(file, [this](const std::string& path, const Bytes& contents) {
        const std::optional<Properties> top = Properties::parse(asText(contents));
        // Checked before a member changes, so a file refused here leaves the material as it was.
        // Of several top blocks only the first is read.
        if (!top || top->blocks.empty())
            throw std::invalid_argument(top ? "the material has no block" : "its braces do not match");
        _folder = folderOf(path);
        parseProperties(top->blocks.front());
    });
}

void Material::parseProperties(const Properties& material) {
    _name = material.id;
    for (const Properties& block : material.blocks) {
        if (block.keyword == "technique")
            parseTechnique(block);
        else if (block.keyword == "renderState")
            parseRenderState(_renderState, block);
    }
}

// A renderState block at this level goes into the material's own _renderState, not into the
// technique. It therefore counts for the other techniques too, and a later blendSrc or blendDst
// replaces an earlier one.
void Material::parseTechnique(const Properties& technique) {
    _techniques.push_back({technique.id});
    for (const Properties& block : technique.blocks) {
        if (block.keyword == "pass")
            parsePass(_techniques.back().passes.emplace_back(), block);
        else if (block.keyword == "renderState")
            parseRenderState(_renderState, block);
    }
}

void Material::parsePass(Pass& pass, const Properties& passBlock) {
    for (const Properties& block : passBlock.blocks) {
        if (block.keyword == "shader")
            parseShader(pass, block);
        else if (block.keyword == "renderState")
            parseRenderState(pass.renderState, block);
    }
}

void Material::parseShader(Pass& pass, const Properties& shader) {
    const std::string vertexFile = shader.getString("vertexShader");
    const std::string fragmentFile = shader.getString("fragmentShader");
    // Either early return leaves the pass without a program state, and use then takes neither
    // state nor blending from it.
    if (vertexFile.empty() || fragmentFile.empty())
        return;
    pass.programState = ProgramState::shared(_folder + vertexFile, _folder + fragmentFile, shader.getString("defines"));
    if (!pass.programState)
        return;

    for (const auto& [name, value] : shader.properties) {
        if (name == "vertexShader" || name == "fragmentShader" || name == "defines")
            continue;
        // A value that reads as numbers is set at once, in the type that parseNumbers chose; other
        // text goes to bindUniform as it stands.
        if (const std::optional<Properties::Numbers> numbers = Properties::parseNumbers(value))
            pass.programState->setUniform(name, std::visit([](auto number) { return UniformValue(number); }, *numbers));
        else
            pass.programState->bindUniform(name, value);
    }
    for (const Properties& block : shader.blocks) {
        if (block.keyword == "sampler")
            parseSampler(*pass.programState, block);
    }
}

void Material::parseSampler(ProgramState& state, const Properties& sampler) {
    const RefPtr<Texture> texture = TextureCache::getInstance()->addImage(_folder + sampler.getString("path"));
    // The id of the sampler block is the name of the uniform.
    state.setUniform(sampler.id, texture);
}

void Material::parseRenderState(RenderState& state, const Properties& block) {
    for (const auto& [name, value] : block.properties)
        state.set(name, value);
}

// The choice is between whole states, never one factor from each. A pass that gives blendSrc but
// not "blend" as "true" has its factor ignored, and the material's state counts.
const RenderState& Material::blendingOf(const Pass& pass) const {
    return pass.renderState.blendEnabled ? pass.renderState : _renderState;
}

// Null if there is no technique, if the first has no pass, or if that pass got no program;
// setParamFloat then does nothing.
ProgramState* Material::_getProgramState() const {
    const Technique* technique = getCurrentTechnique();
    return technique && !technique->passes.empty() ? technique->passes.front().programState.get() : nullptr;
}

void Material::setParamFloat(const std::string& name, float value) {
    if (ProgramState* state = _getProgramState())
        state->setUniform(name, value);
}

// Goes through the passes of all techniques, so the last one with a program decides what is
// returned. Blending is settled separately: if the first of two passes asks for it and neither the
// second nor the material does, the caller gets the second's state with the first's blend
// function.
ProgramState* Material::use(float delta, BlendFunc& blend) {
    ProgramState* used = nullptr;
    for (const Technique& technique : _techniques) {
        for (const Pass& pass : technique.passes) {
            if (pass.programState) {
                used = pass.programState;
                const RenderState& state = blendingOf(pass);
                blend = state.blendEnabled ? state.blendFunc : blend;
            }
            // Runs for passes without a program as well, so an override cannot count on there
            // being one.
            updateUniformTime(delta);
        }
    }
    return used;
}

} // namespace engine

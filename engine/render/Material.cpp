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

uint32_t blendFactor(const std::string& name) {
    for (const auto& [text, factor] : kBlendFactors) {
        if (strcasecmp(text, name.c_str()) == 0)
            return factor;
    }
    return blend::kOne;
}

void readRenderState(const Properties& block, RenderState& state) {
    for (const auto& [name, value] : block.properties)
        state.set(name, value);
}

Material::Loader& loader() {
    static auto* installed = new Material::Loader;
    return *installed;
}

} // namespace

void RenderState::set(std::string_view name, std::string_view value) {
    if (name == "blend")
        blendEnabled = blendEnabled || value == "true";
    else if (name == "blendSrc")
        blendFunc.src = blendFactor(std::string(value));
    else if (name == "blendDst")
        blendFunc.dst = blendFactor(std::string(value));
}

Material* Material::load(const std::string& file) {
    return loader() ? loader()(file) : create<Material>(file);
}

void Material::setLoader(Loader replacement) {
    loader() = std::move(replacement);
}

bool Material::init(const std::string& file) {
    const std::optional<Properties> top = Properties::parse(FileUtils::getInstance()->readText(file));
    if (!top || top->blocks.empty()) {
        log::error("The material %s %s", file.c_str(), top ? "is missing or has no block" : "has unmatched braces");
        return false;
    }
    const Properties& material = top->blocks.front();
    _name = material.id;
    _folder = folderOf(file);
    for (const Properties& block : material.blocks) {
        if (block.keyword == "technique")
            readTechnique(block);
        else if (block.keyword == "renderState")
            readRenderState(block, _renderState);
    }
    return true;
}

void Material::readTechnique(const Properties& technique) {
    _techniques.push_back({technique.id});
    for (const Properties& block : technique.blocks) {
        if (block.keyword == "pass")
            readPass(block, _techniques.back().passes.emplace_back());
        else if (block.keyword == "renderState")
            readRenderState(block, _renderState);
    }
}

void Material::readPass(const Properties& passBlock, Pass& pass) {
    for (const Properties& block : passBlock.blocks) {
        if (block.keyword == "shader")
            readShader(block, pass);
        else if (block.keyword == "renderState")
            readRenderState(block, pass.renderState);
    }
}

void Material::readShader(const Properties& shader, Pass& pass) {
    const std::string vertexFile = shader.getString("vertexShader");
    const std::string fragmentFile = shader.getString("fragmentShader");
    if (vertexFile.empty() || fragmentFile.empty())
        return;
    pass.programState = ProgramState::shared(_folder + vertexFile, _folder + fragmentFile, shader.getString("defines"));
    if (!pass.programState)
        return;

    for (const auto& [name, value] : shader.properties) {
        if (name == "vertexShader" || name == "fragmentShader" || name == "defines")
            continue;
        if (const std::optional<UniformValue> numbers = Properties::parseNumbers(value))
            pass.programState->setUniform(name, *numbers);
        else
            pass.programState->bindUniform(name, value);
    }
    for (const Properties& block : shader.blocks) {
        if (block.keyword == "sampler") {
            const RefPtr<Texture> texture = TextureCache::getInstance()->addImage(_folder + block.getString("path"));
            pass.programState->setUniform(block.id, texture);
        }
    }
}

void Material::setParamFloat(const std::string& name, float value) {
    const Technique* technique = getCurrentTechnique();
    if (technique && !technique->passes.empty() && technique->passes.front().programState)
        technique->passes.front().programState->setUniform(name, value);
}

ProgramState* Material::use(float delta, BlendFunc& blend) {
    ProgramState* used = nullptr;
    for (const Technique& technique : _techniques) {
        for (const Pass& pass : technique.passes) {
            if (pass.programState) {
                used = pass.programState;
                const RenderState& state = pass.renderState.blendEnabled ? pass.renderState : _renderState;
                blend = state.blendEnabled ? state.blendFunc : blend;
            }
            updateUniformTime(delta);
        }
    }
    return used;
}

} // namespace engine

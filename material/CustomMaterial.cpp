/*
 * Reads a material file's passes into program states and keeps what must stay changeable
 * afterwards. Parsing sends uniforms to the state, and also records the marked ones by type, the
 * samplers that follow the sprite, the blending and the states that use the time. The setters
 * later write to the recorded values and to the current program state together, while
 * setParamsTexture and updateUniformTime replay a new frame or time into what parsing recorded.
 */
#include "material/CustomMaterial.h"

#include "engine/render/Properties.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"

#include <strings.h>

using namespace engine;

namespace {

constexpr const char* kTimeUniform = "u_time";
/// The time starts again here, before a float grows too coarse for a frame's delta.
constexpr float kTimeLimit = 10000;

using Mode = std::pair<const char*, uint32_t>;
constexpr Mode kWrapModes[] = {{"REPEAT", TexParams::kRepeat}, {"CLAMP_TO_EDGE", TexParams::kClampToEdge}};
constexpr Mode kMagFilters[] = {{"NEAREST", TexParams::kNearest}, {"LINEAR", TexParams::kLinear}};
constexpr Mode kMinFilters[] = {
    {"NEAREST", TexParams::kNearest},
    {"LINEAR", TexParams::kLinear},
    {"NEAREST_MIPMAP_NEAREST", TexParams::kNearestMipmapNearest},
    {"LINEAR_MIPMAP_NEAREST", TexParams::kLinearMipmapNearest},
    {"NEAREST_MIPMAP_LINEAR", TexParams::kNearestMipmapLinear},
    {"LINEAR_MIPMAP_LINEAR", TexParams::kLinearMipmapLinear},
};

bool says(const Properties& block, std::string_view property, const char* word) {
    return strcasecmp(block.getString(property).c_str(), word) == 0;
}

uint32_t modeOf(const Properties& sampler, std::string_view property, std::span<const Mode> modes, uint32_t fallback) {
    const auto found =
        std::ranges::find_if(modes, [&](const Mode& mode) { return says(sampler, property, mode.first); });
    return found == modes.end() ? fallback : found->second;
}

// A sampler with mipmaps defaults to a minifying filter that uses them; a filter named in the file
// takes precedence over either default.
TexParams texParamsOf(const Properties& sampler, bool mipmap) {
    return {modeOf(sampler, "minFilter", kMinFilters, mipmap ? TexParams::kLinearMipmapNearest : TexParams::kLinear),
            modeOf(sampler, "magFilter", kMagFilters, TexParams::kLinear),
            modeOf(sampler, "wrapS", kWrapModes, TexParams::kClampToEdge),
            modeOf(sampler, "wrapT", kWrapModes, TexParams::kClampToEdge)};
}

// The shader gets the frame's rectangle as fractions of the whole texture: an x of 64 in a width
// of 256 becomes 0.25.
void bindSampler(ProgramState& state, const UniformParamTexture& sampler, const SpriteFrame& frame) {
    const RefPtr<Texture> texture = frame.getTexture();
    const Rect& rect = frame.getRectInPixels();
    const Size whole = texture->getContentSize();
    texture->setTexParameters(sampler.value);
    state.setUniform(sampler.name, texture);
    state.setUniform("u_texRectOffset", Vec2(rect.origin.x / whole.width, rect.origin.y / whole.height));
    state.setUniform("u_texRectSize", Vec2(rect.size.width / whole.width, rect.size.height / whole.height));
}

void assign(ProgramState& state, const std::string& name, const UniformValue& value) {
    state.setUniform(name, value);
}

// A string is not a value for the shader but the name of an engine value to bind the uniform to.
void assign(ProgramState& state, const std::string& name, const std::string& engineValue) {
    state.bindUniform(name, engineValue);
}

} // namespace

CustomMaterial* CustomMaterial::createWithFilename(const std::string& path) {
    return create<CustomMaterial>(path);
}

void CustomMaterial::setRelativePath(const std::string& path) {
    // Keeps the last separator: "a/b/c.material" gives "a/b/". With no separator, npos + 1 wraps
    // to 0 and the folder is empty.
    _folder = path.substr(0, path.find_last_of("/\\") + 1);
}

void CustomMaterial::parsePass(Pass& pass, const Properties& passBlock) {
    // The order of blocks matters. "shader" must precede "uniforms", which does nothing without a
    // program state, and "editorUniforms" must precede it too, since the marks are looked up as
    // each uniform is declared. An unknown keyword ends the pass, and the blocks after it are not
    // read.
    for (const Properties& block : passBlock.blocks) {
        if (block.keyword == "shader")
            parseShader(pass, block);
        else if (block.keyword == "renderState")
            parseRenderState(pass.renderState, block);
        else if (block.keyword == "editorUniforms")
            _parseEditorUniform(block);
        else if (block.keyword == "uniforms")
            _parseUniformParams(pass.programState, block);
        else
            break;
    }
    if (pass.programState && pass.programState->getProgram()->hasUniform(kTimeUniform))
        _timedStates.push_back(pass.programState);
}

void CustomMaterial::parseSampler(ProgramState& state, const Properties& sampler) {
    const bool followsSprite = sampler.getBool("editorTexture");
    const bool mipmap = says(sampler, "mipmap", "true");
    const UniformParamTexture param{sampler.id, texParamsOf(sampler, mipmap)};
    // Recorded before the picture is looked up, so a sampler without one can still receive the
    // sprite's frame later.
    if (followsSprite)
        _editorTextures.push_back(param);

    const std::string path = sampler.getString("path");
    const SpriteFrame* frame = SpriteFrameCache::getInstance()->getSpriteFrameByName(path);
    // The frame cache is asked first, by the path as written. Only then is a file loaded, and the
    // material's folder is put before the path unless the sampler follows the sprite.
    if (!frame && !path.empty())
        frame = create<SpriteFrame>(TextureCache::getInstance()->addImage(followsSprite ? path : _folder + path));
    if (!frame)
        return;
    if (mipmap)
        frame->getTexture()->generateMipmap();
    bindSampler(state, param, *frame);
}

void CustomMaterial::parseRenderState(RenderState& state, const Properties& block) {
    Material::parseRenderState(state, block);
    // Parsed a second time into the state shared by the whole file, which blendingOf returns for
    // whichever pass is asked about.
    Material::parseRenderState(_blending, block);
}

void CustomMaterial::_parseEditorUniform(const Properties& block) {
    // The comparison is exact, so "True" does not mark a uniform, although the sampler's "mipmap"
    // ignores case.
    for (const auto& [name, mark] : block.properties)
        _editorMarks[name] = mark == "true";
}

template <class T>
void CustomMaterial::declareParam(ProgramState& state, const std::string& name, const T& value) {
    assign(state, name, value);
    // A name without a mark is entered as false by the lookup, so its uniform is set but cannot be
    // read back.
    if (_editorMarks[name])
        std::get<List<T>>(_params).push_back({name, value});
}

void CustomMaterial::_parseUniformParams(ProgramState* state, const Properties& block) {
    if (!state)
        return;
    for (const Properties::Property& uniform : block.properties) {
        // Text that parses as numbers picks the list by its type; anything else is declared as a
        // string.
        if (const std::optional<Properties::Numbers> numbers = Properties::parseNumbers(uniform.value))
            std::visit([&](const auto& value) { declareParam(*state, uniform.name, value); }, *numbers);
        else
            declareParam(*state, uniform.name, uniform.value);
    }
}

template <class T>
void CustomMaterial::setParam(const std::string& name, const T& value) {
    // Updates the recorded copy so that the getters agree with the shader. An unmarked name
    // matches nothing here, and its uniform is still set below.
    for (UniformParam<T>& param : std::get<List<T>>(_params)) {
        if (param.name == name)
            param.value = value;
    }
    if (ProgramState* state = _getProgramState())
        assign(*state, name, value);
}

void CustomMaterial::setParamFloat(const std::string& name, float value) {
    setParam(name, value);
}

void CustomMaterial::setParamsVec2(const std::string& name, Vec2 value) {
    setParam(name, value);
}

void CustomMaterial::setParamsVec3(const std::string& name, Vec3 value) {
    setParam(name, value);
}

void CustomMaterial::setParamsVec4(const std::string& name, Vec4 value) {
    setParam(name, value);
}

void CustomMaterial::setParamsMat4(const std::string& name, const Mat4& value) {
    setParam(name, value);
}

void CustomMaterial::setParamsString(const std::string& name, const std::string& value) {
    setParam(name, value);
}

void CustomMaterial::setParamsTexture(SpriteFrame* frame) {
    ProgramState* state = _getProgramState();
    if (!frame || !state)
        return;
    for (const UniformParamTexture& sampler : _editorTextures)
        bindSampler(*state, sampler, *frame);
}

void CustomMaterial::updateUniformTime(float dt) {
    // Starts again from 0 and drops the excess: 9999.99 plus 0.02 gives 0, not 0.01.
    _time = _time + dt < kTimeLimit ? _time + dt : 0;
    for (ProgramState* state : _timedStates)
        state->setUniform(kTimeUniform, _time);
}

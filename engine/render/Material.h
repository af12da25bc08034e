#pragma once

#include "engine/render/BlendFunc.h"
#include "engine/render/ProgramState.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class SpriteFrame;
struct Properties;

/// The blending that a material or one of its passes asks for.
struct RenderState {
    bool blendEnabled = false;
    BlendFunc blendFunc;

    /// Knows "blend", "blendSrc" and "blendDst"; other names are ignored.
    void set(std::string_view name, std::string_view value);
    /// The factor of a name such as "SRC_ALPHA", in any case; ONE for an unknown name.
    static uint32_t _parseBlend(const std::string& name);
};

/// Programs, uniform values and blending for a sprite, read from a ".material" file.
class Material : public Ref {
public:
    struct Pass {
        /// Null without a usable "shader" block.
        RefPtr<ProgramState> programState;
        RenderState renderState;
    };
    struct Technique {
        std::string name;
        std::vector<Pass> passes;
    };
    using Loader = std::function<Material*(const std::string& file)>;

    bool init(const std::string& file) { return initWithFile(file); }

    /// The material of a file, or null. A higher layer with a richer kind of material hands in its own loader.
    static Material* load(const std::string& file);
    static void setLoader(Loader replacement);

    const std::string& getName() const { return _name; }
    const std::vector<Technique>& getTechniques() const { return _techniques; }
    /// The first one; null without any.
    const Technique* getCurrentTechnique() const { return _techniques.empty() ? nullptr : &_techniques.front(); }

    /// Sets a uniform of the first pass.
    virtual void setParamFloat(const std::string& name, float value);
    /// Hears that the sprite shows another frame.
    virtual void setParamsTexture(SpriteFrame*) {}
    /// Called for each pass in each frame in which a sprite draws with the material.
    virtual void updateUniformTime(float) {}

    /// Readies the material for one drawing and returns the state of its last pass that has one, or null. `blend`
    /// becomes the material's if it asks for one.
    ProgramState* use(float delta, BlendFunc& blend);

protected:
    /// Reads the material of a file, whose folder becomes `_folder`; paths in it are taken relative to that.
    bool initWithFile(const std::string& file);
    virtual void parsePass(Pass& pass, const Properties& passBlock);
    void parseShader(Pass& pass, const Properties& shader);
    virtual void parseSampler(ProgramState& state, const Properties& sampler);
    virtual void parseRenderState(RenderState& state, const Properties& block);
    /// The blending that counts when a sprite draws with the pass.
    virtual const RenderState& blendingOf(const Pass& pass) const;
    /// That of the first pass of the first technique, or null.
    ProgramState* _getProgramState() const;

    std::string _folder;

private:
    void parseProperties(const Properties& material);
    void parseTechnique(const Properties& technique);

    std::string _name;
    std::vector<Technique> _techniques;
    RenderState _renderState;
};

} // namespace engine

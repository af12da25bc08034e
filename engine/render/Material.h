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

    bool init(const std::string& file);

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
    virtual void readPass(const Properties& passBlock, Pass& pass);

    std::string _name;
    /// Paths in the file are relative to this.
    std::string _folder;
    std::vector<Technique> _techniques;
    RenderState _renderState;

private:
    void readTechnique(const Properties& technique);
    void readShader(const Properties& shader, Pass& pass);
};

} // namespace engine

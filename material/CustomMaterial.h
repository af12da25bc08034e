#pragma once

#include "engine/render/Material.h"
#include "material/UniformParams.h"

#include <map>
#include <tuple>

/// The material that sprites load. Beyond the engine's it has uniforms that can be read back and changed by name,
/// samplers that follow the sprite's frame, one blend function for the whole file, and a running "u_time".
/// Materials with the same shaders and defines share their uniforms.
class CustomMaterial : public engine::Material {
public:
    /// Null for a file that is missing or holds no material.
    static CustomMaterial* createWithFilename(const std::string& path);

    /// The path as the sprite was given it.
    void setMaterialPath(const std::string& path) { _materialPath = path; }

    /// These set the uniform of the first pass, marked or not.
    void setParamFloat(const std::string& name, float value) override;
    /// Gives the frame to every sampler marked "editorTexture". A shader finds its part of the sheet at
    /// u_texRectOffset + coordinate x u_texRectSize.
    void setParamsTexture(engine::SpriteFrame* frame) override;

    void updateUniformTime(float dt) override;

    const engine::BlendFunc& getBlendFunc() const { return _blending.blendFunc; }

    // For callers outside this repository.
    /// Keeps the folder of the path; shaders and pictures are looked for there.
    void setRelativePath(const std::string& path);
    const std::string& getRelativePath() const { return _folder; }
    const std::string& getMaterialPath() const { return _materialPath; }
    /// The uniforms that the file marks in "editorUniforms".
    std::vector<UniformParamFloat> getParamsFloat() const { return std::get<List<float>>(_params); }
    std::vector<UniformParamVec2> getParamsVec2() const { return std::get<List<engine::Vec2>>(_params); }
    std::vector<UniformParamVec3> getParamsVec3() const { return std::get<List<engine::Vec3>>(_params); }
    std::vector<UniformParamVec4> getParamsVec4() const { return std::get<List<engine::Vec4>>(_params); }
    std::vector<UniformParamMat4> getParamsMat4() const { return std::get<List<engine::Mat4>>(_params); }
    std::vector<UniformParamString> getParamsString() const { return std::get<List<std::string>>(_params); }
    void setParamsVec2(const std::string& name, engine::Vec2 value);
    void setParamsVec3(const std::string& name, engine::Vec3 value);
    void setParamsVec4(const std::string& name, engine::Vec4 value);
    void setParamsMat4(const std::string& name, const engine::Mat4& value);
    void setParamsString(const std::string& name, const std::string& value);
    bool useBlendFunc() const { return _blending.blendEnabled; }

protected:
    void parsePass(Pass& pass, const engine::Properties& passBlock) override;
    void parseSampler(engine::ProgramState& state, const engine::Properties& sampler) override;
    void parseRenderState(engine::RenderState& state, const engine::Properties& block) override;
    const engine::RenderState& blendingOf(const Pass&) const override { return _blending; }

private:
    template <class T>
    using List = std::vector<UniformParam<T>>;

    void _parseEditorUniform(const engine::Properties& block);
    void _parseUniformParams(engine::ProgramState* state, const engine::Properties& block);
    template <class T>
    void declareParam(engine::ProgramState& state, const std::string& name, const T& value);
    template <class T>
    void setParam(const std::string& name, const T& value);

    std::tuple<List<float>, List<engine::Vec2>, List<engine::Vec3>, List<engine::Vec4>, List<engine::Mat4>,
               List<std::string>>
        _params;
    std::vector<UniformParamTexture> _editorTextures;
    std::map<std::string, bool> _editorMarks;
    engine::RenderState _blending;
    float _time = 0;
    /// The passes' states whose programs declare "u_time".
    std::vector<engine::RefPtr<engine::ProgramState>> _timedStates;
    std::string _materialPath;
};

#pragma once

#include "engine/base/Ref.h"
#include "engine/render/GpuResource.h"

#include <string>
#include <string_view>

namespace engine {

/// A pair of GLSL ES 2.0 shaders, compiled when first drawn with; one that does not compile is reported in the log and
/// draws nothing.
///
/// Every program may use the attributes `a_position`, `a_color` and `a_texCoord`, and the uniforms `u_PMatrix`
/// (projection), `u_MVPMatrix` (projection x model-view) and `u_texture` (the texture of the draw). The two matrices
/// and a default precision need not be declared.
class Program : public Ref {
public:
    /// The cache key of the program that multiplies texture and vertex colour.
    static constexpr const char* kWorldColorTexture = "ShaderWorldColorTexture";
    /// Its vertex text, for programs with a fragment text of their own: hands on `v_color` and `v_texCoord`.
    static const char* const kStandardVertexSource;

    /// Fails for an empty text. `defines` is a list such as "GLOW;STEPS 4".
    bool init(const std::string& vertexSource, const std::string& fragmentSource, const std::string& defines = {});
    static Program* createWithFiles(const std::string& vertexFile, const std::string& fragmentFile,
                                    const std::string& defines = {});

    /// The text of a shader file. One that is cut short gives way to the file that it hides.
    static std::string readShader(const std::string& file);

    /// Whether either text declares the uniform.
    bool hasUniform(std::string_view name) const;

    const std::string& getVertexSource() const { return _vertexSource; }
    const std::string& getFragmentSource() const { return _fragmentSource; }
    GpuSlot& gpuSlot() { return _gpu; }

private:
    std::string _vertexSource;
    std::string _fragmentSource;
    GpuSlot _gpu;
};

} // namespace engine

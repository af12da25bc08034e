#pragma once

#include "engine/base/Mat4.h"
#include "engine/render/Program.h"
#include "engine/render/Texture.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

/// An engine value that a uniform follows from frame to frame.
enum class AutoBinding { Time, Delta, WindowSize, ModelViewProjection, Projection };

using UniformValue = std::variant<int, float, Vec2, Vec3, Vec4, Mat4, RefPtr<Texture>, AutoBinding>;

/// A program with values for its uniforms. They are read when the frame ends, so nodes that need different values need
/// states of their own: `create<ProgramState>(program)`.
class ProgramState : public Ref {
public:
    struct Uniform {
        std::string name;
        UniformValue value;
    };

    bool init(Program* program);

    /// The state that all users of a program share; null for no program.
    static ProgramState* shared(Program* program);
    /// The same for a program of the ProgramCache.
    static ProgramState* shared(const std::string& programKey);
    /// The same for the program of two shader files.
    static ProgramState* shared(const std::string& vertexFile, const std::string& fragmentFile,
                                const std::string& defines);

    Program* getProgram() const { return _program; }

    void setUniform(std::string_view name, UniformValue value);
    /// Binds to "time", "delta", "windowSize", "mvp" or "projection"; another text is logged and binds nothing.
    void bindUniform(std::string_view name, std::string_view engineValue);
    /// Null when it was never set.
    const UniformValue* getUniform(std::string_view name) const;
    const std::vector<Uniform>& getUniforms() const { return _uniforms; }

    /// Takes over the program and values of another state.
    void assign(const ProgramState& other);

private:
    RefPtr<Program> _program;
    std::vector<Uniform> _uniforms;
};

} // namespace engine

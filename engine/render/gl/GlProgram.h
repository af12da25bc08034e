#pragma once

#include "engine/render/Program.h"
#include "engine/render/gl/GlObject.h"

#include <string>
#include <unordered_map>

namespace engine {

/// A program compiled and linked in GL.
class GlProgram : public GlObject {
public:
    enum Attribute : GLuint { Position, Color, TexCoord };

    /// Reports a failure in the log.
    GlProgram(const std::shared_ptr<GlContextToken>& context, const Program& program);
    ~GlProgram() override;

    /// False for a program that did not build.
    bool use() const;
    /// -1 for a uniform that the program does not use.
    GLint locate(const std::string& uniform);

private:
    GLuint _name = 0;
    bool _linked = false;
    std::unordered_map<std::string, GLint> _locations;
};

} // namespace engine

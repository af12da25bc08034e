/*
 * Compiles a program's two sources, links them and hands out uniform locations. Failures throw
 * nothing: a shader that does not compile makes the link fail, the link result is kept, and use()
 * then answers false without touching the current GL program, so a caller has to check it before
 * drawing.
 */
#include "engine/render/gl/GlProgram.h"

#include "engine/base/Log.h"

namespace engine {
namespace {

constexpr GLsizei kReportLength = 2048;

void attachShader(GLuint program, GLenum type, const std::string& source) {
    const GLuint shader = glCreateShader(type);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);

    GLint compiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled) {
        char report[kReportLength] = "";
        glGetShaderInfoLog(shader, kReportLength, nullptr, report);
        log::error("A shader does not compile: %s\n%s", report, text);
    }
    glAttachShader(program, shader);
    // GL only marks an attached shader for deletion and frees it with the program, so no shader
    // name has to be kept.
    glDeleteShader(shader);
}

} // namespace

GlProgram::GlProgram(const std::shared_ptr<GlContextToken>& context, const Program& program)
    : GlObject(context), _name(glCreateProgram()) {
    attachShader(_name, GL_VERTEX_SHADER, program.getVertexSource());
    attachShader(_name, GL_FRAGMENT_SHADER, program.getFragmentSource());
    // Locations take effect at the next link, so these calls precede it. Both spellings of the
    // texture coordinate lead to attribute 2.
    glBindAttribLocation(_name, Position, "a_position");
    glBindAttribLocation(_name, Color, "a_color");
    glBindAttribLocation(_name, TexCoord, "a_texCoord");
    glBindAttribLocation(_name, TexCoord, "a_texcoord");
    glLinkProgram(_name);

    GLint linked = GL_FALSE;
    glGetProgramiv(_name, GL_LINK_STATUS, &linked);
    _linked = linked;
    if (!_linked) {
        char report[kReportLength] = "";
        glGetProgramInfoLog(_name, kReportLength, nullptr, report);
        log::error("A program does not link, so nothing is drawn with it: %s", report);
    }
}

GlProgram::~GlProgram() {
    if (hasContext())
        glDeleteProgram(_name);
}

bool GlProgram::use() const {
    if (_linked)
        glUseProgram(_name);
    return _linked;
}

GLint GlProgram::locate(const std::string& uniform) {
    const auto [entry, isNew] = _locations.try_emplace(uniform);
    // The answer is cached even when it is -1, so an unused uniform asks GL just once.
    if (isNew)
        entry->second = glGetUniformLocation(_name, uniform.c_str());
    return entry->second;
}

} // namespace engine

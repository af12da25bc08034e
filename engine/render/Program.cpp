/*
 * Completes the two shader texts of a program and keeps them until they are compiled. init() puts
 * a preamble into each: the defines, a default precision for the fragment text, then the matrices
 * that it uses undeclared. The rest is a search for whole words without any parsing, which also
 * answers hasUniform() and judges whether a shader file was cut short.
 */
#include "engine/render/Program.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

#include <algorithm>
#include <cctype>
#include <stdexcept>

namespace engine {
namespace {

constexpr const char* kFragmentPrecision = R"(#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
)";

bool isWordCharacter(char character) {
    // The cast matters because isalnum() is undefined for the negative values that a char beyond
    // ASCII can have.
    return std::isalnum(static_cast<unsigned char>(character)) || character == '_';
}

// Finds whole words only: "main" is passed over in "domain" and "main2", and the search goes on
// one character further.
size_t findWord(std::string_view text, std::string_view word, size_t from = 0) {
    for (size_t at = text.find(word, from); at != text.npos; at = text.find(word, at + 1)) {
        const size_t end = at + word.size();
        if ((at == 0 || !isWordCharacter(text[at - 1])) && (end == text.size() || !isWordCharacter(text[end])))
            return at;
    }
    return text.npos;
}

bool declaresUniform(std::string_view source, std::string_view name) {
    for (size_t at = findWord(source, "uniform"); at != source.npos; at = findWord(source, "uniform", at + 1)) {
        // The name is looked for up to the semicolon or line end. Without either the count is
        // huge, and substr() stops at the end of the text.
        if (findWord(source.substr(at, source.find_first_of(";\n", at) - at), name) != source.npos)
            return true;
    }
    return false;
}

bool looksWhole(std::string_view source) {
    return findWord(source, "main") != source.npos &&
           std::ranges::count(source, '{') <= std::ranges::count(source, '}');
}

/// The text with the preamble and the matrices that it uses undeclared put in, behind any "#version" line.
std::string complete(std::string source, std::string preamble) {
    for (const std::string matrix : {"u_PMatrix", "u_MVPMatrix"}) {
        if (findWord(source, matrix) != source.npos && !declaresUniform(source, matrix))
            preamble += "uniform mat4 " + matrix + ";\n";
    }
    // GLSL wants "#version" before all else, so the preamble goes behind that line. The matrices
    // stand last in it because a mat4 in a fragment shader needs the default precision first.
    return source.insert(source.starts_with("#version") ? source.find('\n') + 1 : 0, preamble);
}

// "GLOW;STEPS 4" gives the lines "#define GLOW" and "#define STEPS 4". Blank entries, as in
// "A;;B", give no line.
std::string defineLines(std::string_view defines) {
    std::string lines;
    while (!defines.empty()) {
        const std::string_view define = defines.substr(0, defines.find(';'));
        if (define.find_first_not_of(' ') != define.npos)
            lines.append("#define ").append(define).append("\n");
        defines.remove_prefix(std::min(defines.size(), define.size() + 1));
    }
    return lines;
}

} // namespace

const char* const Program::kStandardVertexSource = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    gl_Position = u_MVPMatrix * a_position;
    v_color = a_color;
    v_texCoord = a_texCoord;
}
)";

bool Program::init(const std::string& vertexSource, const std::string& fragmentSource, const std::string& defines) {
    if (vertexSource.empty() || fragmentSource.empty()) {
        log::error("Cannot build a program: its %s shader is empty", vertexSource.empty() ? "vertex" : "fragment");
        return false;
    }
    _vertexSource = complete(vertexSource, defineLines(defines));
    _fragmentSource = complete(fragmentSource, defineLines(defines) + kFragmentPrecision);
    _gpu.reset();
    return true;
}

Program* Program::createWithFiles(const std::string& vertexFile, const std::string& fragmentFile,
                                  const std::string& defines) {
    Program* program = create<Program>(readShader(vertexFile), readShader(fragmentFile), defines);
    if (!program)
        log::error("Its shaders were to come from %s and %s", vertexFile.c_str(), fragmentFile.c_str());
    return program;
}

std::string Program::readShader(const std::string& file) {
    const FileUtils* files = FileUtils::getInstance();
    std::string source;
    const bool isWhole = files->load(file, [&](const std::string&, const Bytes& contents) {
        // Throwing turns the contents down before they reach `source`, which so holds only a text
        // that passed.
        if (!looksWhole(asText(contents)))
            throw std::invalid_argument("the shader has no main function or ends within a block");
        source = asText(contents);
    });
    // The look is a rough one, so without a better file the compiler decides.
    return isWhole ? source : files->readText(file);
}

// Searches the completed texts, so a matrix that complete() declared counts too.
bool Program::hasUniform(std::string_view name) const {
    return declaresUniform(_vertexSource, name) || declaresUniform(_fragmentSource, name);
}

} // namespace engine

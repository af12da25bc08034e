/*
 * Uploads bytes into a GL buffer name that the object owns from construction to destruction. The
 * mesh constructor gets its name through the plain one, then fills it once as static vertex data.
 */
#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/gl/GlObject.h"

#include <span>

namespace engine {

/// A vertex or index buffer in GL.
class GlBuffer : public GlObject {
public:
    GlBuffer(const std::shared_ptr<GlContextToken>& context, GLenum target) : GlObject(context), _target(target) {
        glGenBuffers(1, &_name);
    }
    GlBuffer(const std::shared_ptr<GlContextToken>& context, const Mesh& mesh) : GlBuffer(context, GL_ARRAY_BUFFER) {
        fill(std::as_bytes(std::span(mesh.getVertices())), GL_STATIC_DRAW);
    }
    ~GlBuffer() override {
        if (hasContext())
            glDeleteBuffers(1, &_name);
    }

    void bind() const { glBindBuffer(_target, _name); }
    void fill(std::span<const std::byte> bytes, GLenum usage) {
        // glBufferData writes to whatever buffer is bound to the target, so this one is bound
        // first and stays bound afterwards.
        bind();
        glBufferData(_target, GLsizeiptr(bytes.size()), bytes.data(), usage);
    }

private:
    GLenum _target;
    GLuint _name = 0;
};

} // namespace engine

/*
 * Draws a render pass with OpenGL. execute sets up the target, projection and vertex stream
 * through beginPass, then takes the calls in order, setting scissor and stencil before it either
 * clears a mask or applies the program and draws. Quads and loose triangles read the shared stream
 * from their first vertex, while a mesh has a buffer of its own. GL objects are made on first use
 * and kept in the slots of their sources, tied to this backend's context. The members _pass,
 * _viewport and _projection hold for the pass being executed, and the helpers read them from
 * there.
 */
#include "engine/render/gl/GlBackend.h"

#include "engine/render/RenderPass.h"
#include "engine/render/gl/GlBuffer.h"
#include "engine/render/gl/GlProgram.h"
#include "engine/render/gl/GlTexture.h"

namespace engine {
namespace {

/// As many as 16-bit indices reach.
constexpr uint32_t kQuadsPerCall = 16383;
/// How far from the screen's plane things may turn without being cut.
constexpr float kDepth = 10'000;

const std::string kProjectionUniform = "u_PMatrix";
const std::string kModelViewProjectionUniform = "u_MVPMatrix";

template <typename... Cases>
struct Overloaded : Cases... {
    using Cases::operator()...;
};
template <typename... Cases>
Overloaded(Cases...) -> Overloaded<Cases...>;

// The buffer is bound first, because glVertexAttribPointer records the one bound at that moment
// and takes the pointers as byte offsets into it. For firstVertex 4 the texture coordinates start
// at 4 * 24 + 16 = 112.
void pointAttributesAt(const GlBuffer& buffer, size_t firstVertex) {
    const auto at = [&](size_t member) { return reinterpret_cast<const void*>(firstVertex * sizeof(Vertex) + member); };
    buffer.bind();
    glVertexAttribPointer(GlProgram::Position, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, x)));
    glVertexAttribPointer(GlProgram::Color, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    glVertexAttribPointer(GlProgram::TexCoord, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, u)));
}

// A call with a mask bit draws into the mask only: GL_NEVER keeps it from the colours, and the
// failed test writes the bit, or 0 if inverted. Other clipped calls pass where all required bits
// are set, so with required bits 3 a stencil of 7 passes and 1 does not. Their write mask is 0, so
// replacing on failure changes nothing.
void applyStencil(const Clip& clip) {
    if (!clip.maskBit && !clip.requiredBits)
        return glDisable(GL_STENCIL_TEST);
    glEnable(GL_STENCIL_TEST);
    glStencilMask(clip.maskBit);
    if (clip.maskBit)
        glStencilFunc(GL_NEVER, clip.inverted ? 0 : clip.maskBit, clip.maskBit);
    else
        glStencilFunc(GL_EQUAL, clip.requiredBits, clip.requiredBits);
    glStencilOp(GL_REPLACE, GL_KEEP, GL_KEEP);
}

class GlBackend final : public RenderBackend {
public:
    GlBackend();

    void execute(const RenderPass& pass, const Viewport& viewport) override;
    Image readPixels(const Viewport& viewport) override;

private:
    /// The GL object of a texture, program or mesh, made if this backend has none yet.
    template <typename Object, typename Source>
    Object& objectOf(Source& source) {
        GpuSlot& slot = source.gpuSlot();
        // The cast gives null for an empty slot as well as for another kind of object; both are
        // replaced, as is an object of another context.
        auto* object = dynamic_cast<Object*>(slot.get());
        if (!object || !object->belongsTo(_context))
            slot.reset(object = new Object(_context, source));
        return *object;
    }

    void beginPass(const RenderPass& pass, const Viewport& viewport);
    void applyScissor(const Clip& clip) const;
    void bindTexture(Texture& texture, int unit);
    bool applyProgram(const DrawCall& call);
    void applyBinding(GLint location, AutoBinding binding, const Mat4& modelViewProjection) const;
    void draw(const DrawCall& call);

    // Declared first, so that it outlives the buffers.
    std::shared_ptr<GlContextToken> _context = std::make_shared<GlContextToken>();
    GlBuffer _stream{_context, GL_ARRAY_BUFFER};
    GlBuffer _quadIndices{_context, GL_ELEMENT_ARRAY_BUFFER};
    RefPtr<ProgramState> _standardState = ProgramState::shared(Program::kWorldColorTexture);
    GLint _windowFramebuffer = 0;

    const RenderPass* _pass = nullptr;
    Viewport _viewport;
    Mat4 _projection;
};

GlBackend::GlBackend() {
    // The window's framebuffer need not be 0, so the one bound now is taken for it; it must be
    // bound when the backend is made.
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &_windowFramebuffer);
    std::vector<uint16_t> indices;
    for (uint32_t quad = 0; quad < kQuadsPerCall; ++quad) {
        // The last quad reaches 4 * 16382 + 3 = 65531, which still fits uint16_t.
        for (const uint32_t corner : {0, 1, 2, 3, 2, 1})
            indices.push_back(uint16_t(4 * quad + corner));
    }
    _quadIndices.fill(std::as_bytes(std::span(indices)), GL_STATIC_DRAW);
}

void GlBackend::execute(const RenderPass& pass, const Viewport& viewport) {
    beginPass(pass, viewport);
    for (const DrawCall& call : pass.calls) {
        applyScissor(call.clip);
        applyStencil(call.clip);
        if (call.kind == DrawCall::Kind::ClearMask) {
            // glClear keeps to the stencil write mask set by applyStencil, so the bits of other
            // masks survive. A plain mask starts at 0 and its shapes set the bit; an inverted one
            // starts set and its shapes clear it.
            glClearStencil(call.clip.inverted ? call.clip.maskBit : 0);
            glClear(GL_STENCIL_BUFFER_BIT);
        } else if (applyProgram(call)) {
            draw(call);
        }
    }
    // beginPass binds a framebuffer only for a target, so the next window pass and readPixels rely
    // on this.
    glBindFramebuffer(GL_FRAMEBUFFER, _windowFramebuffer);
    // What the driver refused, a blend factor from a broken file for one, must not pile up.
    glGetError();
}

void GlBackend::beginPass(const RenderPass& pass, const Viewport& viewport) {
    _pass = &pass;
    _viewport = viewport;
    _projection = Mat4::orthographic(0, pass.size.width, 0, pass.size.height, -kDepth, kDepth);
    if (pass.target) {
        objectOf<GlTexture>(*pass.target).bindAsTarget(*pass.target);
        _viewport = {0, 0, pass.target->getPixelsWide(), pass.target->getPixelsHigh()};
    }
    glViewport(_viewport.x, _viewport.y, _viewport.width, _viewport.height);

    // Clearing obeys the scissor and the colour mask, so what an earlier pass left of them is
    // lifted first.
    glDisable(GL_SCISSOR_TEST);
    glColorMask(true, true, true, true);
    if (const auto& color = pass.clearColor) {
        glClearColor(color->r, color->g, color->b, color->a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    // The window stays opaque, or a compositor would let the desktop shine through.
    glColorMask(true, true, true, pass.target != nullptr);

    glEnable(GL_BLEND);
    for (const GLuint attribute : {GlProgram::Position, GlProgram::Color, GlProgram::TexCoord})
        glEnableVertexAttribArray(attribute);
    _quadIndices.bind();
    _stream.fill(std::as_bytes(pass.vertices), GL_STREAM_DRAW);
}

void GlBackend::applyScissor(const Clip& clip) const {
    if (!clip.box)
        return glDisable(GL_SCISSOR_TEST);
    const auto column = [&](float x) {
        return _viewport.x + GLint(std::lround(x * _viewport.width / _pass->size.width));
    };
    const auto row = [&](float y) {
        return _viewport.y + GLint(std::lround(y * _viewport.height / _pass->size.height));
    };
    const Rect& box = *clip.box;
    glEnable(GL_SCISSOR_TEST);
    // The edges are rounded, not the width, so neighbouring boxes meet without gap or overlap.
    // With a viewport 200 wide at x 0 for a pass of 300, a box from 100 to 200 goes from column 67
    // to 133.
    glScissor(column(box.minX()), row(box.minY()), column(box.maxX()) - column(box.minX()),
              row(box.maxY()) - row(box.minY()));
}

void GlBackend::bindTexture(Texture& texture, int unit) {
    glActiveTexture(GL_TEXTURE0 + unit);
    objectOf<GlTexture>(texture).bind(texture);
}

bool GlBackend::applyProgram(const DrawCall& call) {
    const ProgramState& state = call.programState ? *call.programState : *_standardState;
    GlProgram& program = objectOf<GlProgram>(*state.getProgram());
    if (!program.use())
        return false;

    // Streamed vertices need only the projection; a mesh keeps its own coordinates and brings its
    // transform.
    const Mat4 modelViewProjection = call.mesh ? _projection * call.meshTransform : _projection;
    glUniformMatrix4fv(program.locate(kProjectionUniform), 1, GL_FALSE, _projection.m);
    glUniformMatrix4fv(program.locate(kModelViewProjectionUniform), 1, GL_FALSE, modelViewProjection.m);

    // Unit 0, which a sampler reads unless it is told otherwise, has the draw's own texture.
    int lastUnit = 0;
    for (const ProgramState::Uniform& uniform : state.getUniforms()) {
        const GLint location = program.locate(uniform.name);
        std::visit(Overloaded{
                       [&](int value) { glUniform1i(location, value); },
                       [&](float value) { glUniform1f(location, value); },
                       [&](const Vec2& value) { glUniform2f(location, value.x, value.y); },
                       [&](const Vec3& value) { glUniform3f(location, value.x, value.y, value.z); },
                       [&](const Vec4& value) { glUniform4f(location, value.x, value.y, value.z, value.w); },
                       [&](const Mat4& value) { glUniformMatrix4fv(location, 1, GL_FALSE, value.m); },
                       [&](const RefPtr<Texture>& texture) {
                           // Textures among the uniforms take units 1, 2 and so on in their order;
                           // a null one reads the draw's texture at unit 0.
                           if (texture)
                               bindTexture(*texture, ++lastUnit);
                           glUniform1i(location, texture ? lastUnit : 0);
                       },
                       [&](AutoBinding binding) { applyBinding(location, binding, modelViewProjection); },
                   },
                   uniform.value);
    }
    // Each call that is drawn must carry a texture; plain colour has Texture::white() for that.
    bindTexture(*call.texture, 0);
    return true;
}

void GlBackend::applyBinding(GLint location, AutoBinding binding, const Mat4& modelViewProjection) const {
    switch (binding) {
    case AutoBinding::Time: return glUniform1f(location, _pass->time);
    case AutoBinding::Delta: return glUniform1f(location, _pass->delta);
    case AutoBinding::WindowSize: return glUniform2f(location, _pass->size.width, _pass->size.height);
    case AutoBinding::ModelViewProjection: return glUniformMatrix4fv(location, 1, GL_FALSE, modelViewProjection.m);
    case AutoBinding::Projection: return glUniformMatrix4fv(location, 1, GL_FALSE, _projection.m);
    }
}

void GlBackend::draw(const DrawCall& call) {
    glBlendFunc(call.blend.src, call.blend.dst);
    if (call.mesh) {
        pointAttributesAt(objectOf<GlBuffer>(*call.mesh), 0);
        glDrawArrays(GL_TRIANGLES, 0, GLsizei(call.mesh->getVertices().size()));
    } else if (call.kind == DrawCall::Kind::Triangles) {
        pointAttributesAt(_stream, call.firstVertex);
        glDrawArrays(GL_TRIANGLES, 0, GLsizei(call.vertexCount));
    } else {
        // The indices start at 0 in each batch, so the attribute pointers move on instead. 20000
        // quads go as 16383 and 3617, the second batch from vertex 65532 of the call.
        for (uint32_t done = 0, quads = call.vertexCount / 4; done < quads; done += kQuadsPerCall) {
            pointAttributesAt(_stream, call.firstVertex + 4 * done);
            glDrawElements(GL_TRIANGLES, GLsizei(6 * std::min(kQuadsPerCall, quads - done)), GL_UNSIGNED_SHORT,
                           nullptr);
        }
    }
}

Image GlBackend::readPixels(const Viewport& viewport) {
    Image image(viewport.width, viewport.height);
    glReadPixels(viewport.x, viewport.y, viewport.width, viewport.height, GL_RGBA, GL_UNSIGNED_BYTE,
                 image.pixels().data());
    // GL hands over the bottom row first, while row 0 of an image is its top.
    image.flipVertically();
    return image;
}

} // namespace

// The constructor calls GL, so a context must be current here.
std::unique_ptr<RenderBackend> makeGlBackend() {
    return std::make_unique<GlBackend>();
}

} // namespace engine

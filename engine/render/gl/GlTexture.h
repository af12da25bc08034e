#pragma once

#include "engine/render/Texture.h"
#include "engine/render/gl/GlObject.h"

#include <optional>

namespace engine {

/// A texture in GL, with a framebuffer once it has been drawn into.
class GlTexture : public GlObject {
public:
    GlTexture(const std::shared_ptr<GlContextToken>& context, Texture& texture);
    ~GlTexture() override;

    /// Binds to the active unit and catches up with the texture's parameters.
    void bind(const Texture& texture);
    void bindAsTarget(const Texture& texture);

private:
    GLuint _name = 0;
    GLuint _framebuffer = 0;
    GLuint _stencil = 0;
    /// Plain ES 2.0 draws black where it is asked to repeat or mipmap sides that are no powers of two.
    bool _restricted = false;
    bool _mipmaps = false;
    std::optional<TexParams> _params;
};

} // namespace engine

/*
 * Uploads a texture's image on construction and brings the GL state up to date on each bind. The
 * driver's limits are settled first and narrow what later binds may ask for. Drawing into the
 * texture goes through a framebuffer made on first use, and marks the mipmaps stale so that the
 * next bind can rebuild them.
 */
#include "engine/render/gl/GlTexture.h"

#include "engine/base/Log.h"

#include <bit>

namespace engine {
namespace {

bool driverTakesAnySize() {
    const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    return extensions && std::string_view(extensions).find("GL_OES_texture_npot") != std::string_view::npos;
}

bool driverTakes(const Image& image) {
    static const int largestSide = [] {
        GLint side = 0;
        glGetIntegerv(GL_MAX_TEXTURE_SIZE, &side);
        return side;
    }();
    return std::max(image.getWidth(), image.getHeight()) <= largestSide;
}

} // namespace

GlTexture::GlTexture(const std::shared_ptr<GlContextToken>& context, Texture& texture) : GlObject(context) {
    static const bool anySize = driverTakesAnySize();
    const Image finer = texture.takeFinerImage();
    // The finer image is used only if it exists and its longer side fits: with a limit of 4096,
    // one of 8192 by 1024 gives way to the ordinary image.
    const Image& image = !finer.empty() && driverTakes(finer) ? finer : texture.getImage();
    const auto isPowerOfTwo = [](unsigned side) { return std::has_single_bit(side); };
    _restricted = !anySize && !(isPowerOfTwo(image.getWidth()) && isPowerOfTwo(image.getHeight()));

    glGenTextures(1, &_name);
    glBindTexture(GL_TEXTURE_2D, _name);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, image.getWidth(), image.getHeight(), 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 image.pixels().data());
}

GlTexture::~GlTexture() {
    if (!hasContext())
        return;
    glDeleteFramebuffers(1, &_framebuffer);
    glDeleteRenderbuffers(1, &_stencil);
    glDeleteTextures(1, &_name);
}

void GlTexture::bind(const Texture& texture) {
    glBindTexture(GL_TEXTURE_2D, _name);
    if (texture.hasMipmaps() && !_mipmaps && !_restricted) {
        glGenerateMipmap(GL_TEXTURE_2D);
        _mipmaps = true;
    }

    TexParams params = texture.getTexParameters();
    // Without mip levels a mipmapping filter would leave the texture incomplete, and it would
    // sample as black. On a driver without the extension, a 300 by 256 image ends up with clamped
    // edges and a linear or nearest filter.
    if (!_mipmaps && params.minFilter != TexParams::kNearest)
        params.minFilter = TexParams::kLinear;
    if (_restricted)
        params.wrapS = params.wrapT = TexParams::kClampToEdge;
    // _params holds what GL was last told; being empty at first, it lets the first bind send
    // everything.
    if (params == _params)
        return;
    _params = params;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GLint(params.minFilter));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GLint(params.magFilter));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GLint(params.wrapS));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GLint(params.wrapT));
}

void GlTexture::bindAsTarget(const Texture& texture) {
    _mipmaps = false;
    if (_framebuffer)
        return glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);

    glGenRenderbuffers(1, &_stencil);
    glBindRenderbuffer(GL_RENDERBUFFER, _stencil);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_STENCIL_INDEX8, texture.getPixelsWide(), texture.getPixelsHigh());
    glGenFramebuffers(1, &_framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _name, 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, _stencil);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        log::warn("The driver refuses a stencil buffer off-screen: masks will not clip there");
        // Without the stencil buffer the colour attachment remains, so drawing can go on.
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_STENCIL_ATTACHMENT, GL_RENDERBUFFER, 0);
    }
}

} // namespace engine

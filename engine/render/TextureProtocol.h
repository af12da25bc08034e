#pragma once

#include "engine/render/BlendFunc.h"

namespace engine {

class Texture;

/// A node that shows one texture.
class TextureProtocol : public BlendProtocol {
public:
    virtual void setTexture(Texture* texture) = 0;
    virtual Texture* getTexture() const = 0;
};

} // namespace engine

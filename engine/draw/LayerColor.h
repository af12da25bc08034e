#pragma once

#include "engine/render/BlendFunc.h"
#include "engine/render/Vertex.h"
#include "engine/scene/Layer.h"

namespace engine {

/// A layer filled with its colour at its opacity.
class LayerColor : public Layer, public BlendProtocol {
public:
    static LayerColor* create() { return engine::create<LayerColor>(); }
    static LayerColor* create(Color4B color) { return engine::create<LayerColor>(color); }

    /// Transparent black, as large as the window.
    bool init() override;
    bool init(Color4B color);
    bool init(Color4B color, float width, float height);

    void setBlendFunc(const BlendFunc& blendFunc) override { _blendFunc = blendFunc; }
    const BlendFunc& getBlendFunc() const override { return _blendFunc; }

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

protected:
    /// Gives the corners their colours.
    virtual void paint(Quad& quad, bool premultiply) const;

private:
    BlendFunc _blendFunc = BlendFunc::kPlain;
};

} // namespace engine

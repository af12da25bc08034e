#pragma once

#include "engine/draw/Sprite.h"

#include <array>

namespace engine {

/// A picture stretched to the content size while its corners keep theirs. With all insets 0 the borders are a third of
/// the picture each. It has the size of its frame until it is given a preferred size.
class NineSliceSprite : public Sprite {
public:
    static NineSliceSprite* create() { return engine::create<NineSliceSprite>(); }
    static NineSliceSprite* create(SpriteFrame* frame) { return engine::create<NineSliceSprite>(frame); }

    using Sprite::setSpriteFrame;

    /// Never null: a name that no sheet holds gives an empty sprite.
    static NineSliceSprite* createWithSpriteFrameName(const std::string& name);

    void setSpriteFrame(SpriteFrame* frame) override;

    /// The same as setContentSize.
    void setPreferredSize(const Size& size) { setContentSize(size); }
    Size getPreferredSize() const { return getContentSize(); }
    /// That of the frame.
    Size getOriginalSize() const;

    void setInsetLeft(float points) { _insetLeft = points; }
    void setInsetTop(float points) { _insetTop = points; }
    void setInsetRight(float points) { _insetRight = points; }
    void setInsetBottom(float points) { _insetBottom = points; }
    float getInsetLeft() const { return _insetLeft; }
    float getInsetTop() const { return _insetTop; }
    float getInsetRight() const { return _insetRight; }
    float getInsetBottom() const { return _insetBottom; }

    /// Off, the picture is stretched as a whole.
    void setSlicingEnabled(bool enabled) { _slicing = enabled; }

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

private:
    std::array<Quad, 9> slices() const;

    float _insetLeft = 0;
    float _insetTop = 0;
    float _insetRight = 0;
    float _insetBottom = 0;
    bool _slicing = true;
};

} // namespace engine

#pragma once

#include "engine/render/SpriteFrame.h"
#include "engine/render/TextureProtocol.h"
#include "engine/scene/Node.h"

#include <string>

namespace engine {

class Material;
class Program;
struct DrawState;

/// A picture, anchored at its centre and as large as its untrimmed frame.
class Sprite : public Node, public TextureProtocol {
public:
    static Sprite* create() { return engine::create<Sprite>(); }
    static Sprite* create(SpriteFrame* frame) { return engine::create<Sprite>(frame); }
    static Sprite* create(const std::string& pictureFile) { return engine::create<Sprite>(pictureFile); }

    Sprite();
    ~Sprite() override;

    /// Empty.
    bool init() override;
    /// Empty for a null frame.
    bool init(SpriteFrame* frame);
    bool init(Texture* texture);
    bool init(Texture* texture, const Rect& rect);
    /// Fails when the file gives no image.
    bool init(const std::string& pictureFile);
    /// Never null: a name that no sheet holds gives an empty sprite.
    static Sprite* createWithSpriteFrameName(const std::string& name);

    /// Null changes nothing.
    virtual void setSpriteFrame(SpriteFrame* frame);
    /// A missing name is logged and changes nothing.
    virtual void setSpriteFrame(const std::string& name);
    /// Null for an empty sprite.
    SpriteFrame* getSpriteFrame() const { return _frame; }

    /// Shows the whole texture; null empties the sprite.
    void setTexture(Texture* texture) override;
    void setTexture(const std::string& pictureFile);
    Texture* getTexture() const override { return _texture; }
    /// Shows this part of the texture, untrimmed and turned as before, and takes its size.
    void setTextureRect(const Rect& rect);
    Rect getTextureRect() const;

    void setFlippedX(bool flipped);
    void setFlippedY(bool flipped);
    bool isFlippedX() const { return _flippedX; }
    bool isFlippedY() const { return _flippedY; }

    void setBlendFunc(const BlendFunc& blendFunc) override { _blendFunc = blendFunc; }
    const BlendFunc& getBlendFunc() const override { return _blendFunc; }
    void setOpacityModifyRGB(bool modify) override;
    bool isOpacityModifyRGB() const override { return _opacityModifyRGB; }

    /// Draws with the shared state of a program; null goes back to the standard one.
    void setProgram(Program* program);

    /// A path that names no file takes the material away.
    void setCustomMaterial(const std::string& path);
    void setCustomMaterial(Material* material);
    Material* getCustomMaterial() const;
    void setMaterialEnable(bool enabled) { _materialEnabled = enabled; }
    bool getMaterialEnable() const { return _materialEnabled; }

    /// Where the trimmed picture lies in the node's space, and what it shows there; both with the flips applied.
    Rect getPictureBox() const;
    TexCorners getTexCorners() const;

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

protected:
    void updateColor() override;
    Color4B getVertexColor() const { return _quad.topLeft.color; }
    /// The program state and blending of this frame, the material's where one is enabled.
    DrawState prepareDrawState(const Renderer& renderer);

private:
    void updateQuad();

    Quad _quad;
    /// That of the frame.
    Texture* _texture = nullptr;
    BlendFunc _blendFunc;
    bool _materialEnabled = false;
    bool _opacityModifyRGB = true;
    bool _flippedX = false;
    bool _flippedY = false;
    RefPtr<SpriteFrame> _frame;
    RefPtr<Material> _material;
};

} // namespace engine

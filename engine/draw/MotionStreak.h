#pragma once

#include "engine/render/Texture.h"
#include "engine/render/TextureProtocol.h"
#include "engine/scene/Node.h"

#include <vector>

namespace engine {

/// A fading ribbon that the node leaves behind in its parent as it moves.
class MotionStreak : public Node, public TextureProtocol {
public:
    using Node::init;
    using Node::setPosition;

    /// A negative minimum segment means a fifth of the stroke.
    bool init(float fadeSeconds, float minSegment, float stroke, Color3B color, Texture* texture);
    bool init(float fadeSeconds, float minSegment, float stroke, Color3B color, const std::string& textureFile);

    void setPosition(float x, float y) override;
    size_t getPointCount() const { return _points.size(); }
    /// Drops all points.
    virtual void reset();

    void setTexture(Texture* texture) override { _texture = texture; }
    Texture* getTexture() const override { return _texture; }
    void setBlendFunc(const BlendFunc& blendFunc) override { _blendFunc = blendFunc; }
    const BlendFunc& getBlendFunc() const override { return _blendFunc; }

    /// Unless idle: agePoints, appendHead, rebuildRibbon.
    void update(float dt) override;
    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

protected:
    void agePoints(float dt);
    void appendHead();
    void rebuildRibbon();
    /// A streak is idle until it is moved.
    bool isIdle() const { return _idle; }
    void becomeIdle() { _idle = true; }

private:
    struct Point {
        Vec2 position;
        /// From 1 down to 0.
        float life = 1;
    };

    bool _idle = true;
    float _fadeSpeed = 1;
    float _minSegment = 0;
    float _stroke = 0;
    size_t _maxPoints = 0;
    std::vector<Point> _points;
    std::vector<Quad> _ribbon;
    RefPtr<Texture> _texture;
    BlendFunc _blendFunc;
};

} // namespace engine

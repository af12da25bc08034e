#pragma once

#include "engine/base/Geometry.h"

#include <string>
#include <vector>

/// A moment of a baked animation.
struct KivBakeNodeFrame {
    std::string animationName;
    float time = 0;
    bool loop = false;
};

// What timelines and loaders need of node kinds that they do not know by class.
namespace engine {
class Texture;
}

namespace nimbrel {

/// Follows "polygonVerts" tracks.
class PolygonTarget {
public:
    virtual ~PolygonTarget() = default;

    /// Works out by itself whether the outline is closed and which way it winds.
    virtual void setPolygonVerts(const std::vector<engine::Vec2>& points) = 0;
    virtual void setPolygonVerts(const std::vector<engine::Vec2>& points, bool closed, bool clockwise) = 0;
};

/// Follows "bakeAnimation" tracks and takes the properties of `KivBakeNodeLoader`.
class BakedAnimationTarget {
public:
    virtual ~BakedAnimationTarget() = default;

    virtual void setTexture(engine::Texture* texture) = 0;
    virtual void setBakeDataFile(const std::string& file) = 0;
    /// Shows an animation at a time.
    virtual void setBakeFrame(const KivBakeNodeFrame& frame) = 0;
    virtual bool playAnimation(const std::string& name, bool loop, float speed) = 0;
};

} // namespace nimbrel

#pragma once

#include "engine/draw/ClippingNode.h"
#include "nimbrel/timeline/TrackTargets.h"

#include <string>
#include <vector>

namespace engine {
class DrawNode;
class Mesh;
} // namespace engine

/// Shows its children only inside a polygon, or only outside if inverted. Fewer than three points enclose nothing.
class PolygonClippingNode : public engine::ClippingNode, public nimbrel::PolygonTarget {
public:
    static PolygonClippingNode* create() { return engine::create<PolygonClippingNode>(); }
    static PolygonClippingNode* createWithData(const std::vector<engine::Vec2>& verts, bool closed, bool clockwise);
    static PolygonClippingNode* createWithFile(const std::string& path);

    /// Finds out by itself whether the list is closed and which way it runs.
    void setPolygonVerts(const std::vector<engine::Vec2>& verts) override;
    /// A closed list repeats its first point at the end.
    void setPolygonVerts(const std::vector<engine::Vec2>& verts, bool closed, bool clockwise) override;
    /// JSON with the members "verts", "close" and "clockwise".
    void setPolygonFile(const std::string& path);
    const std::string& getPolygonFile() const { return _polygonFile; }

    /// Outlines the list last given to setPolygonVerts.
    void setDebugVertsEnabled(bool enabled);
    bool getDebugVertsEnabled() const { return _debugVertsEnabled; }

protected:
    void drawMask(engine::Renderer& renderer, const engine::Mat4& transform, uint32_t flags) override;

private:
    void setPolygon(std::vector<engine::Vec2> points, bool closed, bool clockwise);
    void updateDebugOutline();

    std::string _polygonFile;
    std::vector<engine::Vec2> _polygonVerts;
    engine::RefPtr<engine::Mesh> _triangles;
    bool _debugVertsEnabled = false;
    engine::RefPtr<engine::DrawNode> _debugOutline;
};

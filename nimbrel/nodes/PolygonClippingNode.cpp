/*
 * Turns a polygon, given as a list or as a JSON file, into a triangle mesh that serves as the
 * clipping mask. Both ways end in setPolygon, which brings the points into the open,
 * counter-clockwise form that triangulate expects. The debug outline is a child node, drawn from
 * the list as it was given and not from the triangles.
 */
#include "nimbrel/nodes/PolygonClippingNode.h"

#include "engine/base/Log.h"
#include "engine/draw/DrawNode.h"
#include "engine/files/JsonFile.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "nimbrel/nodes/Triangulation.h"

using namespace engine;

namespace {

constexpr int kDebugOutlineZ = 9999;
constexpr Color4F kDebugOutlineColor{1, 0, 0, 1};

// Takes all or nothing: one wrong member or one point without two numbers rejects the whole
// polygon.
std::optional<std::vector<Vec2>> readPoints(const Json& polygon) {
    if (!polygon["verts"].isArray() || !polygon["close"].isBool() || !polygon["clockwise"].isBool())
        return std::nullopt;
    std::vector<Vec2> points;
    for (const Json& point : polygon["verts"].asArray()) {
        if (!point[0].isNumber() || !point[1].isNumber())
            return std::nullopt;
        points.emplace_back(point[0].asFloat(), point[1].asFloat());
    }
    return points;
}

} // namespace

PolygonClippingNode* PolygonClippingNode::createWithData(const std::vector<Vec2>& verts, bool closed, bool clockwise) {
    PolygonClippingNode* node = create();
    node->setPolygonVerts(verts, closed, clockwise);
    return node;
}

PolygonClippingNode* PolygonClippingNode::createWithFile(const std::string& path) {
    PolygonClippingNode* node = create();
    node->setPolygonFile(path);
    return node;
}

void PolygonClippingNode::setPolygonVerts(const std::vector<Vec2>& verts) {
    // The list A, B, C, A is closed, while two equal points are not, as they are too few for a
    // polygon. The repeated point is left out when the direction is measured.
    const bool closed = verts.size() > 2 && verts.front() == verts.back();
    setPolygonVerts(verts, closed, nimbrel::isClockwise(std::span(verts).first(verts.size() - (closed ? 1 : 0))));
}

void PolygonClippingNode::setPolygonVerts(const std::vector<Vec2>& verts, bool closed, bool clockwise) {
    // A list given directly replaces the file, so getPolygonFile must not go on naming it.
    _polygonFile.clear();
    _polygonVerts = verts;
    setPolygon(verts, closed, clockwise);
    updateDebugOutline();
}

void PolygonClippingNode::setPolygonFile(const std::string& path) {
    _polygonFile = path;
    // A file that cannot be read becomes an empty value, which fails the checks in readPoints and
    // leaves the node with an empty polygon instead of the previous one.
    const Json polygon = readJson(path).value_or(Json());
    const std::optional<std::vector<Vec2>> points = readPoints(polygon);
    // An empty path clears the polygon without a warning.
    if (!points && !path.empty())
        log::warn("The polygon file %s needs \"verts\" (pairs of numbers), \"close\" and \"clockwise\"", path.c_str());
    setPolygon(points.value_or(std::vector<Vec2>()), polygon["close"].asBool(), polygon["clockwise"].asBool());
}

// Takes its own copy of the points, as it changes them. The clockwise closed list A, B, C, D, A
// first loses its last point and is then reversed to D, C, B, A.
void PolygonClippingNode::setPolygon(std::vector<Vec2> points, bool closed, bool clockwise) {
    if (closed && !points.empty())
        points.pop_back();
    if (clockwise)
        std::ranges::reverse(points);
    std::vector<Vertex> vertices;
    for (const Vec2 point : nimbrel::triangulate(std::move(points)))
        vertices.push_back({point.x, point.y});
    // The mesh is replaced even when there are no triangles, so the old shape does not linger.
    _triangles = engine::create<Mesh>(std::move(vertices));
}

void PolygonClippingNode::drawMask(Renderer& renderer, const Mat4& transform, uint32_t) {
    // Until a polygon has been set there is no mesh, and the mask stays empty.
    if (_triangles)
        renderer.addMesh({Texture::white()}, *_triangles, transform);
}

void PolygonClippingNode::setDebugVertsEnabled(bool enabled) {
    _debugVertsEnabled = enabled;
    updateDebugOutline();
}

void PolygonClippingNode::updateDebugOutline() {
    if (!_debugVertsEnabled || _polygonVerts.empty()) {
        // The parent holds the outline too, so it has to be taken out of the children before the
        // pointer is cleared.
        if (_debugOutline)
            _debugOutline->removeFromParent();
        _debugOutline = nullptr;
        return;
    }
    if (!_debugOutline) {
        _debugOutline = DrawNode::create();
        addChild(_debugOutline, kDebugOutlineZ);
    }
    _debugOutline->clear();
    _debugOutline->drawPoly(_polygonVerts, true, kDebugOutlineColor);
}

/*
 * Reads a shape from a triangle file and covers it with a repeated sprite frame. The points and
 * the tile arrive separately and in either order; each change calls rebuildMesh, which yields a
 * mesh only once there is a tile with a size. Texture coordinates in the mesh count tiles, and the
 * fragment shader turns them into a place within the sheet. Drawing uses a program state of the
 * node's own, refilled each time from the shared one.
 */
#include "nimbrel/nodes/TiledPolygonSprite.h"

#include "engine/files/FileUtils.h"
#include "engine/render/Mesh.h"
#include "engine/render/ProgramCache.h"
#include "engine/render/ProgramState.h"
#include "engine/render/Renderer.h"
#include "nimbrel/schema/triangle_info.pb.h"

using namespace engine;

namespace {

constexpr const char* kTileVertexSource = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
uniform mat4 u_modelview;
varying vec2 v_texCoord;

void main() {
    gl_Position = u_PMatrix * u_modelview * a_position;
    v_texCoord = a_texCoord;
}
)";

// The shader wraps by itself, since the tile may be a part of a sheet.
constexpr const char* kTileFragmentSource = R"(
uniform sampler2D u_tex_r;
uniform vec2 u_texRectOffset;
uniform vec2 u_texRectSize;
varying vec2 v_texCoord;

void main() {
    gl_FragColor = vec4(texture2D(u_tex_r, fract(v_texCoord) * u_texRectSize + u_texRectOffset).rgb, 1.0);
}
)";

// Made at the first call and never deleted, so the shared state lives until the program ends.
ProgramState* tileState() {
    static const auto* state = new RefPtr<ProgramState>(ProgramState::shared(
        ProgramCache::getInstance()->getOrAdd("tiledPolygon", kTileVertexSource, kTileFragmentSource)));
    return *state;
}

// Checks that the indices form whole triangles and name existing points, since pointOf does no
// range check of its own. Coordinates come in pairs, so 8 of them make 4 points with the indices 0
// to 3.
bool isSound(const PrototTriangle::TriangleInfo& shape) {
    const int pointCount = shape.vertexcoords_size() / 2;
    return shape.vertexindex_size() % 3 == 0 &&
           std::ranges::all_of(shape.vertexindex(), [&](int index) { return index >= 0 && index < pointCount; });
}

Vec2 pointOf(const PrototTriangle::TriangleInfo& shape, int index) {
    return {shape.vertexcoords(2 * index), shape.vertexcoords(2 * index + 1)};
}

} // namespace

void TiledPolygonSprite::setPbvertsFile(const std::string& path) {
    if (path == _pbvertsFile)
        return;
    _pbvertsFile = path;

    PrototTriangle::TriangleInfo shape;
    bool parses = true;
    FileUtils::getInstance()->load(path, [&](const std::string&, const Bytes& contents) {
        parses = !contents.empty() && shape.ParseFromArray(contents.data(), int(contents.size()));
        if (parses && isSound(shape))
            return;
        // Removes whatever was read before the fault was found. After a broken triangle `parses`
        // stays true, so the empty shape replaces the old one; after a failed parse the old one is
        // kept.
        shape.Clear();
        throw std::invalid_argument(parses ? "it has a broken triangle or names a point that it lacks"
                                           : "the triangle file is empty or does not parse");
    });
    if (!parses)
        return; // The node keeps the shape that it had.

    _points.clear();
    // Writes the indices out as points: 0, 1, 2, 0, 2, 3 turns four points into six, three for
    // each triangle.
    for (const int index : shape.vertexindex())
        _points.push_back(pointOf(shape, index));
    for (int i = 0; i < shape.vertexcoords_size() / 2; ++i) {
        const Vec2 point = pointOf(shape, i);
        // Takes the smallest x and the largest y, as y grows upwards: (10, 40) and (30, 90) give
        // (10, 90). The first point overwrites the value left by the previous shape.
        _topLeft = i == 0 ? point : Vec2(std::min(_topLeft.x, point.x), std::max(_topLeft.y, point.y));
    }
    rebuildMesh();
}

void TiledPolygonSprite::setSpriteFrame(SpriteFrame* frame) {
    // The size of a tile says nothing about that of the node.
    const Size size = getContentSize();
    Sprite::setSpriteFrame(frame);
    setContentSize(size);

    if (frame && (!_tile || _tile->getTexture() != frame->getTexture())) {
        _tile = frame;
        rebuildMesh();
    }
}

void TiledPolygonSprite::rebuildMesh() {
    // Dropped first, so that without a usable tile nothing is drawn. The size check also keeps the
    // divisions below from dividing by zero.
    _mesh = nullptr;
    const Size tileSize = _tile ? _tile->getOriginalSize() : Size();
    if (tileSize.width <= 0 || tileSize.height <= 0)
        return;
    std::vector<Vertex> vertices;
    for (const Vec2 point : _points) {
        // With the top left at (10, 90) and a tile of 50 x 20, the point (85, 60) gets u = 75 / 50
        // = 1.5 and v = 30 / 20 = 1.5, the middle of the second tile both ways. The subtraction
        // for v is turned round because v grows downwards.
        vertices.push_back({.x = point.x,
                            .y = point.y,
                            .u = (point.x - _topLeft.x) / tileSize.width,
                            .v = (_topLeft.y - point.y) / tileSize.height});
    }
    _mesh = engine::create<Mesh>(std::move(vertices));
}

void TiledPolygonSprite::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    if (!_mesh)
        return;
    DrawState state = prepareDrawState(renderer);
    // A program state set on the sprite takes precedence over the built-in tile program.
    const ProgramState& shared = state.programState ? *state.programState : *tileState();
    if (!_ownState || _ownState->getProgram() != shared.getProgram())
        _ownState = engine::create<ProgramState>(shared.getProgram());
    // Copies the shared values on each draw, so later changes to them come through. It has to
    // precede the uniforms below, or it could overwrite them.
    _ownState->assign(shared);

    // A mesh is built only when there is a tile, so _tile is not null here.
    const TexCorners texRect = _tile->getTexture()->cornersOf(_tile->getRectInPixels());
    _ownState->setUniform("u_modelview", transform);
    _ownState->setUniform("u_texRectOffset", texRect.topLeft);
    _ownState->setUniform("u_texRectSize", texRect.bottomRight - texRect.topLeft);
    state.programState = _ownState;
    renderer.addMesh(state, *_mesh, transform);
}

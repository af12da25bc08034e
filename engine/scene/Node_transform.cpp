/*
 * Stores where a node sits, turns that into matrices and walks the tree to draw it. Setters store
 * a value and mark the transform dirty; the next visit rebuilds the matrix in updateModelView and
 * hands a changed flag down, so that descendants rebuild theirs. A node is handled with cheap
 * plane arithmetic until beyondThePlane clears its flat flag, and with full matrix products from
 * then on. The world transform is computed afresh through the chain of parents, not read from the
 * matrix cached by the last visit.
 */
#include "engine/input/Events.h"
#include "engine/scene/ModelViewScope.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeExtras.h"

namespace engine {
namespace {

/// A transform within the plane: x' = a x + c y + tx, y' = b x + d y + ty.
struct Affine {
    float a, b, c, d;
    Vec2 offset;

    // Leaves the offset out, which pinned relies on when it works out a new one.
    Vec2 turn(Vec2 p) const { return {a * p.x + c * p.y, b * p.x + d * p.y}; }
    // The matrix is laid out by columns: the image of the x axis comes first and the offset sits
    // in the last four values.
    Mat4 toMatrix() const { return {{a, b, 0, 0, c, d, 0, 0, 0, 0, 1, 0, offset.x, offset.y, 0, 1}}; }
};

/// The unit vector that many clockwise degrees from the x axis.
Vec2 directionOf(float degrees) {
    if (degrees == 0)
        return {1, 0};
    // Negated because cosine and sine count anticlockwise: 90 degrees gives (0, -1), straight
    // down.
    const float radians = toRadians(-degrees);
    return {std::cos(radians), std::sin(radians)};
}

Affine turnedAndScaled(Vec2 rotationSkew, Vec2 scale) {
    const Vec2 xAxis = directionOf(rotationSkew.y);
    // Equal angles are the usual case of a plain rotation, which then needs one cosine and sine
    // instead of two.
    const Vec2 yTurn = rotationSkew.x == rotationSkew.y ? xAxis : directionOf(rotationSkew.x);
    // The y axis is its direction turned a quarter anticlockwise, (-y, x). At 90 degrees and scale
    // 1 the x axis becomes (0, -1) and the y axis (1, 0).
    return {xAxis.x * scale.x, xAxis.y * scale.x, -yTurn.y * scale.y, yTurn.x * scale.y, {}};
}

/// Moves the transform so that the anchor lands on the position.
Affine pinned(Affine transform, Vec2 anchor, Vec2 position) {
    // With scale 2, no rotation, anchor (50, 20) and position (100, 100), the offset is (0, 60),
    // and the point (50, 20) then lands on (100, 100).
    transform.offset = position - transform.turn(anchor);
    return transform;
}

// Multiplies parent by local with the constant zeros and ones of a plane transform left out, so
// the parent's z column is copied as it is. The result must not be the parent matrix itself, since
// it is written while the parent is still being read.
void concatenate(const Mat4& parent, const Affine& local, Mat4& __restrict result) {
    for (int row = 0; row < 4; ++row) {
        const float x = parent.m[row];
        const float y = parent.m[4 + row];
        result.m[row] = x * local.a + y * local.b;
        result.m[4 + row] = x * local.c + y * local.d;
        result.m[8 + row] = parent.m[8 + row];
        result.m[12 + row] = x * local.offset.x + y * local.offset.y + parent.m[12 + row];
    }
}

} // namespace

void Node::setPosition(float x, float y) {
    _position = {x, y};
    _transformDirty = true;
}

void Node::setScale(float scale) {
    _scale = {scale, scale};
    _transformDirty = true;
}

void Node::setScale(float x, float y) {
    _scale = {x, y};
    _transformDirty = true;
}

void Node::setScaleX(float x) {
    _scale.x = x;
    _transformDirty = true;
}

void Node::setScaleY(float y) {
    _scale.y = y;
    _transformDirty = true;
}

void Node::setRotation(float degrees) {
    _rotation = degrees;
    _rotationSkew = {degrees, degrees};
    _transformDirty = true;
}

void Node::setRotationSkewX(float degrees) {
    _rotationSkew.x = degrees;
    _transformDirty = true;
}

void Node::setRotationSkewY(float degrees) {
    _rotationSkew.y = degrees;
    _transformDirty = true;
}

void Node::setAnchorPoint(const Vec2& anchor) {
    _anchorPoint = anchor;
    _transformDirty = true;
}

void Node::setIgnoreAnchorPointForPosition(bool ignore) {
    _ignoreAnchor = ignore;
    _transformDirty = true;
}

void Node::setContentSize(const Size& size) {
    _contentSize = size;
    _transformDirty = true;
}

void Node::setPositionZ(float z) {
    // Comparing first keeps a flat node flat when it is given the value it already has, such as
    // the default 0.
    if (z != getPositionZ())
        beyondThePlane().positionZ = z;
}

float Node::getPositionZ() const {
    return extrasOrDefaults().positionZ;
}

void Node::setScaleZ(float z) {
    if (z != getScaleZ())
        beyondThePlane().scaleZ = z;
}

float Node::getScaleZ() const {
    return extrasOrDefaults().scaleZ;
}

void Node::setSkewX(float degrees) {
    if (degrees != getSkewX())
        beyondThePlane().skew.x = degrees;
}

float Node::getSkewX() const {
    return extrasOrDefaults().skew.x;
}

void Node::setSkewY(float degrees) {
    if (degrees != getSkewY())
        beyondThePlane().skew.y = degrees;
}

float Node::getSkewY() const {
    return extrasOrDefaults().skew.y;
}

void Node::setRotation3D(const Vec3& degrees) {
    // There is no comparison here, so the node leaves the plane even when x and y are zero.
    beyondThePlane().tilt = {degrees.x, degrees.y};
    Node::setRotation(degrees.z);
}

Vec3 Node::getRotation3D() const {
    const Vec2 tilt = extrasOrDefaults().tilt;
    return {tilt.x, tilt.y, _rotation};
}

// Marks the node before the caller writes through the returned reference. It does not look at the
// values, so a node stays on the general path when they go back to their defaults.
Node::Extras& Node::beyondThePlane() {
    _flat = false;
    _transformDirty = true;
    return extras();
}

Quaternion Node::getRotationQuaternion() const {
    const auto [x, y, z] = getRotation3D();
    // The rotation about z counts clockwise and is negated; x and y go in with their own sign.
    return Quaternion::fromEuler({toRadians(x), toRadians(y), toRadians(-z)});
}

// Sums the rotation of the node and its ancestors and returns radians, although the fields hold
// degrees: 30 here and 60 on the parent give about 1.571. Tilt, skew and mirrored scales do not
// enter the sum.
float Node::getWordRoation() const {
    float degrees = 0;
    for (const Node* node = this; node; node = node->_parent)
        degrees += node->_rotation;
    return static_cast<float>(degrees / 180 * std::numbers::pi);
}

Mat4 Node::getNodeToParentTransform() const {
    const Vec2 anchor = getAnchorPointInPoints();
    // Adding the anchor back makes the position that of the node's origin, while rotation and
    // scale still work about the anchor.
    const Vec2 position = _ignoreAnchor ? _position + anchor : _position;
    if (_flat)
        return pinned(turnedAndScaled(_rotationSkew, _scale), anchor, position).toMatrix();

    // Extras exist here because beyondThePlane obtains them whenever it clears the flat flag.
    const Extras& more = *_extras;
    const Affine skew{1, std::tan(toRadians(more.skew.y)), std::tan(toRadians(more.skew.x)), 1, {}};
    // Read from right to left: the skew is pinned with the anchor at the origin, then come scale,
    // tilt, rotation in the plane and the move to the position. Because the anchor is at the
    // origin by then, the later steps leave it in place until the move.
    return Mat4::translation({position.x, position.y, more.positionZ}) *
           turnedAndScaled(_rotationSkew, {1, 1}).toMatrix() *
           Mat4::rotation(Quaternion::fromEuler({toRadians(more.tilt.x), toRadians(more.tilt.y), 0})) *
           Mat4::scaling({_scale.x, _scale.y, more.scaleZ}) * pinned(skew, anchor, {}).toMatrix();
}

Mat4 Node::getNodeToWorldTransform() const {
    return _parent ? _parent->getNodeToWorldTransform() * getNodeToParentTransform() : getNodeToParentTransform();
}

Vec2 Node::convertToWorldSpace(const Vec2& point) const {
    return getNodeToWorldTransform().transformPoint(point);
}

Vec2 Node::convertToNodeSpace(const Vec2& worldPoint) const {
    return getWorldToNodeTransform().transformPoint(worldPoint);
}

Vec2 Node::convertTouchToNodeSpace(const Touch* touch) const {
    return touch ? convertToNodeSpace(touch->getLocation()) : Vec2();
}

Vec2 Node::getWorldPosition() const {
    // Takes the position as stored, so for a node that ignores its anchor this is where its origin
    // lies.
    return _parent ? _parent->convertToWorldSpace(_position) : _position;
}

Rect Node::getBoundingBox() const {
    return getNodeToParentTransform().transformRect({{}, _contentSize});
}

bool Node::containsWorldPoint(const Vec2& worldPoint) const {
    const Mat4 toWorld = getNodeToWorldTransform();
    // Compares the two halves of the determinant of the x and y part. A node scaled to zero along
    // x gives equal halves, so it contains no point and its matrix is not inverted.
    const bool hasArea = toWorld.m[0] * toWorld.m[5] != toWorld.m[1] * toWorld.m[4];
    return hasArea && Rect({}, _contentSize).contains(toWorld.inverse().transformPoint(worldPoint));
}

uint32_t Node::updateModelView(const Mat4& parentTransform, uint32_t parentFlags) {
    // The cached matrix includes the parent's, so a change above forces a rebuild even if this
    // node is untouched.
    if (!_transformDirty && !(parentFlags & kTransformChanged))
        return parentFlags;
    _transformDirty = false;
    if (_flat) {
        const Vec2 anchor = getAnchorPointInPoints();
        const Vec2 position = _ignoreAnchor ? _position + anchor : _position;
        concatenate(parentTransform, pinned(turnedAndScaled(_rotationSkew, _scale), anchor, position), _modelView);
    } else {
        _modelView = parentTransform * getNodeToParentTransform();
    }
    return parentFlags | kTransformChanged;
}

void Node::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags) {
    // A hidden node stops the walk for its whole subtree, and its dirty flag stays as it was.
    if (_visible)
        visitContent(renderer, updateModelView(parentTransform, parentFlags));
}

void Node::visitContent(Renderer& renderer, uint32_t flags) {
    const ModelViewScope scope(_modelView);
    if (_orderDirty)
        sortChildren();

    // By index and past gaps: a node may add and remove children while it is visited.
    size_t next = 0;
    // Children below z 0 are drawn behind the node's own content and the rest in front, with the
    // second loop going on at the same index. For z values -2, 0 and 3 the order is -2, the node
    // itself, 0, 3. The leading gaps are stepped over because they have no z to test.
    for (; next < _drawOrder.size() && (!_drawOrder[next] || _drawOrder[next]->_localZ < 0); ++next)
        if (Node* child = _drawOrder[next])
            child->visit(renderer, _modelView, flags);
    draw(renderer, _modelView, flags);
    for (; next < _drawOrder.size(); ++next)
        if (Node* child = _drawOrder[next])
            child->visit(renderer, _modelView, flags);
}

} // namespace engine

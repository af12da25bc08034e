/*
 * Answers where a node stands, how it is turned and how it is scaled in the world. Position comes
 * from the engine's world matrix, while rotation and scale are multiplied up from the root, parent
 * on the left, so that shear is not lost on the way.
 */
#include "kparticle/math/Transform.h"

#include "engine/scene/Node.h"
#include "kparticle/math/Affine.h"

using engine::Node;

namespace KKP::Transform {

Mat4 GetLocalToWorldMatrix(const Node& node) {
    return node.getNodeToWorldTransform();
}

Mat4 GetLocalToWorldMatrixNoScale(const Node& node) {
    const auto [scale, turn, translation] = GetLocalToWorldMatrix(node).decompose();
    // Under an ancestor of uneven scale the axes are skewed, and their quaternion would stretch.
    const float length = std::hypot(std::hypot(turn.x, turn.y), std::hypot(turn.z, turn.w));
    Mat4 matrix;
    SetTR(matrix, translation, {turn.x / length, turn.y / length, turn.z / length, turn.w / length});
    return matrix;
}

Vec3 GetPosition(const Node& node) {
    return translationOf(GetLocalToWorldMatrix(node));
}

Quaternion GetRotation(const Node& node) {
    const Quaternion own = node.getRotationQuaternion();
    return node.getParent() ? GetRotation(*node.getParent()) * own : own;
}

Vec3 GetLocalScale(const Node& node) {
    return {node.getScaleX(), node.getScaleY(), node.getScaleZ()};
}

Matrix3x3f GetWorldRotationAndScale(const Node& node) {
    const Matrix3x3f own = QuaternionToMatrix(node.getRotationQuaternion()).Scale(GetLocalScale(node));
    return node.getParent() ? GetWorldRotationAndScale(*node.getParent()) * own : own;
}

Matrix3x3f GetWorldScale(const Node& node) {
    // Both factors contain the same turns, so undoing the pure rotation leaves scale and shear
    // along the node's own axes.
    return QuaternionToMatrix(GetRotation(node).conjugate()) * GetWorldRotationAndScale(node);
}

Vec3 GetWorldScaleLossy(const Node& node) {
    const Matrix3x3f scale = GetWorldScale(node);
    // Only the diagonal is kept, so shear is dropped. A node turned 90 degrees about z under a
    // parent scaled (2, 1, 1) reports (1, 2, 1).
    return {scale.x.x, scale.y.y, scale.z.z};
}

} // namespace KKP::Transform

#pragma once

#include "kparticle/math/Matrix3x3f.h"

namespace engine {
class Node;
}

/// Where a node stands in the world. Every query walks up to the root.
namespace KKP::Transform {

Mat4 GetLocalToWorldMatrix(const engine::Node& node);
Mat4 GetLocalToWorldMatrixNoScale(const engine::Node& node);
Vec3 GetPosition(const engine::Node& node);
Quaternion GetRotation(const engine::Node& node);
/// The node's own scale.
Vec3 GetLocalScale(const engine::Node& node);
Matrix3x3f GetWorldRotationAndScale(const engine::Node& node);
/// With the shear that scaled, turned ancestors cause.
Matrix3x3f GetWorldScale(const engine::Node& node);
Vec3 GetWorldScaleLossy(const engine::Node& node);

} // namespace KKP::Transform

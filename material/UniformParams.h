#pragma once

#include "engine/base/Mat4.h"
#include "engine/render/Texture.h"

#include <string>

/// A uniform of a material that can be read back and changed by name.
template <class T>
struct UniformParam {
    std::string name;
    T value;

    bool operator==(const UniformParam&) const = default;
};

using UniformParamFloat = UniformParam<float>;
using UniformParamVec2 = UniformParam<engine::Vec2>;
using UniformParamVec3 = UniformParam<engine::Vec3>;
using UniformParamVec4 = UniformParam<engine::Vec4>;
using UniformParamMat4 = UniformParam<engine::Mat4>;
/// The value names what the uniform follows: see `ProgramState::bindUniform`.
using UniformParamString = UniformParam<std::string>;
/// A sampler that shows the sprite's own frame, with its filters and wrap modes.
using UniformParamTexture = UniformParam<engine::TexParams>;

#pragma once

#include <memory>

namespace engine {

/// A backend's copy of a texture, program or mesh.
class GpuResource {
public:
    virtual ~GpuResource() = default;
};

/// Where an object keeps that copy. The backend fills the slot when it first draws with the object; the object empties
/// it when it changes. So nothing but drawing ever needs a graphics context.
using GpuSlot = std::unique_ptr<GpuResource>;

} // namespace engine

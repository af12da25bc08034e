#pragma once

#include "engine/render/RenderBackend.h"

#include <memory>

namespace engine {

/// A backend that draws through the OpenGL ES 2.0 context that is current on this thread; its window needs 8 stencil
/// bits. Take it off the renderer before the context goes. After a lost context, make a new one: everything is uploaded
/// again as it is needed.
std::unique_ptr<RenderBackend> makeGlBackend();

} // namespace engine

#pragma once

#include "engine/render/GpuResource.h"

#include <GLES2/gl2.h>

#include <memory>

namespace engine {

/// Lives exactly as long as a backend may call into its context.
struct GlContextToken {};

/// The GL names of one resource. It may outlive its backend, in which case the names are not its to delete.
class GlObject : public GpuResource {
public:
    explicit GlObject(const std::shared_ptr<GlContextToken>& context) : _context(context) {}
    GlObject(const GlObject&) = delete;
    GlObject& operator=(const GlObject&) = delete;

    bool belongsTo(const std::shared_ptr<GlContextToken>& context) const {
        return !_context.owner_before(context) && !context.owner_before(_context);
    }

protected:
    bool hasContext() const { return !_context.expired(); }

private:
    std::weak_ptr<GlContextToken> _context;
};

} // namespace engine

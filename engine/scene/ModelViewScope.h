#pragma once

#include "engine/base/Mat4.h"

namespace engine {

/// The model-view stack: a scope makes its matrix the current one until it ends.
class ModelViewScope {
public:
    explicit ModelViewScope(const Mat4& matrix) : _outer(_current) { _current = &matrix; }
    explicit ModelViewScope(Mat4&&) = delete;
    ModelViewScope(const ModelViewScope&) = delete;
    ~ModelViewScope() { _current = _outer; }

    static const Mat4& current() { return *_current; }

private:
    static constexpr Mat4 kIdentity{};
    static inline const Mat4* _current = &kIdentity;

    const Mat4* _outer;
};

} // namespace engine

#include "engine/base/Ref.h"

#include "engine/base/MainThread.h"

#include <cassert>
#include <vector>

namespace engine {
namespace {

struct Pool {
    std::vector<Ref*> waiting;
    std::vector<Ref*> draining;
};

Pool& pool() {
    static auto* instance = new Pool;
    return *instance;
}

// A destructor may hand `this` to something that holds it for a moment; that must not delete the object again.
constexpr unsigned kDyingCount = 1u << 30;

} // namespace

Ref::~Ref() {
    if (_witness) {
        _witness->alive = false;
        _witness->letGo();
    }
}

void Ref::autorelease() {
    assert(isMainThread());
    pool().waiting.push_back(this);
}

void Ref::destroy() {
    _count = kDyingCount;
    if (_witness)
        _witness->alive = false;
    delete this;
}

Ref::Witness* Ref::holdWitness() const {
    if (!_witness)
        _witness = new Witness{.alive = _count < kDyingCount};
    ++_witness->holders;
    return _witness;
}

void Ref::Witness::letGo() {
    if (--holders == 0)
        delete this;
}

void drainAutoreleasePool() {
    auto& [waiting, draining] = pool();
    draining.swap(waiting);
    for (Ref* object : draining)
        object->release();
    draining.clear();
}

} // namespace engine

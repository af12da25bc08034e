/*
 * Tests how counted objects live and die: created ones belong to the autorelease pool until it is
 * drained, and weak pointers and guarded callbacks go dead before the destructor's body runs.
 */
#include "engine/base/Ref.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// A second base that knows nothing of counting. A weak pointer to it still has to notice the end
// of the whole object.
struct Listener {
    virtual ~Listener() = default;
};

struct Thing : Ref, Listener {
    std::function<void()> whenDying;

    bool init(bool works) { return works; }
    ~Thing() override {
        if (whenDying)
            whenDying();
    }
};

TEST(Ref, ACreatedObjectLivesUntilThePoolIsDrainedUnlessHeld) {
    const WeakPtr<Thing> loose = create<Thing>(true);
    const RefPtr<Thing> held = create<Thing>(true);
    EXPECT_NE(loose.get(), nullptr);
    drainAutoreleasePool();
    EXPECT_EQ(loose.get(), nullptr);
    // The pool has given up its share, so one holder is left.
    EXPECT_EQ(held->getReferenceCount(), 1u);
    EXPECT_EQ(create<Thing>(false), nullptr);
}

TEST(Ref, WeakPointersReadNullAlreadyInsideTheDestructorAlsoThroughAnInterface) {
    auto thing = makeRef<Thing>();
    const WeakPtr<Listener> listener = thing;
    int calls = 0;
    const auto callback = whileAlive(thing, [&] { ++calls; });
    thing->whenDying = [&, raw = thing.get()] {
        EXPECT_EQ(listener.get(), nullptr);
        // Taking and dropping a reference inside the destructor must not destroy the object a
        // second time.
        const RefPtr<Thing> heldForAMoment = raw;
        callback();
    };
    callback();
    thing = nullptr;
    EXPECT_EQ(calls, 1);
}

} // namespace

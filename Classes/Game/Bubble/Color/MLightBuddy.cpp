/*
 * Sets up a buddy whose kind joins no chain.
 */
#include "Classes/Game/Bubble/Color/MLightBuddy.h"

namespace {

constexpr BubbleKind kKind{.joins = Joins::Never};

} // namespace

bool MLightBuddy::init(int id) {
    return initWithKind(id, kKind);
}

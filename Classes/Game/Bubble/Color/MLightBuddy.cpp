#include "Classes/Game/Bubble/Color/MLightBuddy.h"

namespace {

constexpr BubbleKind Kind{.joins = Joins::Never};

} // namespace

bool MLightBuddy::init(int id) {
    return initWithKind(id, Kind);
}

#pragma once

#include "bake/model/KivAnimationBakeModel.h"

namespace skeleton {
class Skeleton;
}

/// What a bake holds beyond the skeleton's pictures.
struct BakeRecipe {
    struct Event {
        std::string animation;
        float time = 0;
        std::string name;
    };

    std::string bakeName;
    int frameRate = KivAnimationBakeModel::kNormalRate;
    /// Bones that other nodes can follow, from where they lie in the setup pose.
    std::vector<std::string> points;
    std::vector<Event> events;
};

/// Captures every animation of the skeleton, in its current skin, and hands the models to the manager as a bake run.
/// Throws `std::invalid_argument` when the recipe does not fit the skeleton or an animation does not fit the file form.
void bakeSkeleton(skeleton::Skeleton& skeleton, const BakeRecipe& recipe);

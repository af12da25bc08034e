/*
 * Picks one evaluation mode for three axis curves and bounds the vectors they can produce.
 * Constant mode needs all three axes to be scalar; a mixed set is evaluated as curves.
 */
#include "kparticle/modules/AxisCurves.h"

namespace KKP {

ParticleSystemCurveEvalMode AxisCurves::evalMode() const {
    const std::array states{x.minMaxState, y.minMaxState, z.minMaxState};
    return chooseEvalMode(std::ranges::count(states, MinMaxCurveState::Scalar) == std::ssize(states), allOptimized(),
                          std::ranges::all_of(states, hasTwoEnds));
}

Box AxisCurves::boundsOf(Vec2 (MinMaxCurve::*range)() const, float factor, const Mat4& localToWorld) const {
    const Vec2 alongX = (x.*range)() * factor;
    const Vec2 alongY = (y.*range)() * factor;
    const Vec2 alongZ = (z.*range)() * factor;
    // The x of each range is its lower end, so a negative factor would swap the box's corners.
    const Box box{{alongX.x, alongY.x, alongZ.x}, {alongX.y, alongY.y, alongZ.y}};
    if (!inWorldSpace)
        return box;
    Mat4 worldToLocal;
    InvertMatrix4x4_General3D(localToWorld, worldToLocal);
    return TransformAABBSlow(box, converterMatrix(worldToLocal));
}

} // namespace KKP

#pragma once

#include "Classes/Game/GameUI/Shooter/AimField.h"
#include "Classes/Game/GameUI/Shooter/AimPath.h"

/// Works out where a shot goes. It changes nothing and needs neither nodes nor touches, so that a test or a computer
/// player can try any number of aims:
///
///     PathTracer tracer(AimField::current());
///     auto cell = tracer.landingCell(tracer.traceTo({400, 700}));
class PathTracer {
public:
    static constexpr int kMaxSearches = 20;

    enum class Stop {
        /// The search reached its target on one of the bounds.
        Bound,
        /// A wall bubble gave the shot a new target and slope.
        Bend,
        Rest,
    };

    /// A shot under way: where it is, where it heads, and the slope of that line.
    struct Course {
        engine::Vec2 point;
        engine::Vec2 target;
        float slope = 0;
    };

    /// Both as `a x + b y + c = 0` and as `y = slope x + intercept`, with the length between its two points.
    struct Line {
        float a, b, c;
        float slope, intercept;
        float length;
    };

    explicit PathTracer(AimField field);

    const AimField& field() const { return _field; }

    /// The line through the points; a vertical one counts as one point wide.
    static Line generateLine(const engine::Vec2& from, const engine::Vec2& to);
    static float slopeOf(const engine::Vec2& from, const engine::Vec2& to) { return generateLine(from, to).slope; }

    AimPath trace(float slope) const;
    AimPath traceTo(const engine::Vec2& target) const { return trace(slopeOf(_field.origin, target)); }

    /// One search: moves the course toward its target, a radius at a time, and notes in `path` what it meets.
    Stop findCollisionBubble(Course& course, AimPath& path) const;

    /// The cell in which the path's shot stays: that of its rest point, or, where that lies beside a turned board or
    /// another shot has taken it, the nearest free one next to the struck bubble. None when there is no such cell.
    std::optional<engine::Vec2> landingCell(const AimPath& path) const;

    /// The cell of the turned board under a screen point; (-1, -1) beside the grid.
    engine::Vec2 cellAt(const engine::Vec2& point) const;
    /// Whether a shot may stay in the cell: it is on the grid, and empty or holds an air bubble.
    bool isFree(const engine::Vec2& cell) const;

private:
    engine::Vec2 toBoard(const engine::Vec2& point) const;
    std::optional<int> idAt(const engine::Vec2& cell) const;
    void headForNextBound(Course& course) const;
    float swingOf(const Course& course) const;

    AimField _field;
    float _cos;
    float _sin;
};

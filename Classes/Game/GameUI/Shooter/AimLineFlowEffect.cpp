/*
 * Draws one segment of an aim path as a tapered, textured band. Setting the line stores the
 * segment's two ends and picks the texture; draw then cuts the band between them into thin quads
 * and moves the scroll on. For growth, the far end starts at the near one, and update carries it
 * to its goal. A band without a texture, or whose ends coincide, draws nothing and its scroll
 * stands still.
 */
#include "Classes/Game/GameUI/Shooter/AimLineFlowEffect.h"

#include "Classes/Game/Bubble/BubbleId.h"
#include "Classes/Game/GameUI/Shooter/AimBounds.h"
#include "engine/base/Strings.h"
#include "engine/render/ProgramCache.h"
#include "engine/render/ProgramState.h"
#include "engine/render/Renderer.h"
#include "engine/render/TextureCache.h"

using namespace engine;

namespace {

constexpr const char* kProgramName = "aimline";
/// A tapering quad would shear its picture along its diagonal; across thin slices that cannot be seen.
constexpr int kSlices = 24;

/// Null, and so the standard program, when the shader files are missing.
ProgramState* bandProgram() {
    auto* programs = ProgramCache::getInstance();
    if (!programs->getProgram(kProgramName)) {
        if (Program* program = Program::createWithFiles("aimline.vsh", "aimline.fsh"))
            programs->addProgram(program, kProgramName);
    }
    return ProgramState::shared(programs->getProgram(kProgramName));
}

} // namespace

AimLineFlowEffect* AimLineFlowEffect::createWithDirection(Direction direction, AimLineNum segment) {
    return engine::create<AimLineFlowEffect>(direction, segment);
}

bool AimLineFlowEffect::init(Direction direction, AimLineNum segment) {
    _direction = direction;
    _segment = segment;
    // The direction must be stored before this, since it is part of the file name. _colour starts
    // at -1, so colour 0 counts as a change and gets loaded.
    useColour(0);
    setProgramState(bandProgram());
    return true;
}

void AimLineFlowEffect::useColour(int colour) {
    colour = std::min(colour, BubbleId::kColorCount);
    if (std::exchange(_colour, colour) == colour)
        return;
    _texture = TextureCache::getInstance()->addImage(
        format("aiming_line_%s_blue_%d.png", _direction == Direction::Top ? "top" : "base", colour));
    // draw uses texture rows below 0, which need the picture to repeat.
    if (_texture)
        _texture->setTexParameters({.wrapS = TexParams::kRepeat, .wrapT = TexParams::kRepeat});
}

void AimLineFlowEffect::setLinePosition(std::span<const Vec2> points, int colour, float share) {
    const auto first = static_cast<size_t>(_segment);
    // Two points make one segment: the band for First is drawn, while the one for Second collapses
    // to nothing.
    const bool hasSegment = first + 1 < points.size();
    _from = hasSegment ? points[first] : Vec2();
    _to = hasSegment ? points[first + 1] : Vec2();
    _share = share;
    useColour(colour);
}

void AimLineFlowEffect::playLineGrowAnim(std::span<const Vec2> points, int colour, float share, float duration) {
    constexpr float kUpdatesPerSecond = 30;
    setLinePosition(points, colour, share);
    if (points.size() < 2 || duration <= 0)
        return;
    // Growth runs from point 0 to point 1 whatever _segment is, so the ends just set are replaced.
    _from = _to = points[0];
    _growGoal = points[1];
    _growRate = 1 / (duration * kUpdatesPerSecond);
    _growth = 0;
    scheduleUpdate();
}

void AimLineFlowEffect::update(float dt) {
    _growth += _growRate * (dt + 1);
    // The cap keeps the end from overshooting its goal on the last step, where the growth exceeds
    // 1.
    _to = lerp(_from, _growGoal, std::min(_growth, 1.0f));
    if (_growth > 1)
        unscheduleUpdate();
}

std::array<Vec2, 2> AimLineFlowEffect::cornersAt(const Vec2& end, float halfWidth) const {
    const Vec2 along = (_to - _from).normalized();
    // At a side wall the band is cut along the wall instead of square.
    const bool onWall = along.x != 0 && AimBounds::current().isOnSideWall(end);
    // A vertical cut has to be longer than a square one to keep the band's width: for a direction
    // of (0.6, 0.8) and a half-width of 12, the corners lie 12 / 0.6 = 20 above and below the end.
    // The sign of along.x keeps the left corner on the left.
    const Vec2 toLeft = onWall ? Vec2(0, halfWidth / along.x) : Vec2(-along.y, along.x) * halfWidth;
    return {end + toLeft, end - toLeft};
}

void AimLineFlowEffect::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    if (!_texture || _from == _to)
        return;
    const Size picture = _texture->getContentSize();
    const bool carriesOn = _direction == Direction::Base && _segment == AimLineNum::First;
    // The first base band narrows by its share of the line, so that a share of 0.4 leaves 0.6 of
    // the width, while 0.8 is held at 0.45.
    const float taper = carriesOn ? std::max(1 - _share, 0.45f) : 0.2f;
    const auto near = cornersAt(_from, picture.width / 2);
    const auto far = cornersAt(_to, picture.width / 2 * taper);
    // A band 300 long shows a picture 100 high three times. With a taper of 0.2, rowAt gives the
    // near half only 0.1 / 0.6, a sixth of those rows.
    const float repeats = _from.distance(_to) / picture.height;
    // The picture is packed more tightly where the band is narrow, as if that end were further away.
    const auto rowAt = [&](float t) { return _scroll - repeats * t * taper / (1 - t + t * taper); };

    std::array<Quad, kSlices> slices;
    for (int i = 0; i < kSlices; ++i) {
        const float t0 = static_cast<float>(i) / kSlices;
        const float t1 = static_cast<float>(i + 1) / kSlices;
        slices[i].setCorners(lerp(near[0], far[0], t1), lerp(near[0], far[0], t0), lerp(near[1], far[1], t1),
                             lerp(near[1], far[1], t0));
        slices[i].setTexCorners({{0, rowAt(t1)}, {0, rowAt(t0)}, {1, rowAt(t1)}, {1, rowAt(t0)}});
        slices[i].setColor(vertexColor(getDisplayedColor(), getDisplayedOpacity(), true));
    }
    renderer.addQuads({.texture = _texture, .programState = getProgramState(), .globalZ = getGlobalZOrder()}, slices,
                      transform);
    // Dropping whole repeats does not change what is seen and keeps the scroll from growing
    // without end.
    _scroll = std::fmod(_scroll + _scrollStep, 1.0f);
}

/*
 * Stretches a picture as a grid of three by three quads, whose borders keep their size while there
 * is room. Each axis is cut on its own: cut finds the four lines in the node and in the trimmed
 * picture, and slices crosses the two axes into nine quads. The quads are computed anew in each
 * draw, so insets, size and flips may change at any time without further calls.
 */
#include "engine/draw/NineSliceSprite.h"

#include "engine/render/Renderer.h"

namespace engine {
namespace {

/// The four cuts along one axis: where they fall in the node, and in the trimmed picture as fractions of it.
struct Cuts {
    std::array<float, 4> places{};
    std::array<float, 4> fractions{};
};

struct Axis {
    float original;
    float stretched;
    /// The part of the original that trimming left.
    float inkBegin;
    float inkLength;
};

// Only the middle takes up the stretching: an original of 30 with borders of 10, stretched to 60,
// has its cuts at 0, 10, 20 and 30 and puts them at 0, 10, 50 and 60.
Cuts cut(const Axis& axis, float before, float after) {
    before = std::clamp(before, 0.0f, axis.original);
    // Limited to what the first border leaves, so that the cuts stay in ascending order.
    after = std::clamp(after, 0.0f, axis.original - before);
    // Borders that find no room give way in proportion.
    const float squeeze = before + after > axis.stretched ? axis.stretched / (before + after) : 1;
    // With borders of 10 and 10 in a stretched length of 10, squeeze is 0.5 and both inner cuts
    // land on 5, leaving the middle empty.
    const std::array<float, 4> from{0, before, axis.original - after, axis.original};
    const std::array<float, 4> to{0, before * squeeze, axis.stretched - after * squeeze, axis.stretched};

    Cuts cuts;
    for (size_t i = 0; i < from.size(); ++i) {
        // A cut in the trimmed margin moves to the edge of the ink, and its place is interpolated
        // within the slice it now lies in. If the ink begins at 4 and the first border is an
        // unsqueezed 10, the cut at 0 moves to place 4 with fraction 0.
        const float inInk = std::clamp(from[i], axis.inkBegin, axis.inkBegin + axis.inkLength);
        const size_t slice = inInk < from[1] ? 0 : inInk > from[2] ? 2 : 1;
        const float length = from[slice + 1] - from[slice];
        // An empty slice has no length to divide by, so its cut keeps the place it had.
        const bool moved = inInk != from[i] && length > 0;
        cuts.places[i] = moved ? std::lerp(to[slice], to[slice + 1], (inInk - from[slice]) / length) : to[i];
        // Needs an ink length other than 0.
        cuts.fractions[i] = (inInk - axis.inkBegin) / axis.inkLength;
    }
    return cuts;
}

Rect between(const std::array<float, 4>& xs, const std::array<float, 4>& ys, size_t column, size_t row) {
    return {xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]};
}

} // namespace

NineSliceSprite* NineSliceSprite::createWithSpriteFrameName(const std::string& name) {
    NineSliceSprite* sprite = create();
    sprite->setSpriteFrame(name);
    return sprite;
}

void NineSliceSprite::setSpriteFrame(SpriteFrame* frame) {
    // Read before the frame changes, because getOriginalSize answers for the current frame. A size
    // equal to the old frame's counts as not preferred and is not restored.
    const Size size = getContentSize();
    const bool preferred = size != Size() && size != getOriginalSize();
    Sprite::setSpriteFrame(frame);
    if (preferred)
        setContentSize(size);
}

Size NineSliceSprite::getOriginalSize() const {
    return getSpriteFrame() ? getSpriteFrame()->getOriginalSize() : Size();
}

std::array<Quad, 9> NineSliceSprite::slices() const {
    const Size original = getOriginalSize();
    const Size size = getContentSize();
    const Rect ink = getPictureBox();
    const bool thirds = _insetLeft == 0 && _insetTop == 0 && _insetRight == 0 && _insetBottom == 0;
    const auto cutAxis = [&](const Axis& axis, float before, float after, bool flipped) {
        // Without borders the outer rows and columns are empty, and the middle quad holds the
        // whole picture.
        if (!_slicing)
            return cut(axis, 0, 0);
        if (thirds)
            return cut(axis, axis.original / 3, axis.original / 3);
        // The insets belong to the sides of the picture, so in a mirrored one they trade ends.
        return flipped ? cut(axis, after, before) : cut(axis, before, after);
    };
    const Cuts across =
        cutAxis({original.width, size.width, ink.origin.x, ink.size.width}, _insetLeft, _insetRight, isFlippedX());
    const Cuts up =
        cutAxis({original.height, size.height, ink.origin.y, ink.size.height}, _insetBottom, _insetTop, isFlippedY());

    const TexCorners corners = getTexCorners();
    std::array<Quad, 9> quads;
    for (size_t i = 0; i < quads.size(); ++i) {
        // Index 0 is the bottom left quad; columns run fastest and rows go upwards.
        quads[i].setRect(between(across.places, up.places, i % 3, i / 3));
        quads[i].setTexCorners(corners.part(between(across.fractions, up.fractions, i % 3, i / 3)));
        quads[i].setColor(getVertexColor());
    }
    return quads;
}

void NineSliceSprite::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    // Without a frame the original size is zero, so an empty sprite ends here.
    const auto hasArea = [](Size size) { return size.width > 0 && size.height > 0; };
    if (hasArea(getTextureRect().size) && hasArea(getOriginalSize()) && hasArea(getContentSize()) &&
        renderer.isVisible(transform, {{}, getContentSize()}))
        renderer.addQuads(prepareDrawState(renderer), slices(), transform);
}

} // namespace engine

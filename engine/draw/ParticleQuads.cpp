/*
 * Turns the living particles of an emitter into tinted quads and hands them to the renderer in one
 * call. A picture is first reduced to its texture corners and a rectangle for a particle of size
 * 1. Each draw that has a texture and a living particle then scales, turns and places this
 * rectangle anew for each particle.
 */
#include "engine/draw/ParticleQuads.h"

#include "engine/render/Renderer.h"

namespace engine {

void ParticleQuads::setPicture(const Texture* texture, const Rect& rect, bool rotated, Vec2 offset,
                               Size untrimmedSize) {
    // Emptied first, so that without a texture or a size the quads have no area. The check also
    // keeps zero out of the divisions below.
    _shape = {};
    if (!texture || untrimmedSize.width <= 0 || untrimmedSize.height <= 0)
        return;
    _corners = texture->cornersOf(rect, rotated);
    const Vec2 corner = offset - rect.size.center();
    // A 20x10 picture without offset in an untrimmed 40x40 one gives x -0.25, y -0.125, width 0.5
    // and height 0.25.
    _shape = {corner.x / untrimmedSize.width, corner.y / untrimmedSize.height, rect.size.width / untrimmedSize.width,
              rect.size.height / untrimmedSize.height};
}

void ParticleQuads::setParticlyKeyInfo(bool enabled, const std::string& frameName, const SheetSet& sheets) {
    _keyEnabled = enabled;
    _keyFrameName = frameName;
    _keySheets = sheets;
}

void ParticleQuads::resetTextureByKeyInfo(const SheetSet& sheets) {
    if (!_keyEnabled)
        return;
    const auto among = [this](const SheetSet& set) {
        return SpriteFrameCache::getInstance()->getSpriteFrameByName(_keyFrameName, set,
                                                                     SpriteFrameCache::Fallback::None);
    };
    const SpriteFrame* frame = among(sheets);
    // Null changes nothing in the emitter, so the old picture stays when neither set has the
    // frame.
    _emitter.setDisplayFrame(frame ? frame : among(_keySheets));
}

Color4B ParticleQuads::colorOf(const Particle& particle) const {
    const auto [r, g, b, a] = particle.color;
    const Color3B tint = _emitter.getDisplayedColor();
    const float opacity = _emitter.getDisplayedOpacity();
    // Tint and opacity both run to 255, hence the one division by 255 for each colour part below;
    // alpha has only the opacity and needs none.
    const float light = (_emitter.isOpacityModifyRGB() ? a : 1) * opacity;
    const auto truncated = [](float value) { return uint8_t(value > 0 ? std::min(value, 255.0f) : 0); };
    return {truncated(r * tint.r * light / 255), truncated(g * tint.g * light / 255),
            truncated(b * tint.b * light / 255), truncated(a * opacity)};
}

std::span<const Quad> ParticleQuads::updateParticleQuads() {
    using enum ParticleEmitter::PositionType;
    const Mat4 toNode = _emitter.getPositionType() == Free ? _emitter.getWorldToNodeTransform() : Mat4();
    const Vec2 emitter = toNode.transformPoint(_emitter.currentOrigin());
    const bool grouped = _emitter.getPositionType() == Grouped;

    _quads.reserve(_emitter.getTotalParticles());
    _quads.resize(_emitter.getParticleCount());
    for (size_t i = 0; i < _quads.size(); ++i) {
        const Particle& particle = _emitter.particles()[i];
        // Grouped positions already count from the emitter. The others get the way from the
        // emitter to their origin added: born at x 10 and now 5 further, a particle of an emitter
        // that has moved to 30 lies at 5 + 10 - 30 = -15.
        const Vec2 centre = particle.position + (grouped ? Vec2() : toNode.transformPoint(particle.origin) - emitter);
        const Vec2 across = Vec2(particle.size, 0).rotated(-toRadians(particle.rotation));
        // The second axis is the first one turned by a quarter, so the picture stays rectangular
        // at each rotation.
        const auto corner = [&](float x, float y) { return centre + across * x + Vec2(-across.y, across.x) * y; };

        Quad& quad = _quads[i];
        quad.setCorners(corner(_shape.minX(), _shape.maxY()), corner(_shape.minX(), _shape.minY()),
                        corner(_shape.maxX(), _shape.maxY()), corner(_shape.maxX(), _shape.minY()));
        quad.setTexCorners(_corners);
        quad.setColor(colorOf(particle));
    }
    // The span looks into _quads, and the next call overwrites what it shows.
    return _quads;
}

void ParticleQuads::drawQuads(Renderer& renderer, const Mat4& transform) {
    if (!_emitter.getTexture() || _emitter.getParticleCount() == 0)
        return;
    // Filled here rather than in the update, since actions move the emitter after that and free particles must stay.
    renderer.addQuads(
        {_emitter.getTexture(), _emitter.getProgramState(), _emitter.getBlendFunc(), _emitter.getGlobalZOrder()},
        updateParticleQuads(), transform);
}

} // namespace engine

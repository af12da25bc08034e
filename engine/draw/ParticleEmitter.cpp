/*
 * Sets up a particle system from a particle file or dictionary and runs it step by step. The
 * living particles fill the front of _particles, up to _particleCount, and the slots behind them
 * are spare; spawning, ageing and moving all rely on this. Each update first emits, then removes
 * the dead, then advances the rest, so newborns already age and move in the step of their birth.
 * Emission is driven by _emitCounter, the time not yet turned into particles.
 */
#include "engine/draw/ParticleEmitter.h"

#include "engine/base/Codecs.h"
#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/files/FolderOf.h"
#include "engine/files/Plist.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"

#include <functional>

namespace engine {
namespace {

/// After the updates that move the emitter.
constexpr int kUpdatePriority = 1;
constexpr uint8_t kAdditiveBelowOpacity = 100;

// The variance shrinks with the value, so the spread stays in proportion. Alpha is left as it is.
Varied<Color4F> dimmed(Varied<Color4F> varied, float factor) {
    for (Color4F* color : {&varied.value, &varied.variance})
        *color = {color->r * factor, color->g * factor, color->b * factor, color->a};
    return varied;
}

// Passes null on, so that the search in readTexture goes to its next source.
SpriteFrame* wholeOf(Texture* texture) {
    return texture ? engine::create<SpriteFrame>(texture) : nullptr;
}

/// Without a key nothing tells this picture from others, so it is not kept.
Texture* unpackPicture(const std::string& text, const std::string& key) {
    Image image;
    if (text.empty() || !image.initWithData(inflate(base64Decode(text))))
        return nullptr;
    return key.empty() ? engine::create<Texture>(std::move(image))
                       : TextureCache::getInstance()->addImage(std::move(image), key);
}

} // namespace

bool ParticleEmitter::init(const std::string& plistFile) {
    // Stored before the entries are read, because readTexture builds the cache key of an embedded
    // picture from it.
    _plistFile = FileUtils::getInstance()->fullPath(plistFile);
    if (_plistFile.empty())
        log::warn("The particle file %s is not on the search paths", plistFile.c_str());
    if (init(readPlist(_plistFile).asValueMap(), folderOf(plistFile)))
        return true;
    log::error("The particle file %s has a wrong emitterType, maxParticles or textureImageData", plistFile.c_str());
    return false;
}

bool ParticleEmitter::init(const ValueMap& entries, const std::string& folder) {
    const Value description(entries);
    const std::optional<EmitterConfig> config = EmitterConfig::read(description);
    if (!config || !initWithTotalParticles(description["maxParticles"].asInt()))
        return false;
    // Must follow initWithTotalParticles, which resets the mode and the blend function. Both are
    // in place before readTexture, since setting a texture calls updateBlendFunc.
    _config = *config;
    _blendFunc = {uint32_t(description["blendFuncSource"].asInt()),
                  uint32_t(description["blendFuncDestination"].asInt())};
    setPosition(description["sourcePositionx"].asFloat(), description["sourcePositiony"].asFloat());
    return readTexture(description, folder);
}

bool ParticleEmitter::readTexture(const Value& description, const std::string& folder) {
    std::string name = description["textureFileName"].asString();
    // Exchanges the folder within the name for the given one: with the folder fx/, old/star.png
    // becomes fx/star.png.
    if (!name.empty() && !folder.empty())
        name = folder + name.substr(folderOf(name).size());
    const std::string embedded = description["textureImageData"].asString();

    // In order of preference: a frame from a loaded sheet, a picture file, the embedded data. As
    // functions they run only when reached, so the embedded data is not decoded if an earlier
    // source delivers.
    const std::function<RefPtr<SpriteFrame>()> sources[] = {
        [&] { return SpriteFrameCache::getInstance()->getSpriteFrameByName(name); },
        [&] {
            // An embedded picture comes before the stand-in for missing files.
            const bool counts = embedded.empty() ? !name.empty() : FileUtils::getInstance()->fileExists(name);
            return wholeOf(counts ? TextureCache::getInstance()->addImage(name) : nullptr);
        },
        [&] { return wholeOf(unpackPicture(embedded, _plistFile.empty() ? "" : _plistFile + name)); },
    };
    for (const auto& find : sources) {
        if (const RefPtr<SpriteFrame> frame = find()) {
            setDisplayFrame(frame);
            return true;
        }
    }
    // An emitter without any picture is still valid; embedded data that could not be used is a
    // failure.
    return embedded.empty();
}

bool ParticleEmitter::initWithTotalParticles(int count) {
    // Refused before anything is changed, whereas setTotalParticles clamps such a count.
    if (count < 0 || count > kMaxTotalParticles)
        return false;
    _particles.assign(count, {});
    _totalParticles = count;
    _particleCount = 0;
    _config.mode = EmitterMode::Gravity;
    _positionType = PositionType::Free;
    _blendFunc = BlendFunc::kPremultiplied;
    _autoRemoveOnFinish = false;
    _active = true;
    return Node::init();
}

// The slots only grow: a lower total leaves the spare ones allocated. Unless the engine setting
// says otherwise, the emission rate is replaced to suit the new total. The system then starts
// over.
void ParticleEmitter::setTotalParticles(int count) {
    _totalParticles = std::clamp(count, 0, kMaxTotalParticles);
    if (size_t(_totalParticles) > _particles.size())
        _particles.resize(_totalParticles);
    if (!EngineConfig::isSBXParticleUseEmitrate())
        _config.emissionRate = _config.rateToSustain(_totalParticles);
    resetSystem();
}

void ParticleEmitter::setEmitFirstFrameEnabled(bool enabled) {
    if (enabled)
        _emitCounter = _config.emissionRate;
}

// Ends only the emission; the living particles play out their time.
void ParticleEmitter::stopSystem() {
    _active = false;
    _elapsed = _config.duration;
    _emitCounter = 0;
}

void ParticleEmitter::resetSystem() {
    _active = true;
    _elapsed = 0;
    killParticles();
}

void ParticleEmitter::setTexture(Texture* texture) {
    const Size size = texture ? texture->getContentSize() : Size();
    setTextureWithRect(texture, {{}, size}, false, {}, size);
}

// Both setTexture and setDisplayFrame come through here, so the blending is brought up to date
// with each new texture.
void ParticleEmitter::setTextureWithRect(Texture* texture, const Rect&, bool, Vec2, Size) {
    _texture = texture;
    updateBlendFunc();
}

void ParticleEmitter::setDisplayFrame(const SpriteFrame* frame) {
    if (frame)
        setTextureWithRect(frame->getTexture(), frame->getRect(), frame->isRotated(), frame->getOffset(),
                           frame->getOriginalSize());
}

void ParticleEmitter::setBlendFunc(const BlendFunc& blendFunc) {
    _blendFunc = blendFunc;
    updateBlendFunc();
}

void ParticleEmitter::onEnter() {
    Node::onEnter();
    scheduleUpdate(kUpdatePriority);
}

void ParticleEmitter::onExit() {
    unscheduleUpdate();
    Node::onExit();
}

void ParticleEmitter::fadeColors(uint8_t opacity) {
    if (!EngineConfig::getParticleOpacity())
        return;
    // The first fade saves the unfaded values, and every fade starts from them. Otherwise two
    // fades to half would add up to a quarter.
    if (!_unfaded)
        _unfaded = {_config.startColor, _config.endColor, _blendFunc};
    _config.startColor = dimmed(_unfaded->startColor, opacity / 255.0f);
    _config.endColor = dimmed(_unfaded->endColor, opacity / 255.0f);
    // An opacity of 99 blends additively, while 100 brings back the saved blending.
    _blendFunc = opacity < kAdditiveBelowOpacity ? BlendFunc::kAdditive : _unfaded->blendFunc;
}

// The point that newborns store as their origin: in world space when free, in the parent's space
// when relative, otherwise zero.
Vec2 ParticleEmitter::currentOrigin() const {
    switch (_positionType) {
    case PositionType::Free: return convertToWorldSpace({});
    case PositionType::Relative: return getPosition();
    default: return {};
    }
}

void ParticleEmitter::update(float dt) {
    // With this setting a hidden system stands still: it neither emits nor ages.
    if (!isVisible() && EngineConfig::isParticleUpdateOptimize())
        return;
    if (_active && _config.emissionRate > 0)
        emit(dt);

    // Taken after emitting and before removal, so a system that has had no particles yet is not
    // mistaken for a finished one.
    const bool hadParticles = _particleCount > 0;
    removeDead(dt);
    // Returns at once, because leaving the parent can release the last reference to the emitter.
    if (hadParticles && _particleCount == 0 && _autoRemoveOnFinish)
        return removeFromParent();

    for (Particle& particle : particles().first(_particleCount))
        particle.advance(_config, dt);
    if (isVisible())
        postStep();
}

// A negative count drops particles from the end of the living ones. The clamp keeps the total
// between 0 and the number of slots: with 8 living in 10 slots, 5 becomes 2 and -20 becomes -8.
void ParticleEmitter::addParticles(int count) {
    count = std::clamp(count, -_particleCount, int(_particles.size()) - _particleCount);
    if (count > 0)
        spawnParticles(particles().subspan(_particleCount, count), _config, currentOrigin(), Random::effects().next());
    _particleCount += count;
}

void ParticleEmitter::emit(float dt) {
    // Negative when the budget has shrunk: the excess is dropped, and the time it took to emit is given back.
    const int room = std::min(budget(), int(_particles.size())) - _particleCount;
    // Time does not build up while the system is full, so no burst follows when slots come free.
    if (room > 0)
        _emitCounter = std::max(0.0f, _emitCounter + dt);
    // Limited to the room while still a float, so that a huge product never reaches the conversion
    // to int. At 10 particles a second, a counter of 0.25 yields 2 particles and keeps 0.05
    // seconds for the next step.
    const int count = int(std::min(float(room), std::max(0.0f, _emitCounter * _config.emissionRate)));
    addParticles(count);
    _emitCounter -= float(count) / _config.emissionRate;

    _elapsed = std::max(0.0f, _elapsed + dt);
    // Checked after emitting, so a duration of 0 still emits in one step before it stops.
    if (_config.duration != EmitterConfig::kForever && _config.duration < _elapsed)
        stopSystem();
}

void ParticleEmitter::removeDead(float dt) {
    for (Particle& particle : particles().first(_particleCount))
        particle.timeToLive -= dt;
    // A dead particle trades places with the last living one, so the order is not kept. The index
    // stays put after a swap, because the particle that moved in has yet to be checked. Swapping
    // rather than overwriting preserves the atlas index of every slot.
    for (int i = 0; i < _particleCount;) {
        if (_particles[i].timeToLive > 0)
            ++i;
        else
            std::swap(_particles[i], _particles[--_particleCount]);
    }
}

} // namespace engine

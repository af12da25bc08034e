/*
 * Keeps one textured quad in step with a frame, the flips and the displayed colour, and submits it
 * when drawn. Textures, rectangles and names are first turned into a frame, and setSpriteFrame
 * takes over its texture, size and geometry together. Colour takes a separate path through
 * updateColor. A custom material is told of the frame whenever either of them changes, and when
 * enabled it may replace the program state at each draw.
 */
#include "engine/draw/Sprite.h"

#include "engine/base/EngineConfig.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteFrameCache.h"
#include "engine/render/TextureCache.h"

namespace engine {

Sprite::Sprite() {
    setAnchorPoint({0.5f, 0.5f});
    // The frame setters write only the corners of the quad, so its first colour has to come from
    // here.
    updateColor();
}

Sprite::~Sprite() = default;

bool Sprite::init() {
    return Node::init();
}

bool Sprite::init(SpriteFrame* frame) {
    if (!Node::init())
        return false;
    setSpriteFrame(frame);
    return true;
}

bool Sprite::init(Texture* texture) {
    return init(engine::create<SpriteFrame>(texture));
}

bool Sprite::init(Texture* texture, const Rect& rect) {
    return init(engine::create<SpriteFrame>(texture, rect));
}

bool Sprite::init(const std::string& pictureFile) {
    Texture* texture = TextureCache::getInstance()->addImage(pictureFile);
    return texture && init(texture);
}

Sprite* Sprite::createWithSpriteFrameName(const std::string& name) {
    Sprite* sprite = create();
    sprite->setSpriteFrame(name);
    return sprite;
}

void Sprite::setSpriteFrame(SpriteFrame* frame) {
    if (!frame)
        return;
    // Compared before _frame is replaced, so that the material hears only of a different frame.
    if (_material && frame != _frame)
        _material->setParamsTexture(frame);
    _frame = frame;
    // A plain pointer that owns nothing, so it has to change together with _frame.
    _texture = frame->getTexture();
    setContentSize(frame->getOriginalSize());
    updateQuad();
}

void Sprite::setSpriteFrame(const std::string& name) {
    SpriteFrameCache* frames = SpriteFrameCache::getInstance();
    // With the option on, a picture file of this name is put into the cache as a frame, where the
    // second look-up finds it.
    if (!frames->getSpriteFrameByName(name) && EngineConfig::getAutoAddSingleImage2Cache())
        frames->addSpriteFrame(engine::create<SpriteFrame>(TextureCache::getInstance()->addImage(name)), name);
    if (SpriteFrame* frame = frames->getSpriteFrameByName(name))
        setSpriteFrame(frame);
    else
        log::assertion("no loaded sheet has the frame " + name);
}

void Sprite::setTexture(Texture* texture) {
    if (texture)
        return setSpriteFrame(engine::create<SpriteFrame>(texture));
    // Size and quad stay as they were; draw skips the sprite because it has no texture.
    _frame = nullptr;
    _texture = nullptr;
}

void Sprite::setTexture(const std::string& pictureFile) {
    setTexture(TextureCache::getInstance()->addImage(pictureFile));
}

void Sprite::setTextureRect(const Rect& rect) {
    // The new frame has no offset and is as large as the rectangle, so the trimming of the old one
    // is gone. Without a frame there is no texture to cut from, and nothing happens.
    if (_frame)
        setSpriteFrame(engine::create<SpriteFrame>(_texture, rect, _frame->isRotated(), Vec2(), rect.size));
}

Rect Sprite::getTextureRect() const {
    return _frame ? _frame->getRect() : Rect();
}

void Sprite::setFlippedX(bool flipped) {
    _flippedX = flipped;
    updateQuad();
}

void Sprite::setFlippedY(bool flipped) {
    _flippedY = flipped;
    updateQuad();
}

Rect Sprite::getPictureBox() const {
    if (!_frame)
        return {};
    Rect box = _frame->getTrimmedBox();
    const Vec2 offset = _frame->getOffset();
    // Mirrors the place of a trimmed picture within the untrimmed size: a box from 8 to 18 in a
    // width of 20, with offset 3, moves by 6 to 2..12.
    box.origin -= Vec2(_flippedX ? offset.x : 0, _flippedY ? offset.y : 0) * 2;
    return box;
}

TexCorners Sprite::getTexCorners() const {
    return _frame ? _frame->getTexCorners().flipped(_flippedX, _flippedY) : TexCorners();
}

void Sprite::updateQuad() {
    _quad.setRect(getPictureBox());
    _quad.setTexCorners(getTexCorners());
}

void Sprite::setOpacityModifyRGB(bool modify) {
    _opacityModifyRGB = modify;
    updateColor();
}

void Sprite::updateColor() {
    _quad.setColor(vertexColor(getDisplayedColor(), getDisplayedOpacity(), _opacityModifyRGB));
}

void Sprite::setProgram(Program* program) {
    setProgramState(ProgramState::shared(program));
}

void Sprite::setCustomMaterial(const std::string& path) {
    // A file that exists but gives no material leaves the current one in place.
    if (!FileUtils::getInstance()->fileExists(path))
        setCustomMaterial(static_cast<Material*>(nullptr));
    else if (Material* material = Material::load(path))
        setCustomMaterial(material);
}

void Sprite::setCustomMaterial(Material* material) {
    if (material == _material)
        return;
    _material = material;
    // A material that comes before any frame gets its texture later, from setSpriteFrame.
    if (material && _frame)
        material->setParamsTexture(_frame);
}

Material* Sprite::getCustomMaterial() const {
    return _material;
}

DrawState Sprite::prepareDrawState(const Renderer& renderer) {
    // Runs before the state is put together, because use is handed _blendFunc, which the state
    // reads afterwards. Without a state from the material the sprite's own is drawn with.
    ProgramState* imposed =
        _materialEnabled && _material ? _material->use(renderer.getFrameDelta(), _blendFunc) : nullptr;
    return {_texture, imposed ? imposed : getProgramState(), _blendFunc, getGlobalZOrder()};
}

void Sprite::draw(Renderer& renderer, const Mat4& transform, uint32_t) {
    if (_texture)
        renderer.addQuad(prepareDrawState(renderer), _quad, transform);
}

} // namespace engine

#include "Classes/Scene/ProgressBar.h"

#include "engine/draw/Sprite.h"

#include <algorithm>

using namespace engine;

ProgressBar* ProgressBar::create(const char* first, const char* second, const char* thumb, Orientation orientation) {
    return engine::create<ProgressBar>(first, second, thumb, orientation);
}

bool ProgressBar::init(const char* first, const char* second, const char* thumb, Orientation orientation) {
    _orientation = orientation;
    setTag(orientation);
    if (orientation == kPortrait)
        std::swap(first, second);
    setContentSize(addPart(first, {0, 0})->getContentSize());
    _fill = addPart(second, {0, 0});
    _wholeFill = _fill->getTextureRect();
    if (thumb)
        _thumb = addPart(thumb, {0.5f, 0.5f});
    setPercentage(_percentage);
    return true;
}

Sprite* ProgressBar::addPart(const char* frame, Vec2 anchor) {
    auto* sprite = Sprite::createWithSpriteFrameName(frame);
    sprite->setAnchorPoint(anchor);
    addChild(sprite);
    return sprite;
}

void ProgressBar::setPercentage(float percentage) {
    _percentage = percentage;
    const Size filled = getContentSize() * std::clamp(percentage / 100, 0.0f, 1.0f);
    Rect crop = _wholeFill;
    Vec2 end = getContentSize().center();
    if (_orientation == kLandscape) {
        end.x = crop.size.width = std::min(filled.width, crop.size.width);
    } else {
        end.y = crop.size.height = std::min(filled.height, crop.size.height);
        crop.origin.y = _wholeFill.maxY() - crop.size.height; // Rows count from the top, the bar grows from below.
    }
    _fill->setTextureRect(crop);
    if (_thumb)
        _thumb->setPosition(end);
}

/*
 * Turns a finger position into a whole percent and draws the slider from it. The setters only
 * store their value and call refresh, which derives sizes, pictures and the ball's place from the
 * stored state. It uses the three sprites unchecked, so init must have made them before a setter
 * runs.
 */
#include "engine/ui/Slider.h"

#include "engine/draw/NineSliceSprite.h"

#include <algorithm>

namespace engine {

bool Slider::init() {
    _bar = engine::create<NineSliceSprite>();
    _progressBar = engine::create<NineSliceSprite>();
    _ball = engine::create<Sprite>();
    _bar->setAnchorPoint({});
    _progressBar->setAnchorPoint({});
    addProtectedChild(_bar, -1);
    addProtectedChild(_progressBar, -1);
    addProtectedChild(_ball, -1);
    return Widget::init();
}

void Slider::loadPicture(Picture picture, const std::string& name, TextureSource source) {
    _pictures[static_cast<size_t>(picture)] = findPicture(name, source);
    refresh();
}

void Slider::setPercent(int percent) {
    _percent = std::clamp(percent, 0, 100);
    refresh();
}

// The ball is positioned at the end of the filled part and can overhang the content rectangle, so
// a touch on it counts as well.
bool Slider::hitTest(const Vec2& worldPoint) const {
    return Widget::hitTest(worldPoint) || _ball->containsWorldPoint(worldPoint);
}

void Slider::onDragged(const Touch& touch) {
    const float width = getContentSize().width;
    if (width <= 0)
        return;
    const int before = _percent;
    // Rounds to the nearest percent: x 51 on a width of 200 gives 25.5 and so 26, while x 250
    // gives 125, which setPercent cuts to 100.
    setPercent(static_cast<int>(std::lround(100 * convertTouchToNodeSpace(&touch).x / width)));
    if (_percent != before)
        sendEvent(PercentChanged);
}

void Slider::refresh() {
    const Size size = getContentSize();
    const float filled = size.width * static_cast<float>(_percent) / 100;
    _bar->setSpriteFrame(picture(Picture::Bar));
    _bar->setPreferredSize(size);
    _progressBar->setSpriteFrame(picture(Picture::ProgressBar));
    _progressBar->setPreferredSize({filled, size.height});
    _progressBar->setVisible(_percent > 0);

    // The disabled picture wins over the pressed one; if the chosen picture was not loaded, the
    // plain ball stands in.
    SpriteFrame* ball = picture(!isBright()   ? Picture::DisabledBall
                                : isPressed() ? Picture::PressedBall
                                              : Picture::Ball);
    _ball->setSpriteFrame(ball ? ball : picture(Picture::Ball));
    _ball->setPosition(filled, size.height / 2);
}

} // namespace engine

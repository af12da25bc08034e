/*
 * Holds the percent and the pictures from which the slider is drawn. The base class drives it
 * through the overrides: hitTest decides whether a touch is taken, onDragged changes the percent,
 * and refresh redraws the parts.
 */
#pragma once

#include "engine/ui/Widget.h"

#include <array>

namespace engine {

class NineSliceSprite;
class Sprite;

/// A ball on a bar, from 0 to 100 percent. The bars stretch to the content size.
class Slider : public Widget {
public:
    enum EventType { PercentChanged = 0 };
    enum class Picture { Bar, ProgressBar, Ball, PressedBall, DisabledBall };

    static Slider* create() { return engine::create<Slider>(); }

    bool init() override;

    void loadPicture(Picture picture, const std::string& name, TextureSource source);
    void setPercent(int percent);
    int getPercent() const { return _percent; }

protected:
    void refresh() override;
    bool hitTest(const Vec2& worldPoint) const override;
    void onDragged(const Touch& touch) override;

private:
    SpriteFrame* picture(Picture which) const { return _pictures[static_cast<size_t>(which)]; }

    // Indexed by Picture, so a new enumerator needs a larger array; an entry is null until
    // loadPicture fills it.
    std::array<RefPtr<SpriteFrame>, 5> _pictures;
    RefPtr<NineSliceSprite> _bar;
    RefPtr<NineSliceSprite> _progressBar;
    RefPtr<Sprite> _ball;
    int _percent = 0;
};

} // namespace engine

#pragma once

#include "engine/text/Localization.h"
#include "engine/ui/PressControl.h"

#include <array>
#include <optional>

namespace engine {

class Label;
class NineSliceSprite;
class SpriteFrame;

/// A button with a stretched background and a title. What a state does not set, it takes from the normal state.
/// Without a preferred size the button is as large as its background, or failing that its title.
class ControlButton : public PressControl {
public:
    static ControlButton* create() { return engine::create<ControlButton>(); }

    bool init() override;
    void needsLayout() override;

    void setTitleForState(const std::string& title, ControlState state);
    std::string getTitleForState(ControlState state) const;
    void setTitleTTFForState(const std::string& font, ControlState state);
    void setTitleTTFSizeForState(float size, ControlState state);
    void setTitleColorForState(Color3B color, ControlState state);
    /// Null changes nothing.
    void setBackgroundSpriteFrameForState(SpriteFrame* frame, ControlState state);
    void setLabelAnchorPoint(Vec2 anchor);

    Label* getTitleLabel() const { return _title; }
    NineSliceSprite* getBackgroundSprite() const { return _background; }

    void setLocalizationModel(const LocalizationModel& model) { _model = model; }
    const LocalizationModel& getLocalizationModel() const { return _model; }
    void setLocalizationModelV2(const LocalizationModelV2& model) { _modelV2 = model; }
    const LocalizationModelV2& getLocalizationModelV2() const { return _modelV2; }

private:
    struct Look {
        std::optional<std::string> title;
        std::optional<std::string> font;
        std::optional<float> fontSize;
        std::optional<Color3B> color;
        std::optional<RefPtr<SpriteFrame>> background;
    };

    template <class T>
    void set(std::optional<T> Look::*part, ControlState state, T value);
    template <class T>
    T get(std::optional<T> Look::*part, ControlState state, T fallback = {}) const;
    void layOutTitle(ControlState state);

    std::array<Look, 3> _looks;
    RefPtr<Label> _title;
    RefPtr<NineSliceSprite> _background;
    LocalizationModel _model;
    LocalizationModelV2 _modelV2;
};

} // namespace engine

/*
 * Declares a two-state widget that keeps one optional picture for each look and announces its
 * changes on click.
 */
#pragma once

#include "engine/ui/Widget.h"

#include <array>

namespace engine {

class Sprite;

class CheckBox : public Widget {
public:
    enum EventType { Selected = 0, Unselected = 1 };
    // The values index `_pictures`, so a further one needs a larger array there.
    enum class Picture { Background, SelectedBackground, DisabledBackground, Mark, DisabledMark };

    static CheckBox* create() { return engine::create<CheckBox>(); }

    bool init() override;

    /// The plain background gives the box its size.
    void loadPicture(Picture picture, const std::string& name, TextureSource source);
    void setSelected(bool isSelected);
    bool isSelected() const { return _selected; }

protected:
    void refresh() override;
    void onClicked() override;

private:
    SpriteFrame* pictureOr(Picture wanted, Picture fallback) const;

    // A null entry makes `pictureOr` fall back to the plain background or mark.
    std::array<RefPtr<SpriteFrame>, 5> _pictures;
    RefPtr<Sprite> _background;
    RefPtr<Sprite> _mark;
    bool _selected = false;
};

} // namespace engine

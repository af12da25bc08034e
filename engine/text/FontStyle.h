#pragma once

#include "engine/base/Color.h"
#include "engine/base/Geometry.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {

/// The look of an outline font, as a ".font" file gives it. Every line and field may be missing:
///
///     info size=36 lineHeight=1.2 tracking=0.5
///     face file="Rounded.ttf"
///     face file="Japanese.otf" language=ja
///     fill color=ffffff bottom=ffe080 grow=0.8
///     outline width=3 color=402060
///     shadow x=0 y=-3 blur=2 color=00000080
///
/// A character comes from the first face that has it; faces meant for other languages than the player's are asked last,
/// and those of the system font follow every style's own. In the file lengths are points at `size`; here they are in
/// em, since they scale with the text.
struct FontStyle {
    struct Face {
        std::string file;
        std::string language;
    };

    std::vector<Face> faces;
    float size = 24;
    float lineHeight = 1.2f;
    float tracking = 0;

    /// The fill shades from the top of the capitals to the baseline.
    Color4B topColor{255, 255, 255, 255};
    Color4B bottomColor{255, 255, 255, 255};
    /// Fattens the glyphs and rounds their corners.
    float grow = 0;

    float outlineWidth = 0;
    Color4B outlineColor{0, 0, 0, 255};

    Vec2 shadowOffset;
    float shadowBlur = 0;
    Color4B shadowColor{0, 0, 0, 0};

    /// Face files are relative to `folder`. Throws for a text that is cut short or empty.
    static FontStyle parse(std::string_view text, const std::string& folder);
};

} // namespace engine

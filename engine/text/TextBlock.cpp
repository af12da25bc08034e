#include "engine/text/TextBlock.h"

#include "engine/text/Paragraph.h"

#include <limits>

namespace engine {
namespace {

constexpr float kUnlimited = std::numeric_limits<float>::infinity();
constexpr float kShrinkStep = 0.96f;
/// Below this share of its size a text rather breaks a long word than shrinks further.
constexpr float kBreakWordsBelow = 0.6f;
constexpr float kSmallestShare = 0.2f;

float limit(float length) {
    return length > 0 ? length : kUnlimited;
}

/// The share of the spare room that lies left of or above the text.
template <typename Alignment>
float shareBefore(Alignment alignment) {
    return float(std::clamp(int(alignment), 0, 2)) / 2;
}

/// The lines of a text at one width; lengths are in em.
struct Lines {
    std::vector<std::pair<const Paragraph*, Paragraph::Line>> lines;
    float width = 0;
    float height = 0;
};

Lines breakLines(const std::vector<Paragraph>& paragraphs, float width, bool breakWords, float lineHeight, float gap) {
    Lines result;
    for (const Paragraph& paragraph : paragraphs) {
        for (const Paragraph::Line& line : paragraph.breakLines(width, breakWords)) {
            result.lines.emplace_back(&paragraph, line);
            result.width = std::max(result.width, line.width);
        }
    }
    result.height = float(result.lines.size()) * (lineHeight + gap) - gap;
    return result;
}

} // namespace

TextBlock::TextBlock(std::string_view text, const Font& font, float fontSize, const TextBox& box) : _font(font) {
    const std::vector<Paragraph> paragraphs = Paragraph::split(text, font);
    const Font::Metrics& metrics = font.getMetrics();
    const float gap = box.lineSpacing / fontSize;
    const float wrapWidth = box.wrap ? limit(box.dimensions.width) : kUnlimited;
    const float widest = std::min(limit(box.dimensions.width), limit(box.maxWidth));
    const float highest = limit(box.dimensions.height);

    Lines broken;
    float em = fontSize;
    for (float share = 1; share >= kSmallestShare; share *= kShrinkStep) {
        const float tried = fontSize * share;
        broken = breakLines(paragraphs, wrapWidth / tried, share < kBreakWordsBelow, metrics.lineHeight, gap);
        // These lines fit exactly at this size. If that is far below the tried one, other lines may do better.
        em = std::min({fontSize, widest / broken.width, highest / std::max(broken.height, 0.0f)});
        if (em >= tried || wrapWidth == kUnlimited)
            break;
    }

    _layout.fontSize = em;
    _layout.size = {box.dimensions.width > 0 ? box.dimensions.width : broken.width * em,
                    box.dimensions.height > 0 ? box.dimensions.height : broken.height * em};
    const Size room(_layout.size.width / em, _layout.size.height / em);
    float baseline = room.height - (room.height - broken.height) * shareBefore(box.vAlignment) - metrics.ascent;
    for (const auto& [paragraph, line] : broken.lines) {
        paragraph->place(line, {(room.width - line.width) * shareBefore(box.hAlignment), baseline}, _layout.glyphs);
        _layout.baselines.push_back(baseline);
        baseline -= metrics.lineHeight + gap;
    }
}

std::span<TextSprite> TextBlock::getSprites(float density) {
    if (density != _density) {
        _density = density;
        _sprites = _font.makeSprites(_layout, density);
    }
    return _sprites;
}

} // namespace engine

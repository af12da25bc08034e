#include "engine/text/Paragraph.h"

#include <fribidi.h>
#include <hb.h>

#include <numeric>

namespace engine {
namespace {

constexpr std::u32string_view kBlanks = U" \u200B\u3000";
constexpr std::u32string_view kNeverStartsLine = U"!?,.:;)%»…、。，．：；！？）」』】》ーっゃゅょァィゥェォッャュョ々ๆ";
constexpr std::u32string_view kNeverEndsLine = U"(«（「『【《";
/// Thai has no blanks between words, but a syllable surely starts before or ends after these.
constexpr std::u32string_view kStartsThaiSyllable = U"เแโใไ";
constexpr std::u32string_view kEndsThaiSyllable = U"ะำๆ";
/// A Japanese phrase is a word and the hiragana that trail it. These mostly lie inside one: お金, 3つ目, 読み込む.
constexpr std::u32string_view kInsideJapanesePhrase = U"おごつっみ";
constexpr std::u32string_view kEndsJapanesePhrase = U"を、。！？：）」』";

/// How well a line ends at a place.
enum class Gap { None, InsideWord, BetweenWords };

bool isAmong(char32_t character, std::u32string_view set) {
    return set.find(character) != set.npos;
}

/// Chinese and Japanese characters with their punctuation.
bool isIdeographic(char32_t character) {
    return (character >= 0x2E80 && character <= 0x9FFF) || (character >= 0xFF00 && character <= 0xFFEF);
}

bool isHiragana(char32_t character) {
    return character >= 0x3041 && character <= 0x309F;
}

bool endsJapanesePhrase(char32_t before, char32_t after) {
    return isAmong(before, kEndsJapanesePhrase) ||
           (isHiragana(before) && !isHiragana(after) && !isAmong(before, kInsideJapanesePhrase));
}

Gap gapBetween(char32_t before, char32_t after, bool isJapanese) {
    if (isAmong(after, kBlanks) || isAmong(after, kNeverStartsLine) || isAmong(before, kNeverEndsLine))
        return Gap::None;
    if (isAmong(before, kBlanks) || before == U'-')
        return Gap::BetweenWords;
    if (isIdeographic(before) || isIdeographic(after))
        return !isJapanese || endsJapanesePhrase(before, after) ? Gap::BetweenWords : Gap::InsideWord;
    return isAmong(after, kStartsThaiSyllable) || isAmong(before, kEndsThaiSyllable) ? Gap::InsideWord : Gap::None;
}

/// Broken sequences become the replacement character.
std::u32string decodeUtf8(std::string_view text) {
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), 0, -1);
    unsigned count = 0;
    const hb_glyph_info_t* characters = hb_buffer_get_glyph_infos(buffer, &count);
    std::u32string decoded(count, 0);
    std::transform(characters, characters + count, decoded.begin(), [](const auto& info) { return info.codepoint; });
    hb_buffer_destroy(buffer);
    return decoded;
}

std::vector<signed char> bidiLevels(const std::u32string& text) {
    std::vector<FriBidiLevel> levels(text.size());
    FriBidiParType direction = FRIBIDI_PAR_ON;
    if (!text.empty() && !fribidi_log2vis(reinterpret_cast<const FriBidiChar*>(text.data()), int(text.size()),
                                          &direction, nullptr, nullptr, nullptr, levels.data()))
        std::ranges::fill(levels, 0);
    return levels;
}

} // namespace

std::vector<Paragraph> Paragraph::split(std::string_view text, const Font& font) {
    std::u32string decoded = decodeUtf8(text);
    std::erase(decoded, U'\r');
    std::ranges::replace(decoded, U'\t', U' ');

    std::vector<Paragraph> paragraphs;
    for (size_t begin = 0; begin <= decoded.size();) {
        const size_t end = std::min(decoded.find(U'\n', begin), decoded.size());
        paragraphs.emplace_back(decoded.substr(begin, end - begin), font);
        begin = end + 1;
    }
    return paragraphs;
}

Paragraph::Paragraph(std::u32string text, const Font& font)
    : _text(std::move(text)), _levels(bidiLevels(_text)), _widthBefore(_text.size() + 1) {
    for (size_t begin = 0, end = 0; begin < _text.size(); begin = end) {
        while (end < _text.size() && _levels[end] == _levels[begin])
            ++end;
        font.shape(_text, begin, end, _levels[begin] % 2 != 0, _glyphs);
    }
    std::ranges::stable_sort(_glyphs, {}, &Glyph::cluster);

    for (const Glyph& glyph : _glyphs)
        _widthBefore[glyph.cluster + 1] += glyph.advance;
    std::partial_sum(_widthBefore.begin(), _widthBefore.end(), _widthBefore.begin());
}

std::span<const Glyph> Paragraph::glyphsOf(size_t character) const {
    return std::ranges::equal_range(_glyphs, uint32_t(character), {}, &Glyph::cluster);
}

Paragraph::Line Paragraph::lineOf(size_t begin, size_t end) const {
    // The blanks that end the paragraph were put there on purpose.
    if (end < _text.size()) {
        while (end > begin && isAmong(_text[end - 1], kBlanks))
            --end;
    }
    return {begin, end, _widthBefore[end] - _widthBefore[begin]};
}

std::vector<Paragraph::Line> Paragraph::breakLines(float width, bool breakWords) const {
    std::vector<Line> lines;
    size_t begin = 0;
    size_t lastChance = 0;
    size_t lastResort = 0;
    const bool isJapanese = std::ranges::any_of(_text, isHiragana);
    for (size_t i = 1; i < _text.size(); ++i) {
        if (const Gap gap = gapBetween(_text[i - 1], _text[i], isJapanese); gap != Gap::None)
            (gap == Gap::BetweenWords ? lastChance : lastResort) = i;
        if (isAmong(_text[i], kBlanks) || _widthBefore[i + 1] - _widthBefore[begin] <= width)
            continue;
        if (lastChance <= begin)
            lastChance = lastResort;
        if (lastChance <= begin && breakWords && !glyphsOf(i).empty())
            lastChance = i;
        if (lastChance > begin) {
            lines.push_back(lineOf(begin, lastChance));
            begin = lastChance;
        }
    }
    lines.push_back(lineOf(begin, _text.size()));
    return lines;
}

std::vector<size_t> Paragraph::visualOrder(const Line& line) const {
    std::vector<size_t> order(line.end - line.begin);
    std::iota(order.begin(), order.end(), line.begin);
    if (order.empty())
        return order;

    // From the deepest level outwards, every stretch at that level or deeper is turned round.
    for (int level = std::ranges::max(_levels); level > 0; --level) {
        const auto isDeep = [&](size_t character) { return _levels[character] >= level; };
        for (auto begin = order.begin(); begin != order.end();) {
            begin = std::find_if(begin, order.end(), isDeep);
            const auto end = std::find_if_not(begin, order.end(), isDeep);
            std::reverse(begin, end);
            begin = end;
        }
    }
    return order;
}

void Paragraph::place(const Line& line, Vec2 pen, std::vector<Glyph>& placed) const {
    for (const size_t character : visualOrder(line)) {
        for (Glyph glyph : glyphsOf(character)) {
            glyph.position += pen;
            pen.x += glyph.advance;
            placed.push_back(glyph);
        }
    }
}

} // namespace engine

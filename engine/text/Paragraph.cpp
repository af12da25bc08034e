#include "engine/text/Paragraph.h"

#include <fribidi.h>
#include <hb.h>

#include <numeric>

namespace engine {
namespace {

constexpr std::u32string_view kBlanks = U" \u200B\u3000";
constexpr std::u32string_view kNeverStartsLine =
    U"!?,.:;)%»…–—、。，．：；！？）」』】》ーぁぃぅぇぉっゃゅょァィゥェォッャュョ々ๆ";
constexpr std::u32string_view kNeverEndsLine = U"(«（「『【《";
constexpr std::u32string_view kCommas = U",:;、，：；،؛";
constexpr std::u32string_view kStops = U"!?.…。．！？؟।";
/// Thai has no blanks between words, but a syllable surely starts before or ends after these.
constexpr std::u32string_view kStartsThaiSyllable = U"เแโใไ";
constexpr std::u32string_view kEndsThaiSyllable = U"ะำๆ";
/// A Japanese phrase is a word and the hiragana that trail it. These mostly lie inside one: お金, 3つ目, 読み込む.
constexpr std::u32string_view kInsideJapanesePhrase = U"おごつっじきぎしちびみり";
constexpr std::u32string_view kEndsJapanesePhrase = U"を）」』";
/// These mostly end a Chinese word, as a doubled character does: 亮的, 打中, 泡泡.
constexpr std::u32string_view kEndsChineseWord = U"的了着们个次中住成除吧吗呢";

/// How well a line ends at a place.
enum class Gap { None, InsideWord, BetweenWords, AfterComma, AfterStop };

/// What lines cost. The blank share of a line is squared, so that even lines cost least. A stop at a line's end makes
/// up for some raggedness, and a whole word for any number of lines.
constexpr double kLineCost = 10;
constexpr double kOverhangCost = 1e9;
/// Costs that differ by less are equal, and rounding does not choose between them: the earlier lines are the shorter.
constexpr double kLeastDifference = 1e-5;

double costOf(Gap gap) {
    switch (gap) {
    case Gap::AfterStop: return 0;
    case Gap::AfterComma: return 0.15;
    case Gap::BetweenWords: return 0.3;
    case Gap::InsideWord: return 1e3;
    default: return 1e5;
    }
}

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

bool mayEndChineseWord(char32_t before, char32_t after) {
    return before != after && !isAmong(after, kEndsChineseWord);
}

/// Where the last word before `place` ends.
size_t endOfWords(const std::u32string& text, size_t place) {
    return text.find_last_not_of(kBlanks, place - 1) + 1;
}

/// Before the character at `place`, which is no blank.
Gap gapAt(const std::u32string& text, size_t place, bool isJapanese) {
    const char32_t after = text[place];
    if (isAmong(after, kNeverStartsLine))
        return Gap::None;
    const size_t end = endOfWords(text, place);
    const char32_t before = end == 0 ? U' ' : text[end - 1];
    if (isAmong(before, kNeverEndsLine))
        return Gap::None;

    const bool isSpaced = end != place;
    const bool isDense = isIdeographic(before) || isIdeographic(after);
    if (!isSpaced && !isDense) {
        const bool mayBreak =
            before == U'-' || isAmong(after, kStartsThaiSyllable) || isAmong(before, kEndsThaiSyllable);
        return mayBreak ? Gap::InsideWord : Gap::None;
    }
    if (isAmong(before, kStops))
        return Gap::AfterStop;
    if (isAmong(before, kCommas))
        return Gap::AfterComma;
    // A number stays with what it counts.
    if (before >= U'0' && before <= U'9')
        return Gap::InsideWord;
    const bool endsWord =
        isSpaced || (isJapanese ? endsJapanesePhrase(before, after) : mayEndChineseWord(before, after));
    return endsWord ? Gap::BetweenWords : Gap::InsideWord;
}

/// A place where a line may end and the next one begin, with the cheapest lines up to there.
struct Break {
    size_t place = 0;
    float lineEnd = 0;
    float nextLine = 0;
    double cost = 0;
    size_t previous = 0;
};

double costOfLine(const Break& from, const Break& to, float width) {
    const double blank = 1 - double(to.lineEnd - from.nextLine) / width;
    return from.cost + kLineCost + (blank < 0 ? -blank * kOverhangCost : blank * blank);
}

/// Finds the cheapest lines up to each break, whose `cost` holds its own alone at first.
///
/// The longer a line is, the more a further word costs it. So where a later beginning is better for one end, it is
/// better for all ends behind: every beginning is best for one stretch of ends, and the stretches lie in its order.
void chooseLines(std::vector<Break>& breaks, float width) {
    struct Beginning {
        size_t index;
        size_t firstEnd;
    };
    std::vector<Beginning> beginnings{{0, 1}};
    size_t current = 0;
    for (size_t i = 1; i < breaks.size(); ++i) {
        while (current + 1 < beginnings.size() && beginnings[current + 1].firstEnd <= i)
            ++current;
        breaks[i].previous = beginnings[current].index;
        breaks[i].cost += costOfLine(breaks[breaks[i].previous], breaks[i], width);

        const auto isBetterFrom = [&](const Beginning& old, const Break& end) {
            return costOfLine(breaks[i], end, width) + kLeastDifference < costOfLine(breaks[old.index], end, width);
        };
        while (beginnings.back().firstEnd > i && isBetterFrom(beginnings.back(), breaks[beginnings.back().firstEnd]))
            beginnings.pop_back();
        const auto ends =
            std::ranges::subrange(breaks.begin() + std::max(i + 1, beginnings.back().firstEnd), breaks.end());
        const auto firstEnd =
            std::ranges::partition_point(ends, [&](const Break& end) { return !isBetterFrom(beginnings.back(), end); });
        if (firstEnd != breaks.end())
            beginnings.push_back({i, size_t(firstEnd - breaks.begin())});
    }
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
    if (end < _text.size())
        end = std::max(begin, endOfWords(_text, end));
    return {begin, end, _widthBefore[end] - _widthBefore[begin]};
}

std::vector<Paragraph::Line> Paragraph::breakLines(float width, bool breakWords) const {
    if (_widthBefore.back() <= width)
        return {lineOf(0, _text.size())};

    std::vector<Break> breaks(1);
    const auto addBreak = [&](size_t place, Gap gap) {
        breaks.push_back({place, _widthBefore[endOfWords(_text, place)], _widthBefore[place], costOf(gap)});
    };
    const bool isJapanese = std::ranges::any_of(_text, isHiragana);
    for (size_t place = 1; place < _text.size(); ++place) {
        // Without a glyph it is part of what stands before it, unless that is a blank alone: then the font lacks it.
        const bool followsBlank = isAmong(_text[place - 1], kBlanks) && glyphsOf(place - 1).size() <= 1;
        const bool isPart = glyphsOf(place).empty() && !followsBlank;
        if (isAmong(_text[place], kBlanks) || isPart)
            continue;
        if (const Gap gap = gapAt(_text, place, isJapanese); gap != Gap::None || breakWords)
            addBreak(place, gap);
    }
    addBreak(_text.size(), Gap::AfterStop);
    chooseLines(breaks, width);

    std::vector<Line> lines;
    for (size_t i = breaks.size() - 1; i > 0; i = breaks[i].previous)
        lines.push_back(lineOf(breaks[breaks[i].previous].place, breaks[i].place));
    std::ranges::reverse(lines);
    return lines;
}

std::vector<size_t> Paragraph::visualOrder(const Line& line) const {
    std::vector<size_t> order(line.end - line.begin);
    std::iota(order.begin(), order.end(), line.begin);
    if (order.empty())
        return order;

    // From the deepest level outwards, every stretch at that level or deeper is turned round.
    const int deepest = std::ranges::max(std::span(_levels).subspan(line.begin, order.size()));
    for (int level = deepest; level > 0; --level) {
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

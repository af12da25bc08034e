/*
 * Reads texts, each a "[key]" line followed by a line per language, and emits them as property
 * lists: a table for each language and two files with all languages at once. All sources fill the
 * same map, so a key must be unique across them, and the output is made only after the last
 * source. Along the way the characters of the translations are noted.
 */
#include "tools/builder/text/Texts.h"

#include "tools/builder/Plist.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace tools {

namespace {

struct Language {
    std::string_view code;
    std::string_view name;
    std::string_view newerCode; ///< What some devices report instead.
};

// A source line starts with the first code; the newer one is not accepted there.
constexpr Language kLanguages[] = {
    {"en", "English"},    {"zh", "Chinese"}, {"de", "German"},
    {"ru", "Russian"},    {"fr", "French"},  {"tl", "Filipino", "fil"},
    {"ko", "Korean"},     {"ms", "Malay"},   {"pt", "Portuguese"},
    {"ja", "Japanese"},   {"th", "Thai"},    {"es", "Spanish"},
    {"it", "Italian"},    {"hi", "Hindi"},   {"in", "Indonesian", "id"},
    {"vi", "Vietnamese"}, {"ar", "Arabic"},
};

struct Text {
    Location where;
    std::map<std::string, std::string> byCode;
};
using Texts = std::map<std::string, Text>;

void readTranslation(Text& text, std::string_view line) {
    const auto parts = cut(line, ' ');
    // A line without a space is looked up as "", which matches no code, so parts has a value once
    // this check is passed.
    const auto* language = std::ranges::find(kLanguages, parts ? parts->first : "", &Language::code);
    if (language == std::end(kLanguages))
        throw BadValue("a line is \"[key]\", or a language code and its text");
    const std::string translation = replaceAll(parts->second, "\\n", "\n");
    if (!text.byCode.emplace(language->code, translation).second)
        throw BadValue("the text has a line for " + std::string(language->name) + " already");
    // The text is stored under both codes, so "tl" also fills "fil".
    if (!language->newerCode.empty())
        text.byCode.emplace(language->newerCode, translation);
}

void readTexts(const Source& source, Texts& texts, Characters& characters) {
    // Points into the map, whose entries stay in place while others are added. It is null until
    // the first key.
    Text* text = nullptr;
    for (const auto& [line, where] : source.lines()) {
        if (line.starts_with('[') && line.ends_with(']')) {
            const auto [entry, isNew] = texts.try_emplace(std::string(line.substr(1, line.size() - 2)), Text{where});
            if (!isNew)
                throw SourceError(where, "the key is taken at " + entry->second.where.text());
            text = &entry->second;
        } else if (text) {
            located(where, [&] { readTranslation(*text, line); });
            // The whole line is noted, with its language code, but the keys are not.
            characters.note(line, where);
        } else {
            throw SourceError(where, "\"[key]\" must come first");
        }
    }
}

Json tableOf(const Texts& texts, const Language& language) {
    Json table = Json::object();
    for (const auto& [key, text] : texts) {
        // English is required of each text because it fills in for the languages that are absent:
        // a text with only "en" and "de" shows English in the French table.
        if (!text.byCode.contains("en"))
            throw SourceError(text.where, "the text has no English");
        const auto own = text.byCode.find(std::string(language.code));
        table[key] = own != text.byCode.end() ? own->second : text.byCode.at("en");
    }
    return table;
}

void emitTexts(Build& build, const Texts& texts) {
    // The output comes from many places, so the first text's stands for all. There must be at
    // least one text, which buildTexts checks.
    const Location& where = texts.begin()->second.where;
    Json firstForm;
    Json secondForm;
    for (const Language& language : kLanguages) {
        build.emit("text_" + std::string(language.name) + ".plist", toPlist(tableOf(texts, language)), where);
        secondForm["lans"].push_back(language.code);
    }
    for (const auto& [key, text] : texts) {
        firstForm[key] = text.byCode;
        // The first form maps each key to its translations; the second is an array of objects with
        // one key each.
        secondForm["localization"].push_back(Json::object({{key, text.byCode}}));
    }
    build.emit("KivLocalization.plist", toPlist(firstForm), where);
    build.emit("texts.plist", toPlist(secondForm), where);
}

} // namespace

std::set<std::string> buildTexts(Build& build, Characters& characters) {
    Texts texts;
    for (const Source* source : build.sources.under("texts", ".txt"))
        build.attempt([&] { readTexts(*source, texts, characters); });
    if (!texts.empty())
        build.attempt([&] { emitTexts(build, texts); });

    std::set<std::string> keys;
    for (const auto& [key, text] : texts)
        keys.insert(key);
    return keys;
}

} // namespace tools

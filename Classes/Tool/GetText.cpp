/*
 * Loads one table of texts for the device's language and looks them up by id. updateSearchPaths
 * must run before getStr, which until then returns each id as it is.
 */
#include "Classes/Tool/GetText.h"

#include "engine/base/Device.h"
#include "engine/files/Plist.h"

using namespace engine;

namespace {

const char* languageName(std::string_view code) {
    static constexpr std::pair<std::string_view, const char*> kLanguages[] = {
        {"zh", "Chinese"},  {"de", "German"},     {"ru", "Russian"},    {"fr", "French"},
        {"tl", "Filipino"}, {"ko", "Korean"},     {"ms", "Malay"},      {"pt", "Portuguese"},
        {"ja", "Japanese"}, {"th", "Thai"},       {"es", "Spanish"},    {"it", "Italian"},
        {"hi", "Hindi"},    {"in", "Indonesian"}, {"vi", "Vietnamese"}, {"ar", "Arabic"}};
    // Codes are compared whole, so one with a region, such as "pt-BR", falls through to English.
    for (const auto& [known, name] : kLanguages)
        if (known == code)
            return name;
    return "English";
}

} // namespace

GetText* GetText::Shared() {
    static auto* texts = new GetText;
    return texts;
}

void GetText::updateSearchPaths() {
    _language = languageName(Device::current().languageCode());
    const Value table = readPlist("text_" + _language + ".plist");
    // emplace keeps an entry that already exists, so without this the texts of an earlier language
    // would win over the new ones.
    _texts.clear();
    for (const auto& [id, text] : table.asValueMap())
        _texts.emplace(id, text.asString());
}

std::string GetText::getStr(const std::string& id) const {
    const auto entry = _texts.find(id);
    return entry == _texts.end() ? id : entry->second;
}

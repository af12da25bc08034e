/*
 * Holds the one device record and reduces the platform's language code to an enum value: the code
 * is cut and renamed first, then looked up.
 */
#include "engine/base/Device.h"

#include <map>

namespace engine {

Device& Device::current() {
    // It is not deleted, so code that runs during program exit can still use it.
    static auto* device = new Device;
    return *device;
}

std::string Device::languageCode() const {
    const std::string code = fullLanguageCode.substr(0, fullLanguageCode.find_first_of("-_."));
    // Phones still report the older codes of these two.
    if (code == "id")
        return "in";
    // Cut to two letters, "fil" would become "fi" and miss the table's "tl".
    return code == "fil" ? "tl" : code.substr(0, 2);
}

Language Device::language() const {
    using enum Language;
    const std::map<std::string_view, Language> languages = {
        {"zh", Chinese}, {"fr", French},     {"it", Italian},    {"de", German},     {"es", Spanish}, {"ru", Russian},
        {"ko", Korean},  {"ja", Japanese},   {"hu", Hungarian},  {"pt", Portuguese}, {"ar", Arabic},  {"pl", Polish},
        {"tr", Turkish}, {"uk", Ukrainian},  {"ro", Romanian},   {"bg", Bulgarian},  {"th", Thai},    {"hi", Hindi},
        {"ms", Malay},   {"in", Indonesian}, {"vi", Vietnamese}, {"tl", Filipino}};
    const auto found = languages.find(languageCode());
    // A language outside the table counts as English.
    return found != languages.end() ? found->second : English;
}

} // namespace engine

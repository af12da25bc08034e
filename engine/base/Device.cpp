#include "engine/base/Device.h"

#include <map>

namespace engine {

Device& Device::current() {
    static auto* device = new Device;
    return *device;
}

std::string Device::languageCode() const {
    const std::string code = fullLanguageCode.substr(0, fullLanguageCode.find_first_of("-_."));
    // Phones still report the older codes of these two.
    if (code == "id")
        return "in";
    return code == "fil" ? "tl" : code.substr(0, 2);
}

Language Device::language() const {
    using enum Language;
    const std::map<std::string_view, Language> languages = {
        {"zh", chinese}, {"fr", french},     {"it", italian},    {"de", german},     {"es", spanish}, {"ru", russian},
        {"ko", korean},  {"ja", japanese},   {"hu", hungarian},  {"pt", portuguese}, {"ar", arabic},  {"pl", polish},
        {"tr", turkish}, {"uk", ukrainian},  {"ro", romanian},   {"bg", bulgarian},  {"th", thai},    {"hi", hindi},
        {"ms", malay},   {"in", indonesian}, {"vi", vietnamese}, {"tl", filipino}};
    const auto found = languages.find(languageCode());
    return found != languages.end() ? found->second : english;
}

} // namespace engine

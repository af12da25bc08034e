/*
 * Gives text code one current localizer, with a stand-by that translates nothing: keys and default
 * fonts come back unchanged, and content is chosen by language code.
 */
#include "engine/text/Localization.h"

namespace engine {
namespace {

constexpr const char* kDefaultLanguage = "en";

const Localizer* installed = nullptr;

} // namespace

const Localizer& Localizer::current() {
    // Never destroyed, so references to it stay valid until the process ends.
    static const auto* untranslated = new Localizer;
    return installed ? *installed : *untranslated;
}

void Localizer::install(const Localizer* localizer) {
    // Only the pointer is kept, so the localizer must outlive its use; null brings back the
    // untranslated one.
    installed = localizer;
}

std::string Localizer::getString(const std::string& key, const LocalizationModel&) const {
    return key;
}

std::string Localizer::getString(const std::string& key, const LocalizationModelV2&) const {
    return key;
}

std::string Localizer::getFontPath(const std::string& defaultFont, const LocalizationFonts&, const LocalizationModelV2&,
                                   const LocalizationModel&) const {
    return defaultFont;
}

Value Localizer::getContent(const ValueMap& byLanguage) const {
    const auto found = byLanguage.find(getLanguageCode());
    return found == byLanguage.end() ? Value() : found->second;
}

std::string Localizer::getLanguageCode() const {
    return kDefaultLanguage;
}

} // namespace engine

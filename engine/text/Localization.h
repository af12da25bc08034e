#pragma once

#include "engine/base/Value.h"

#include <map>
#include <string>

namespace engine {

/// A first-generation reference to a localized text: a key in the default or a custom localization file.
struct LocalizationModel {
    bool localized = false;
    bool useCustomFile = false;
    std::string customFilePath;
    std::string key;
};

/// A second-generation reference: a key in a language file.
struct LocalizationModelV2 {
    bool localized = false;
    std::string lanFile;
    std::string lanKey;
};

/// A label's font file for each language code.
struct LocalizationFonts {
    bool localized = false;
    std::map<std::string, std::string> fonts;
};

/// Chooses texts and fonts for the player's language. The application installs its own at start-up; until then every
/// key is its own text and every label keeps its default font.
class Localizer {
public:
    virtual ~Localizer() = default;

    static const Localizer& current();
    /// Not owned; null goes back to the default.
    static void install(const Localizer* localizer);

    /// The text of a key; the key itself when the reference is not localized or has no such text.
    virtual std::string getString(const std::string& key, const LocalizationModel& model) const;
    virtual std::string getString(const std::string& key, const LocalizationModelV2& model) const;
    virtual std::string getFontPath(const std::string& defaultFont, const LocalizationFonts& fonts,
                                    const LocalizationModelV2& modelV2, const LocalizationModel& model) const;
    /// From a map of language code to value, the one for the player's language; empty when none suits.
    virtual Value getContent(const ValueMap& byLanguage) const;
    /// Such as "en" or "zh-cn": decides between the Chinese, Japanese and Korean forms of a character.
    virtual std::string getLanguageCode() const;
};

} // namespace engine

#pragma once

#include "engine/base/Value.h"
#include "engine/text/Localization.h"

/// Resolves the second-generation text references of scene files, and chooses their pictures and fonts by language.
/// What cannot be resolved reads as its key.
class LocalizationMgrV2 {
public:
    static LocalizationMgrV2* getInstance();

    /// Takes the device's language.
    bool init();
    const std::string& getCurrentLanguageCode() const { return _languageCode; }

    std::string getString(const std::string& key, const engine::LocalizationModelV2& model);
    /// The entry of the current language, else of a related one, else the English one; empty without any.
    static engine::Value getLocalizationContent(const engine::ValueMap& byLanguage);
    std::string getBMFontPath(const std::string& defaultFont, const engine::LocalizationFonts& fonts,
                              const engine::LocalizationModelV2& modelV2, const engine::LocalizationModel& model) const;

    bool _isLocalizationFileExist(const engine::LocalizationModelV2& model) const;

    // For callers outside this repository.
    void setCurrentLanguageCode(const std::string& code) { _languageCode = code; }
    /// In the order of the file.
    std::vector<std::string> getLocalizationKeys(const engine::LocalizationModelV2& model);
    std::vector<std::string> getLanguageCodes(const engine::LocalizationModelV2& model);
    void clearAllCache() { _filesByPath.clear(); }
    std::string getString(const engine::LocalizationModelV2& model) { return getString(model.lanKey, model); }

private:
    struct LanguageFile {
        std::vector<std::string> languages;
        std::vector<std::string> keys;
        engine::ValueMap textsByKey;
    };

    LocalizationMgrV2() { init(); }

    /// Empty for a file that is missing or incomplete.
    const LanguageFile& fileOf(const engine::LocalizationModelV2& model);

    std::map<std::string, LanguageFile> _filesByPath;
    std::string _languageCode;
};

#pragma once

#include "engine/base/Value.h"
#include "engine/text/Localization.h"

/// Resolves the first-generation text references of scene files: files that map a key to its text in each language.
/// What cannot be resolved reads as its key.
class LocalizationMgr {
public:
    static LocalizationMgr* getInstance();

    /// Takes the device's language.
    bool init();
    std::string getString(const std::string& key, const engine::LocalizationModel& model);
    std::string getString(const std::string& key, const std::string& file);

    // For callers outside this repository.
    const std::string& getCurrentLanguageCode() const { return _languageCode; }
    void setCurrentLanguageCode(const std::string& code);
    std::string getString(const engine::LocalizationModel& model) { return getString(model.key, model); }

private:
    LocalizationMgr() { init(); }

    std::map<std::string, engine::Value> _filesByPath;
    std::string _languageCode;
};

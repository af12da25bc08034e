/*
 * Looks up a key in a property list and picks its text by language. Each file is read once and
 * then served from _filesByPath, so a change of language needs no reloading.
 */
#include "Classes/Tool/LocalizationMgr.h"

#include "engine/base/Device.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Plist.h"

using namespace engine;

LocalizationMgr* LocalizationMgr::getInstance() {
    static auto* manager = new LocalizationMgr;
    return manager;
}

bool LocalizationMgr::init() {
    _languageCode = Device::current().fullLanguageCode;
    return true;
}

void LocalizationMgr::setCurrentLanguageCode(const std::string& code) {
    _languageCode = code == "zh-Hans" ? "zh-cn" : code == "zh-Hant" ? "zh-tw" : code;
}

std::string LocalizationMgr::getString(const std::string& key, const LocalizationModel& model) {
    // For a reference that is not localized, the key is the text to show.
    if (!model.localized)
        return key;
    return getString(key, model.useCustomFile ? model.customFilePath : "KivLocalization.plist");
}

std::string LocalizationMgr::getString(const std::string& key, const std::string& file) {
    const std::string path = FileUtils::getInstance()->fullPath(file);
    if (path.empty())
        return key;
    const auto [cached, isNew] = _filesByPath.try_emplace(path);
    if (isNew)
        cached->second = readPlist(path);

    const Value& texts = cached->second[key];
    // From the exact language to the general one: "pt-br" tries "pt-br", then "pt", then "en".
    for (const std::string& code : {_languageCode, _languageCode.substr(0, 2), std::string("en")})
        if (texts.contains(code))
            return texts[code].asString();
    return key;
}

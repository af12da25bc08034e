/*
 * Resolves texts, fonts and other content by language from files that list their languages and
 * texts. getString takes a key's entry from the parsed file, then lets getLocalizationContent
 * choose the language. Parsed files stay in _filesByPath until clearAllCache, and the language is
 * applied at each lookup, so changing it leaves the cache valid.
 */
#include "Classes/Tool/LocalizationMgrV2.h"

#include "engine/base/Device.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Plist.h"

using namespace engine;

LocalizationMgrV2* LocalizationMgrV2::getInstance() {
    static auto* manager = new LocalizationMgrV2;
    return manager;
}

bool LocalizationMgrV2::init() {
    _languageCode = Device::current().fullLanguageCode;
    return true;
}

bool LocalizationMgrV2::_isLocalizationFileExist(const LocalizationModelV2& model) const {
    return !model.lanFile.empty() && FileUtils::getInstance()->fileExists(model.lanFile);
}

// The reference points into the cache and ends with clearAllCache; getLocalizationKeys and
// getLanguageCodes return copies instead.
const LocalizationMgrV2::LanguageFile& LocalizationMgrV2::fileOf(const LocalizationModelV2& model) {
    static const LanguageFile none;
    if (!_isLocalizationFileExist(model))
        return none;
    const std::string path = FileUtils::getInstance()->fullPath(model.lanFile);
    if (const auto cached = _filesByPath.find(path); cached != _filesByPath.end())
        return cached->second;

    const Value content = readPlist(path);
    // Checked before the cache entry is made, so an incomplete file is not stored and is read
    // again at the next lookup.
    if (!content.contains("lans") || !content.contains("localization"))
        return none;
    LanguageFile& file = _filesByPath[path];
    for (const Value& code : content["lans"].asValueVector())
        file.languages.push_back(code.asString());
    for (const Value& element : content["localization"].asValueVector()) {
        if (element.asValueMap().empty())
            continue;
        // Only the first entry of each element counts. If a key occurs in several elements, the
        // last texts win, but keys lists it each time.
        const auto& [key, texts] = *element.asValueMap().begin();
        file.keys.push_back(key);
        file.textsByKey[key] = texts;
    }
    return file;
}

Value LocalizationMgrV2::getLocalizationContent(const ValueMap& byLanguage) {
    const std::string& code = getInstance()->_languageCode;
    if (byLanguage.contains(code))
        return valueAt(byLanguage, code);
    // The language without its region sorts before all of its regional forms.
    const std::string language = code.substr(0, code.find('-'));
    // With the code "zh-cn" and entries for "en" and "zh-tw", the search for "zh" lands on
    // "zh-tw", which is taken before English.
    const auto related = byLanguage.lower_bound(language);
    if (related != byLanguage.end() && related->first.starts_with(language))
        return related->second;
    return valueAt(byLanguage, "en");
}

std::string LocalizationMgrV2::getString(const std::string& key, const LocalizationModelV2& model) {
    if (!model.localized)
        return key;
    // A missing file or key leads to an empty map here, and so to the key itself as the text.
    const Value text = getLocalizationContent(valueAt(fileOf(model).textsByKey, key).asValueMap());
    return text.isEmpty() ? key : text.asString();
}

std::string LocalizationMgrV2::getBMFontPath(const std::string& defaultFont, const LocalizationFonts& fonts,
                                             const LocalizationModelV2& modelV2, const LocalizationModel& model) const {
    const bool isLocalized = (modelV2.localized && !modelV2.lanFile.empty()) || model.localized;
    // Fonts need an entry for the exact code; unlike texts, they do not fall back to a related
    // language or English.
    const auto font = fonts.fonts.find(_languageCode);
    return isLocalized && fonts.localized && font != fonts.fonts.end() ? font->second : defaultFont;
}

std::vector<std::string> LocalizationMgrV2::getLocalizationKeys(const LocalizationModelV2& model) {
    return fileOf(model).keys;
}

std::vector<std::string> LocalizationMgrV2::getLanguageCodes(const LocalizationModelV2& model) {
    return fileOf(model).languages;
}

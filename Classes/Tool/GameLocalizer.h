/*
 * Forwards the engine's localization queries to the two managers. The type of the model decides
 * which manager resolves a text, while fonts, content by language and the language code come from
 * LocalizationMgrV2 alone. It holds no state, so each answer follows the managers' language at
 * that moment.
 */
#pragma once

#include "Classes/Tool/LocalizationMgr.h"
#include "Classes/Tool/LocalizationMgrV2.h"

/// Lets the engine's labels and the scene loaders reach the two localization managers.
class GameLocalizer : public engine::Localizer {
public:
    std::string getString(const std::string& key, const engine::LocalizationModel& model) const override {
        return LocalizationMgr::getInstance()->getString(key, model);
    }
    std::string getString(const std::string& key, const engine::LocalizationModelV2& model) const override {
        return LocalizationMgrV2::getInstance()->getString(key, model);
    }
    // Both models are passed on because either can mark the label as localized.
    std::string getFontPath(const std::string& defaultFont, const engine::LocalizationFonts& fonts,
                            const engine::LocalizationModelV2& modelV2,
                            const engine::LocalizationModel& model) const override {
        return LocalizationMgrV2::getInstance()->getBMFontPath(defaultFont, fonts, modelV2, model);
    }
    engine::Value getContent(const engine::ValueMap& byLanguage) const override {
        return LocalizationMgrV2::getLocalizationContent(byLanguage);
    }
    // LocalizationMgr keeps a code of its own, so a change made only there does not show here.
    std::string getLanguageCode() const override { return LocalizationMgrV2::getInstance()->getCurrentLanguageCode(); }
};

#pragma once

#include "engine/base/Geometry.h"

#include <functional>
#include <string>

namespace engine {

enum class Language {
    English = 0,
    Chinese = 1,
    French = 2,
    Italian = 3,
    German = 4,
    Spanish = 5,
    Russian = 7,
    Korean = 8,
    Japanese = 9,
    Hungarian = 10,
    Portuguese = 11,
    Arabic = 12,
    Polish = 14,
    Turkish = 15,
    Ukrainian = 16,
    Romanian = 17,
    Bulgarian = 18,
    Thai = 19,
    Hindi = 20,
    Malay = 21,
    Indonesian = 22,
    Vietnamese = 23,
    Filipino = 24,
};

/// What the host knows of the device. It fills this in before the application starts.
struct Device {
    static Device& current();

    /// In pixels, as the cut-outs are.
    Size displaySize{640, 1136};
    float topCutout = 0;
    float bottomCutout = 0;
    /// As the platform reports it: "en", "en-us", "zh-cn".
    std::string fullLanguageCode = "en";
    std::string packageName;
    std::function<void(const std::string& url)> openUrl;

    /// Two letters: "zh", "in", "tl".
    std::string languageCode() const;
    Language language() const;
};

} // namespace engine

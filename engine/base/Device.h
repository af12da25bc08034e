#pragma once

#include "engine/base/Geometry.h"

#include <functional>
#include <string>

namespace engine {

enum class Language {
    english = 0,
    chinese = 1,
    french = 2,
    italian = 3,
    german = 4,
    spanish = 5,
    russian = 7,
    korean = 8,
    japanese = 9,
    hungarian = 10,
    portuguese = 11,
    arabic = 12,
    polish = 14,
    turkish = 15,
    ukrainian = 16,
    romanian = 17,
    bulgarian = 18,
    thai = 19,
    hindi = 20,
    malay = 21,
    indonesian = 22,
    vietnamese = 23,
    filipino = 24,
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

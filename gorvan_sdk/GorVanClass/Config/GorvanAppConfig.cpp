#include "gorvan_sdk/GorVanClass/Config/GorvanAppConfig.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"

#define SI_NO_CONVERSION // The file is UTF-8, like our texts; a converter would be one more library to load.
#include <SimpleIni.h>

using namespace engine;

namespace {

constexpr const char* kFile = "app.txt";
constexpr long kFileVersion = 3;
constexpr const char* kGlobalSection = "";

struct Override {
    std::string section, key, value;
};

std::vector<Override> overrides;

} // namespace

struct GorvanAppConfig::Ini : CSimpleIniA {
    Ini() : CSimpleIniA(/*utf8=*/true) {}
};

GorvanAppConfig::GorvanAppConfig() : _ini(std::make_unique<Ini>()) {
    if (const char* fault = load()) {
        log::error("%s: %s", kFile, fault);
        QZASSERT(false, fault, AssertLevel::Dialog);
    }
    for (const auto& [section, key, value] : overrides)
        _ini->SetValue(section.c_str(), key.c_str(), value.c_str());
}

void GorvanAppConfig::overrideSetting(const std::string& section, const std::string& key, const std::string& value) {
    overrides.push_back({section, key, value});
}

GorvanAppConfig::~GorvanAppConfig() = default;

const char* GorvanAppConfig::load() {
    const std::string text = FileUtils::getInstance()->readText(kFile);
    if (text.empty())
        return "未能读取app.txt配置文件";
    if (_ini->LoadData(text) != SI_OK)
        return "解析app.txt有误";
    if (getConfigLongValue(kGlobalSection, "version") != kFileVersion)
        return "当前SDK需要版本号为3的配置文件，请查看文档";
    return nullptr;
}

std::string GorvanAppConfig::getConfigStringValue(const std::string& section, const std::string& key,
                                                  const std::string& fallback) const {
    return _ini->GetValue(section.c_str(), key.c_str(), fallback.c_str());
}

bool GorvanAppConfig::getConfigBoolValue(const std::string& section, const std::string& key, bool fallback) const {
    return _ini->GetBoolValue(section.c_str(), key.c_str(), fallback);
}

long GorvanAppConfig::getConfigLongValue(const std::string& section, const std::string& key, long fallback) const {
    return _ini->GetLongValue(section.c_str(), key.c_str(), fallback);
}

double GorvanAppConfig::getConfigDoubleValue(const std::string& section, const std::string& key,
                                             double fallback) const {
    return _ini->GetDoubleValue(section.c_str(), key.c_str(), fallback);
}

std::set<int> GorvanAppConfig::getAdTestGroup() const {
    std::vector<std::string> pieces = split1(getConfigStringValue("ab_test", "group"), ",");
    if (pieces.back().empty())
        pieces.pop_back();
    std::set<int> groups;
    for (const std::string& piece : pieces)
        groups.insert(string2Int(piece));
    return groups;
}

int GorvanAppConfig::getAdSourceStartAppVersion() const {
    constexpr const char* kKey = "GorvanAppConfig_adSourceFirstSaveVersion_no1";
    constexpr int kUnset = -1;
    auto* settings = Settings::getInstance();
    if (settings->getInt(kKey, kUnset) == kUnset) {
        const auto configured = static_cast<int>(getConfigLongValue(kGlobalSection, "adSourceStartAppVersion", kUnset));
        settings->setInt(kKey, configured != kUnset ? configured : GorvanPlatform::getAppVersion());
        settings->flush();
    }
    return settings->getInt(kKey);
}

std::string GorvanAppConfig::getGoogleS2SDeviceToken() const {
    return requiredGoogleS2SValue("googleS2SToken", "请在app.ini中配置google s2s的token");
}

std::string GorvanAppConfig::getGoogleS2SLinkId() const {
    return requiredGoogleS2SValue("googleS2SLinkId", "请在app.ini中配置google s2s的link id");
}

std::string GorvanAppConfig::requiredGoogleS2SValue(const std::string& key, const std::string& complaint) const {
    std::string value = getConfigStringValue("gs2s", key);
    QZASSERT(!value.empty(), complaint, AssertLevel::Dialog);
    return value;
}

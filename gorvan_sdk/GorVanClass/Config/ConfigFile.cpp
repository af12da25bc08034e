#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"

using namespace engine;

std::optional<Json> gorvan::readConfigFile(const std::string& name) {
    const auto bytes = FileUtils::getInstance()->tryRead(name);
    if (!bytes)
        return std::nullopt;
    std::string error;
    Json config = Json::parse(asText(*bytes), &error);
    if (error.empty())
        return config;
    log::error("%s: %s", name.c_str(), error.c_str());
    return std::nullopt;
}

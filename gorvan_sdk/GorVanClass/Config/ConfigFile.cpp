#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"

#include "engine/files/JsonFile.h"

std::optional<engine::Json> gorvan::readConfigFile(const std::string& name) {
    return engine::readJson(name);
}

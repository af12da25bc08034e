/*
 * Reads the settings from one JSON document; a file that cannot be read counts as an empty
 * document, so the fields fall back to their defaults.
 */
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSyncConfig.h"

#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"

using engine::Json;

namespace {

// Inserting at the end is a call that both a vector and an unordered_set accept.
template <class Texts>
Texts textsOf(const Json& list) {
    Texts texts;
    for (const Json& item : list.asArray())
        texts.insert(texts.end(), item.asString());
    return texts;
}

} // namespace

DataSyncConfig DataSyncConfig::read() {
    const Json config = gorvan::readConfigFile("data_sync_config.json").value_or(Json());
    return {
        .enableOldDataConvert = config["enableOldDataConvert"].asBool(),
        .insyncExactFiles = textsOf<std::unordered_set<std::string>>(config["insyncExactFiles"]),
        .insyncContainsFiles = textsOf<std::vector<std::string>>(config["insyncContainsFiles"]),
        .insyncKVList = textsOf<std::unordered_set<std::string>>(config["insyncKVList"]),
    };
}

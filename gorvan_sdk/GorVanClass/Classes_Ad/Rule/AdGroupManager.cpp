/*
 * Maps a user group number to a folder name through a JSON config and puts that folder on the
 * engine's search path. The config is read on first need and then kept. One mutex guards it: the
 * public lookups take it, and the underscored helpers rely on it being held already.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Rule/AdGroupManager.h"

#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"

namespace ad {

void AdGroupManager::addAdSearchPathByUserGroup(int userGroup) {
    auto* files = engine::FileUtils::getInstance();
    const std::string folder = getAdFolderNameByUserGroup(userGroup);
    // "ad_group_default" without a config file becomes "Resources/ad/ad_group_default/"; with one,
    // the bare name is added.
    const bool liesBesideConfig = !folder.empty() && files->fileExists(DEFAULT_CONFIG_FILE_PATH);
    files->addSearchPath(liesBesideConfig ? folder : AD_RESOURCE_PATH_PREFIX + folder + "/", true);
}

std::string AdGroupManager::getAdFolderNameByUserGroup(int userGroup) {
    const std::lock_guard lock(_mutex);
    if (!_config && !_loadConfig())
        return DEFAULT_FOLDER_NAME;
    const engine::Json& mapping = (*_config)["group_mappings"][std::to_string(userGroup)];
    return mapping.contains("folder_name") ? mapping["folder_name"].asString() : _getDefaultFolderName();
}

bool AdGroupManager::reloadConfig() {
    const std::lock_guard lock(_mutex);
    return _loadConfig();
}

bool AdGroupManager::_loadConfig() {
    // A failed reading also drops the former config, so the next lookup tries the file again.
    _config = gorvan::readConfigFile(DEFAULT_CONFIG_FILE_PATH);
    return _config.has_value();
}

std::string AdGroupManager::_getDefaultFolderName() const {
    const std::string& folder = (*_config)["default_folder"].asString();
    return folder.empty() ? DEFAULT_FOLDER_NAME : folder;
}

} // namespace ad

#pragma once

#include "engine/base/Json.h"
#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace ad {

/// Gives each user group a folder whose copies of the ad files are found before the common ones. Any thread.
class AdGroupManager : public gorvan::Singleton<AdGroupManager> {
public:
    static constexpr char DEFAULT_CONFIG_FILE_PATH[] = "ad_group_config.json";
    static constexpr char DEFAULT_FOLDER_NAME[] = "ad_group_default";
    static constexpr char AD_RESOURCE_PATH_PREFIX[] = "Resources/ad/";

    void addAdSearchPathByUserGroup(int userGroup);
    std::string getAdFolderNameByUserGroup(int userGroup);
    bool reloadConfig();

private:
    bool _loadConfig();
    std::string _getDefaultFolderName() const;

    std::mutex _mutex;
    /// Nothing until a reading has succeeded.
    std::optional<engine::Json> _config;
};

} // namespace ad

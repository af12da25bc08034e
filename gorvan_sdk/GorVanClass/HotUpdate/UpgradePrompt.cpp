#include "gorvan_sdk/GorVanClass/HotUpdate/UpgradePrompt.h"

#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace {

std::string dynamicValue(const std::string& key, int userGroup) {
    const auto* user = GorvanUserData::getInstance();
    if (key == "level")
        return std::to_string(user->getMaxLevel());
    if (key == "user_id")
        return user->getRandomUUID();
    if (key == "device_id")
        return user->getDeviceName();
    if (key == "timestamp")
        return std::to_string(GorvanTool::getCurTimeSec());
    if (key == "user_group")
        return std::to_string(userGroup);
    if (key == "app_version")
        return std::to_string(user->getAppVersion());
    return {};
}

std::string migrationQuery(const Json::Object& parameters, int userGroup) {
    std::string query;
    for (const auto& [key, given] : parameters) {
        std::string value = given.isNumber() ? std::to_string(given.asInt()) : given.asString();
        if (value == "dynamic")
            value = dynamicValue(key, userGroup);
        if (!value.empty())
            query += (query.empty() ? "" : "&") + key + "=" + value;
    }
    return query;
}

void migrateTo(const std::string& url, int userGroup) {
    log::info("【Safari迁移】检测到http或https前缀，开始数据迁移...");
    const std::string text = FileUtils::getInstance()->readText("safari_migration_config.json");
    if (text.empty())
        return log::info("【Safari迁移】配置文件不存在或为空");
    std::string error;
    const Json parameters = Json::parse(text, &error)["migration_params"];
    if (!parameters.isObject())
        return log::info("【Safari迁移】配置文件解析失败: %s", error.c_str());

    const std::string query = migrationQuery(parameters.asObject(), userGroup);
    log::info("【Safari迁移】查询字符串: %s", query.c_str());
    log::info("【Safari迁移】Domain: %s", url.c_str());
    GorvanPlatform::openSafariForMigration(query, url);
}

} // namespace

void gorvan::promptForUpgrade(const QZHotUpdate::AskForUpdateConfig& request, int userGroup) {
    log::info("【热更】Ask for upgrade trigger.");
    const std::string target = request.url.empty() ? GorvanPlatform::getPackageName() : request.url;
    if (target.starts_with("http://") || target.starts_with("https://"))
        migrateTo(target, userGroup);
    else
        GorvanPlatform::showUpdateGameDialog(target, request.is_force);
}

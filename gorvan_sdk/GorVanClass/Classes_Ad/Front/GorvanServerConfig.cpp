/*
 * Loads the packaged ad configuration and keeps its parameters apart, so that text from the server
 * can replace them alone. `init` reads the file first, because the sampling draws and the update
 * check depend on the parameters. `updateJsonParameters` repeats the update check but not the
 * draws, while `setServerConfig` only hands the text to `GorvanFile`.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/GorvanServerConfig.h"

#include "gorvan_sdk/GorVanClass/Base/TextUtils.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdConfig.h"
#include "gorvan_sdk/GorVanClass/Config/ConfigFile.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Platform/QZAssert.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

void GorvanServerConfig::init(int adTestValue) {
    _adTestValue = adTestValue;
    readPackagedConfig();
    takeParameters(_config);

    // Draws happen only while the stored state is undecided, so a reload does not draw again for a
    // decided user.
    auto* file = GorvanFile::getInstance();
    if (file->getLevelStatisticsUserState() == GorvanFile::kUndecided)
        file->setLevelStatisticsUser(drawSample("LSR"));
    if (file->getGTStatisticsUserState() == GorvanFile::kUndecided)
        file->setGTStatisticsUser(drawSample("GTSR"));
    forceUpdateWhenAsked();
}

void GorvanServerConfig::readPackagedConfig() {
    const std::string fileName = ad::AdConfig::getAdConfigFileName();
    const auto config = gorvan::readConfigFile(fileName);
    // On failure `_config` keeps its former value, and `init` carries on with that.
    if (!config)
        return QZASSERT(false, "配置文件读取错误(ad.json)", AssertLevel::Dialog);
    _config = *config;
    ad::AdConfig::checkAdConfigPackageName(_config["package"].asString(), fileName);
}

void GorvanServerConfig::takeParameters(const Json& config) {
    std::string error;
    // The parameters are JSON inside a JSON string, hence the second parse. A good parse replaces
    // the whole set without merging; a bad one leaves the old set.
    const Json parameters = Json::parse(config["parameters"].asString(), &error);
    if (error.empty())
        _parameters = parameters;
}

bool GorvanServerConfig::drawSample(const std::string& rateKey) const {
    constexpr int kPerMille = 1000;
    // Rates are per mille: a rate of 250 passes for draws 1 to 250, a quarter of users, and 0
    // never passes.
    return string2Int(getParametersForKey(rateKey)) >= GorvanTool::randomInt(1, kPerMille);
}

void GorvanServerConfig::forceUpdateWhenAsked() const {
    const std::string package = getParametersForKey("FUTPN");
    if (getParametersForKey("IFU") == "1" && !package.empty())
        GorvanPlatform::forceUpdateGame(package);
}

void GorvanServerConfig::updateJsonParameters(const std::string& text) {
    std::string error;
    const Json config = Json::parse(text, &error);
    if (!error.empty())
        return;
    takeParameters(config);
    forceUpdateWhenAsked();
}

void GorvanServerConfig::setServerConfig(const std::string& text) {
    GorvanFile::getInstance()->setServerConfig(text);
}

std::string GorvanServerConfig::getServerConfig() const {
    return GorvanFile::getInstance()->getServerConfig();
}

bool GorvanServerConfig::isGameUpdatePrompt() const {
    // An equal version gives no prompt: with an app at 12, "GV" must be at least 13.
    return string2Int(getParametersForKey("GV")) > GorvanPlatform::getAppVersion() &&
           GorvanPlatform::isNetworkAvailable();
}

void GorvanServerConfig::gameUpdateToStore() const {
    const std::string package = getParametersForKey("GVPN");
    GorvanPlatform::showUpdateGameDialog(package.empty() ? GorvanPlatform::getPackageName() : package, true);
}

/*
 * Provides empty bodies for the channel, conversion and advertising id functions, so that code
 * calling them links and runs without reporting anything. Callbacks passed to the send functions
 * are dropped and never run. A program can link these definitions only in place of the working
 * ones, since two definitions of one function would clash.
 */
#include "gorvan_sdk/GorVanClass/AdSource/AdSourceUtils.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/GoogleConversions.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/UnityEventManager.h"
#include "gorvan_sdk/GorVanClass/AdSource/IDFATool.h"

using Text = const std::string&;

namespace adsource {
ChannelPlatform AdSource::getChannelPlatform() const {
    return kChannelNone;
}
AdSource* AdSourceData::getMaxPrioritySource() const {
    // Creates a new source on each call.
    return engine::create<AdSource>();
}
void AdSourceUtils::init() {
    _currentSource = engine::makeRef<AdSource>();
}
void AdSourceUtils::requestAllSource() {}
void AdSourceUtils::callGoogleS2SAPI() {}
} // namespace adsource
std::string IDFATool::getIDFAForUnity() const {
    return {};
}
void SendGoogleEvent(Text, Text, AdMobResultCallback, int) {}
void SendGoogleEventInAppPurchase(Text, Text, AdMobResultCallback, float) {}
void SendCustomEvent(Text, Text, Text, AdMobResultCallback) {}
void UnityEventManager::_init() {}
void UnityEventManager::SendSessionEventByAuto() {}
void UnityEventManager::scanUnityEventLogSend() {}
void UnityEventManager::UnityPurchaseEventCountEcpm(float) {}
void UnityEventManager::scanUnityEventRevenue() {}

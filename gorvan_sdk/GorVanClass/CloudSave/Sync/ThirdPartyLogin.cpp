#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ThirdPartyLogin.h"

#include "gorvan_sdk/GorVanClass/CloudSave/Sync/SyncHistory.h"
#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

namespace GorvanSDK {
namespace {

using Request = void (GorvanPlatform::*)(GorvanPlatform::LoginCallback);

bool ask(ThirdPartyPlatform platform, Request request, const ThirdPartyLogInCallback& callback) {
    const bool supported = platform == ThirdPartyPlatform::GameService;
    const auto answer = [callback](const ThirdPartyLogInResult& result) {
        if (result.success)
            SyncHistory::getInstance()->meetAnyCloud();
        if (callback)
            callback(result);
    };
    if (supported)
        (GorvanPlatform::getInstance()->*request)(answer);
    else if (callback)
        callback({.message = "Not supported platform"});
    return supported;
}

} // namespace

bool check3PTLoginStatus(ThirdPartyPlatform platform, const ThirdPartyLogInCallback& callback) {
    return ask(platform, &GorvanPlatform::checkGameServiceLoginStatus, callback);
}

bool try3PTLogin(ThirdPartyPlatform platform, const ThirdPartyLogInCallback& callback) {
    ad::AdConditionGameResume::shared()->pauseBySDK();
    SyncHistory::getInstance()->meetAnyCloud(); // The account may change before the answer is here.
    return ask(platform, &GorvanPlatform::tryGameServiceLogin, callback);
}

} // namespace GorvanSDK

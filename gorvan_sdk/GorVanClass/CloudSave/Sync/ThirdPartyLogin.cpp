#include "gorvan_sdk/GorVanClass/CloudSave/Sync/ThirdPartyLogin.h"

#include "gorvan_sdk/GorVanClass/Platform/AdConditionGameResume.h"
#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"

namespace GorvanSDK {
namespace {

using Request = void (GorvanPlatform::*)(GorvanPlatform::LoginCallback);

bool ask(ThirdPartyPlatform platform, Request request, const ThirdPartyLogInCallback& callback) {
    const bool supported = platform == ThirdPartyPlatform::GameService;
    if (supported)
        (GorvanPlatform::getInstance()->*request)(callback);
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
    return ask(platform, &GorvanPlatform::tryGameServiceLogin, callback);
}

} // namespace GorvanSDK

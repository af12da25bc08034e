#pragma once

#include "gorvan_sdk/GorVanClass/Platform/PlatformResults.h"

#include <functional>

namespace GorvanSDK {

enum class ThirdPartyPlatform : std::int32_t { GameService = 1 };

using ThirdPartyLogInCallback = std::function<void(ThirdPartyLogInResult)>;

// The answer comes later, on the main thread. A service that is not supported is refused at once, with false.
bool check3PTLoginStatus(ThirdPartyPlatform platform, const ThirdPartyLogInCallback& callback);
/// Lets the player sign in.
bool try3PTLogin(ThirdPartyPlatform platform, const ThirdPartyLogInCallback& callback);

} // namespace GorvanSDK

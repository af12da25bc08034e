#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace GorvanSDK {

/// Puts the app's own saves into every cloud snapshot, as two archives: the synced save spaces, and the preference
/// files that hold the engine's settings. They are restored together or not at all.
class BaseDataSaver : public gorvan::Singleton<BaseDataSaver> {
public:
    BaseDataSaver();
};

/// Moves the downloaded preference files over the live ones; true when all have moved.
bool processAndroidSP();

} // namespace GorvanSDK

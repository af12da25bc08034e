#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

namespace GorvanSDK {

/// Puts the app's own saves into every cloud snapshot, as two archives: the synced save spaces, and the preference
/// files that hold the engine's settings. `stagedSave` brings them back.
class BaseDataSaver : public gorvan::Singleton<BaseDataSaver> {
public:
    BaseDataSaver();
};

} // namespace GorvanSDK

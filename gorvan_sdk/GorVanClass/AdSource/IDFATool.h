#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

#include <string>

/// Holds the advertising id. Switched off: it never has one.
class IDFATool : public gorvan::Singleton<IDFATool> {
public:
    std::string getIDFAForUnity() const { return {}; }
};

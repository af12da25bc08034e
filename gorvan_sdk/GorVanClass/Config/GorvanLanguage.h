#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

/// The texts of the privacy consent in the device's language; English until `init`.
class GorvanLanguage : public gorvan::Singleton<GorvanLanguage> {
public:
    GorvanLanguage() { init(); }

    void init();

    static const char* _privacyDes;
    static const char* _privacyLink;
    static const char* _privacyButton;
};

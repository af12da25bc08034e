#pragma once

#include "gorvan_sdk/GorVanClass/Base/Singleton.h"

/// The retention report. Switched off: it sends nothing.
class GorvanRetained : public gorvan::Singleton<GorvanRetained> {
public:
    void init() {}
    void applicationOnResume() {}
    void applicationOnPause() {}
    void setGroup1_10(int /*userGroup*/) {}
    void setLevelType(int /*levelType*/) {}
    void setIntSpare(int /*index*/, int /*value*/) {}
    void resetSendDay() {}
    void handSendRequest() {}
};

#pragma once

#include "gorvan_sdk/GorVanClass/AdSource/Conversion/AdMobRequestEvent.h"
#include "gorvan_sdk/GorVanClass/AdSource/Conversion/AdMobResponseEvent.h"

// Each reports one conversion to Google Ads, once the advertising id is known. None is tried again.

/// `type` is an `S2SEVENT_TYPE`.
void SendGoogleEvent(const std::string& devToken, const std::string& linkId, AdMobResultCallback onResult, int type);
void SendFirstOpenEvent(const std::string& devToken, const std::string& linkId, AdMobResultCallback onResult);
void SendGoogleEventInAppPurchase(const std::string& devToken, const std::string& linkId, AdMobResultCallback onResult,
                                  float dollars);
void SendCustomEvent(const std::string& devToken, const std::string& linkId, const std::string& name,
                     AdMobResultCallback onResult);

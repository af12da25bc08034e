/*
 * Stores the last country, and writes the setting only when the country differs from the stored
 * one.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthLogSender.h"

#include "gorvan_sdk/GorVanClass/Store/Stored.h"

void ad::AdWorthLogSender::onAdWorthCountryGot(const std::string& country) {
    const gorvan::Setting<std::string> lastCountry{"adwls_w12"};
    if (lastCountry.get() != country)
        lastCountry.set(country);
}

#pragma once

#include "gorvan_sdk/GorVanClass/Base/NameTable.h"

namespace adsource {

/// Country codes by the Chinese names with which campaigns are labelled. Of two rows with one name the first counts.
extern const gorvan::NameTable<const char*> kCampaignCountries;

} // namespace adsource

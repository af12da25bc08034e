/*
 * Collects the ad counts and worths of AdWorthStatistic into one flat list of ints, each worth
 * turned into thousandths. The positions carry the meaning, so the order of the calls is the
 * format, and a new figure in the middle would shift all later ones.
 */
#include "gorvan_sdk/GorVanClass/Statistics/User/AdFigures.h"

#include "gorvan_sdk/GorVanClass/Base/Numbers.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Worth/AdWorthStatistic.h"

namespace gorvan {

int thousandths(float amount) {
    return truncated(amount * 1000);
}

std::vector<int> adFigures() {
    using enum ad::AdShowType;
    auto* ads = ad::AdWorthStatistic::getInstance();
    std::vector<int> figures;
    const auto addShowsAndWorth = [&](const auto&... selection) {
        figures.insert(figures.end(), {ads->adShow(selection...), thousandths(ads->adWorth(selection...))});
    };

    addShowsAndWorth("gorvan");
    // These four are counts alone, so the pairs of count and worth do not run through the whole
    // list.
    for (const char* platform : {"admob", "facebook"})
        figures.insert(figures.end(), {ads->adShow_Max(Interstitial, platform), ads->adShow_Max(Video, platform)});
    for (const ad::AdShowType type : {Interstitial, Video})
        addShowsAndWorth(type, "facebook");
    for (const ad::AdShowType type : ad::kAdShowTypes)
        addShowsAndWorth(type, "admob");
    for (const ad::AdShowType type : ad::kAdShowTypes)
        addShowsAndWorth(type);
    figures.insert(figures.end(), {ads->adShow_All(), thousandths(ads->adWorth_All())});
    return figures;
}

} // namespace gorvan

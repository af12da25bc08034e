#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanInterstitialAd.h"

HouseAdResourceData GorvanInterstitialAd::getValidAdResData() {
    // A new list may be shorter than the one that the index has walked.
    if (getAdMaxNum() > 0 && _showIndex >= getAdMaxNum())
        _showIndex = 0;
    HouseAdResourceData data = getAdResData(_showIndex);
    for (int tried = 1; data.isNull() && tried < getAdMaxNum(); ++tried) {
        _showIndex = indexAfter(_showIndex);
        data = getAdResData(_showIndex);
    }
    return data;
}

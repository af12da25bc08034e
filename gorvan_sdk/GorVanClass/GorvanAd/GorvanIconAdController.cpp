#include "gorvan_sdk/GorVanClass/GorvanAd/GorvanIconAdController.h"

void GorvanIconAdController::init(const std::string& placementId) {
    _index = IconSbxiPathData::kNoIndex;
    SinglePlacement::init(placementId);
}

IconSbxiPathData GorvanIconAdController::getNextIconPath() {
    GorvanAd* ads = placement();
    if (!ads)
        return {};
    IconSbxiPathData icon;
    int tried = 0;
    do {
        _index = ads->indexAfter(_index);
        icon = ads->getIconSbxiPath(_index);
    } while (icon.index == IconSbxiPathData::kNoIndex && ++tried < ads->getAdMaxNum());
    return icon;
}

HouseAdResourceData GorvanIconAdController::getAdResData() {
    return placement() ? placement()->getAdResData(_index) : HouseAdResourceData();
}

void GorvanIconAdController::showAd() {
    if (placement())
        placement()->showAd(_index);
}

void GorvanIconAdController::clickAd() {
    if (placement())
        placement()->clickAd(_index);
}

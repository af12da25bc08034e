/*
 * Settles the two stored user types on a first launch and serves them from a cache that the first
 * read fills from the user data.
 */
#include "Classes/AdController.h"

#include "Classes/Tool/CoreFunc.h"
#include "Classes/Tool/NativeUtils.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"

AdController* AdController::getInstance() {
    static auto* controller = new AdController;
    return controller;
}

void AdController::randomUserLevelType() {
    constexpr int kLevelTypeOfNewPlayers = 3;
    if (GorvanFile::getInstance()->isFirstLaunchGame())
        setUserLevelType(kLevelTypeOfNewPlayers);
}

void AdController::randomUserDeviceType() {
    if (GorvanFile::getInstance()->isFirstLaunchGame())
        setUserDeviceType(getDeviceType());
}

int AdController::StoredType::get() {
    // An unset optional, not 0, means unread, so a stored 0 is also fetched only once.
    if (!value)
        value = CoreFunc::getUserDataInt(key);
    return *value;
}

void AdController::StoredType::set(int type) {
    value = type;
    CoreFunc::setUserDataInt(key, type);
}

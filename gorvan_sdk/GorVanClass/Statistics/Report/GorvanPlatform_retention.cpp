// The operations of the bridge that the retention report answers, in place of the Java side.

#include "gorvan_sdk/GorVanClass/Platform/GorvanPlatform.h"
#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanRetained.h"

void GorvanPlatform::setReturnIntSpareListForIndex(int index, int value) {
    GorvanRetained::getInstance()->setIntSpare(index, value);
}

void GorvanPlatform::setReturnLevelType(int levelType) {
    GorvanRetained::getInstance()->setLevelType(levelType);
}

void GorvanPlatform::resetReturnSendDay() {
    GorvanRetained::getInstance()->resetSendDay();
}

void GorvanPlatform::handSendReturnRequest() {
    resetReturnSendDay();
    GorvanRetained::getInstance()->handSendRequest();
}

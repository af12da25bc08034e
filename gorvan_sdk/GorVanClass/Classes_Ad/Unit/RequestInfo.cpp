/*
 * Writes a pass as six fields split by semicolons, such as "0.5000;[3,2];[3];1;3;0"; features are
 * left out.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/RequestInfo.h"

#include "engine/base/Strings.h"

std::string ad::RequestInfo::formatInfo2String() const {
    return engine::format("%0.4f;%s;%s;%s;%d;%d", startPrice, vector2String(floors).c_str(),
                          vector2String(history).c_str(), results.c_str(), lastMaxFilled, runType);
}

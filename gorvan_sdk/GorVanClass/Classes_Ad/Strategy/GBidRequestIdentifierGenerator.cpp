/*
 * Builds an identifier from a random UUID, the wall clock, the format and four random characters,
 * and holds the latest of each format until it is taken.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Strategy/GBidRequestIdentifierGenerator.h"

#include "engine/base/Clock.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

#include <utility>

namespace ad {

std::string GBidRequestIdentifierGenerator::generateIdentifier(AdShowType format) {
    std::string identifier = GorvanFile::getInstance()->getRandomUUID();
    identifier += std::to_string(engine::Clock::wallMilliseconds()) + getAdshowTypeString(format);
    identifier += GorvanTool::getInstance()->randomString(4);
    // An unknown format still gets an identifier, but none is kept for it.
    if (format != AdShowType::Unknown)
        _identifiers[format] = identifier;
    return identifier;
}

std::string GBidRequestIdentifierGenerator::getPoolIDentifier(AdShowType format) {
    return std::exchange(_identifiers[format], {});
}

} // namespace ad

#include "gorvan_sdk/GorVanClass/Statistics/Report/GorvanLevelStatistics.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdUtils.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

namespace {

void reachLevel(int level) {
    GorvanFile::getInstance()->setMaxLevel(level);
    GorvanFile::getInstance()->setCurLevel(level);
}

} // namespace

void GorvanLevelStatistics::levelStart_statistics(int, int level) {
    GorvanFile::getInstance()->aLSN();
    ad::AdUtils::shared()->setAdShowing(false);
    ad::AdUtils::shared()->setAdShowingVideo(false);
    reachLevel(level);
    _enterSecond = static_cast<int>(GorvanTool::getCurTimeSec());
    GorvanSdk::getInstance()->levelStart(level);
}

void GorvanLevelStatistics::levelFinish_statistics(int, int level, int, int, int, int, int, const std::string&,
                                                   const ExtraValues&) {
    GorvanFile::getInstance()->aLFN();
    GorvanFile::getInstance()->setMaxLevel(level + 1);
    endLevel(level, GorvanSdk::kLevelWon);
}

void GorvanLevelStatistics::levelFail_statistics(int, int level, int, int, const std::string&, const ExtraValues&) {
    endLevel(level, GorvanSdk::kLevelFailed);
    GorvanFile::getInstance()->addLevelFailNum(level);
}

void GorvanLevelStatistics::levelQuit_statistics(int, int level, int, int, const std::string&, const ExtraValues&) {
    endLevel(level, GorvanSdk::kLevelQuit);
    GorvanFile::getInstance()->addLevelQuitNum(level);
}

void GorvanLevelStatistics::endLevel(int level, int endState) {
    reachLevel(level);
    GorvanSdk::getInstance()->levelEnd(level, endState);
    _enterSecond = kNoLevel;
}

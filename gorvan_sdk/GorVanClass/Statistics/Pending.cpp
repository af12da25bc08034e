/*
 * Gives these GTUser methods bodies without effect: setup, the pause and resume calls, the
 * placement calls and the setter change nothing, and the queries answer 0 or false whatever day or
 * index they are asked about.
 */
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"

namespace gtuser2 {

struct GTDataUser {};
GTUser::GTUser() = default;
GTUser::~GTUser() = default;
void GTUser::setup(int) {}
void GTUser::onPause() {}
void GTUser::onResume() {}
void GTUser::shouldDisplayPlacement(const std::string&) {}
void GTUser::hasDisplayPlacement(const std::string&, bool, const std::string&) {}
void GTUser::clickPlacement(const std::string&) {}
int GTUser::getCustomInt(int) const {
    return 0;
}
void GTUser::QZInternalsetCustomInt(int, int) {}
int GTUser::getUserGroup() const {
    return 0;
}
int GTUser::getTodayGameTime() {
    return 0;
}
int GTUser::getSomeDayGameTime(int) {
    return 0;
}
int GTUser::getSomeDayUseCount(int) {
    return 0;
}
bool GTUser::isOneDayUserLoginAndPlay(int) {
    return false;
}

} // namespace gtuser2

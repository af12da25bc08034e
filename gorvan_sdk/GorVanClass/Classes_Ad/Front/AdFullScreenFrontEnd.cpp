/*
 * Follows one full-screen ad from the request to its end, and keeps the statistics and the game
 * informed. beginShow creates the Show, assignShow gives it to the unit that will display it, and
 * endShow closes it and answers the caller. Since a unit is asked for its own show, a late report
 * from an earlier unit need not touch the newest one. The counting methods find the page in the
 * same way, and a shared click clock links countClick with countValidClick.
 */
#include "gorvan_sdk/GorVanClass/Classes_Ad/Front/AdFullScreenFrontEnd.h"

#include "gorvan_sdk/GorVanClass/Classes_Ad/Bidding/AdServerBidPreloader.h"
#include "gorvan_sdk/GorVanClass/Classes_Ad/Unit/AdAdapterFactory.h"
#include "gorvan_sdk/GorVanClass/GorvanSdk.h"
#include "gorvan_sdk/GorVanClass/KivMusic.h"
#include "gorvan_sdk/GorVanClass/Statistics/History/GorvanAdStatistics.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GTUser.h"
#include "gorvan_sdk/GorVanClass/Statistics/User/GorvanUserData.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTool.h"

using namespace engine;

namespace ad {
namespace {

constexpr const char* kSinceClick = "StatisticsAdClickedTimeSec";
constexpr int kValidClickSeconds = 5;

void tellGameAdClosed() {
    if (GorvanDelegate* game = GorvanSdk::getInstance()->getGorvanDelegate())
        game->gorvanInterstitialAdClose();
}

} // namespace

void AdFullScreenFrontEnd::beginShow(Show::Caller caller) {
    // The last one may report its close only when the next one is on screen.
    if (_show)
        _show->giveBackForGood();
    _show = makeRef<Show>(std::move(caller));
    gtuser2::GTUser::getInstance()->shouldDisplayPlacement(_show->getPage());
}

void AdFullScreenFrontEnd::assignShow(AdAdapter* unit) const {
    unit->setNextShow(_show);
}

RefPtr<Show> AdFullScreenFrontEnd::showOf(const AdAdapter* unit) const {
    return unit ? RefPtr<Show>(&unit->getShow()) : _show;
}

void AdFullScreenFrontEnd::endShow(const AdAdapter* unit) {
    // The local reference keeps the show alive while the caller is answered, even if that answer
    // starts another show and replaces _show.
    if (const RefPtr<Show> show = showOf(unit)) {
        show->end();
        show->answer(true, "");
    }
}

std::string AdFullScreenFrontEnd::pageOf(const AdAdapter* unit) const {
    const std::string page = unit ? unit->getShow().getPage() : "";
    return page.empty() ? getCurrentShowingPageName() : page;
}

void AdFullScreenFrontEnd::dropCallbacks() {
    if (_show)
        _show->dropCallbacks();
    // Units may still hold shows older than _show, so those of this format are cleared too; other
    // formats keep their callbacks.
    for (const AdAdapter* unit : AdAdapterFactory::getInstance()->getAdapters())
        if (unit->getAdShowType() == _format)
            unit->getShow().dropCallbacks();
}

void AdFullScreenFrontEnd::countShow(const AdAdapter* unit) const {
    const std::string page = pageOf(unit);
    GorvanAdStatistics::getInstance()->sendAdPositionShow(page);
    GorvanTool::getInstance()->resetStartTime(kSinceClick);
    GorvanFile::getInstance()->addTotalAdShowNum();
    gtuser2::GTUser::getInstance()->hasDisplayPlacement(page, unit->getAdType() == AdType_Native_Gorvan,
                                                        unit->getAdId());
}

void AdFullScreenFrontEnd::countClick(const AdAdapter* unit) const {
    auto* file = GorvanFile::getInstance();
    const int level = GorvanUserData::getInstance()->getCurLevel();
    file->setLevelAdClick(level, file->getLevelAdClick(level) + 1);
    GorvanTool::getInstance()->setStartTime(kSinceClick);
    gtuser2::GTUser::getInstance()->clickPlacement(pageOf(unit));
}

bool AdFullScreenFrontEnd::countValidClick() const {
    // The limit is included: five seconds away count as valid, four do not.
    const bool isValid = GorvanTool::getInstance()->getIntervalTimeForStart(kSinceClick) >= kValidClickSeconds;
    if (isValid)
        GorvanFile::getInstance()->addTotalInterstitialAdValidClickNum();
    return isValid;
}

void AdFullScreenFrontEnd::tellGameAdOpened(const AdAdapter* unit) const {
    // One that has gone already would leave the game silent.
    GorvanDelegate* game = GorvanSdk::getInstance()->getGorvanDelegate();
    if (Show& show = unit->getShow(); game && show.isOpen()) {
        game->gorvanInterstitialAdOpen();
        // The close is registered only after the game has heard of the opening, so none is owed
        // for an opening it was never told of. A show that is no longer open skips both, while the
        // bidding and the music are told in either case.
        show.takeFromGame(tellGameAdClosed);
    }
    AdServerBidPreloader::getInstance()->notifyAdShow(_format);
    gorvan::KivMusic::getInstance()->onAdShowStart();
}

} // namespace ad

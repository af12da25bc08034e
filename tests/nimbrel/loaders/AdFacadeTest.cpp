/*
 * Takes the ad singleton through three states, untouched, with a host installed and with none, and
 * notes which callback showVideo runs before it returns.
 */
#include "nimbrel/host/KivAd.h"

#include <gtest/gtest.h>

using namespace kivprotocol;

namespace {

TEST(AdFacade, AVideoIsAnsweredByTheHostNeverByTheBuiltInOneAndAtOnceByNone) {
    struct Generous : KivAdImpl {
        void showVideo(const std::string&, const AdCallback& onRewarded, const AdCallback&) override { onRewarded(); }
    };
    KivAd& ads = *KivAd::getInstance();
    const auto answer = [&] {
        std::string heard;
        ads.showVideo(
            "page", [&] { heard = "rewarded"; }, [&] { heard = "not rewarded"; });
        return heard;
    };
    // Has to come before both setKivAdImpl calls, because the singleton keeps what they install.
    EXPECT_EQ(answer(), "");
    ads.setKivAdImpl(std::make_shared<Generous>());
    EXPECT_EQ(answer(), "rewarded");
    ads.setKivAdImpl(nullptr);
    EXPECT_EQ(answer(), "not rewarded");
    EXPECT_FALSE(ads.hasVideo("page"));
}

} // namespace

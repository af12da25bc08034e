#pragma once

#include "gorvan_sdk/GorVanClass/GorvanDelegate.h"
#include "tests/support/engine/AssetFolder.h"
#include "tests/support/engine/Stage.h"
#include "tests/support/java/JavaSide.h"

namespace support {

/// All that the SDK meets on a phone but the game: a stage on fixed time, the Java side, the packaged files with a
/// folder of the test's own in front. It stands in for the game too, and notes what that is told.
struct Phone : GorvanDelegate {
    static constexpr int kLevelType = 3;
    static constexpr int kUserGroup = 2;

    Phone();
    Phone(const std::string& dataFolder, double wallSeconds);

    /// Takes the place of a value of "app.txt"; before anything reads that.
    static void configure(const std::string& section, const std::string& key, const std::string& value);
    void startSdk(int levelType = kLevelType, int userGroup = kUserGroup);
    /// To the background, for that many seconds without frames, and back.
    void leaveFor(double seconds);

    void gorvanInterstitialAdCallback(const std::string& position) override { told.push_back("house ad " + position); }
    void gorvanInterstitialAdOpen() override { told.push_back("ad opens"); }
    void gorvanInterstitialAdClose() override { told.push_back("ad closes"); }
    void bannerFirstShowCallback() override { told.push_back("first banner"); }

    JavaSide java;
    AssetFolder assets;
    std::vector<std::string> told;
};

} // namespace support

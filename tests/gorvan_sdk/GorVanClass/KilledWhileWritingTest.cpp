#include "engine/files/FileUtils.h"
#include "gorvan_sdk/GorVanClass/Store/GorvanFile.h"
#include "java/standin/StandIn.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>

namespace {

/// One counter of each of the two stores.
struct Stored {
    int launches = 0;
    int crashes = 0;
};

/// One run of the app: it reports what it finds, and then everything that it has stored, without end.
[[noreturn]] void storeForEver(const std::string& folder, int pipe) {
    java::installStandIn({.dataFolder = folder});
    GorvanFile file;
    for (Stored stored{file.getLoginGameNum(), file.getCrashTimes()}; write(pipe, &stored, sizeof stored) > 0;
         stored = {stored.launches + 1, stored.crashes + 1}) {
        file.addLoginGameNum();
        file.addCrashRecord();
    }
    _exit(1);
}

} // namespace

TEST(KilledWhileWriting, TheNextRunFindsEverythingThatWasStored) {
    const std::string folder = engine::FileUtils::getInstance()->makeTemporaryFolder();
    Stored reported;
    for (int run = 0; run < support::longRun(15, 300); ++run) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        const pid_t app = fork();
        ASSERT_GE(app, 0);
        if (app == 0)
            storeForEver(folder, ends[1]);
        close(ends[1]);

        const auto receive = [&](Stored& stored) { return read(ends[0], &stored, sizeof stored) == sizeof stored; };
        Stored found;
        EXPECT_TRUE(receive(found));
        EXPECT_GE(found.launches, reported.launches);
        EXPECT_GE(found.crashes, reported.crashes);

        EXPECT_TRUE(receive(reported));
        // Moves the kill to ever other moments of a write.
        const auto killAt = std::chrono::steady_clock::now() + std::chrono::microseconds(run * 137 % 2000);
        while (std::chrono::steady_clock::now() < killAt) {
        }
        kill(app, SIGKILL);
        while (receive(reported)) {
        }
        waitpid(app, nullptr, 0);
        close(ends[0]);
    }
}

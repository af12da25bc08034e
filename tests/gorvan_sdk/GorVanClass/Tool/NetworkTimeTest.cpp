/*
 * Tests the network time query and the GorvanTime service against a small UDP time server that the
 * test itself plays on the loopback address. A query runs on another thread, so the test starts
 * it, answers it with answer() and then waits for the result. The device clock is fixed, which
 * makes the differences exact.
 */
#include "engine/base/Clock.h"
#include "engine/base/Scheduler.h"
#include "gorvan_sdk/GorVanClass/Tool/GorvanTime.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <future>

using namespace engine;

namespace {

constexpr std::uint32_t kNow = 1'750'000'000;
// NTP counts seconds from 1900 and Unix time from 1970; this is the distance between them.
constexpr std::uint32_t kSince1900 = 2'208'988'800;

/// Plays the time server on a free port of this machine.
struct NetworkTime : testing::Test {
    NetworkTime() {
        Clock::fix(kNow);
        // The port is left at 0, so the system picks a free one, and getsockname() then tells
        // which.
        sockaddr_in local{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof local;
        EXPECT_EQ(bind(server, reinterpret_cast<sockaddr*>(&local), size), 0);
        getsockname(server, reinterpret_cast<sockaddr*>(&local), &size);
        address = "127.0.0.1:" + std::to_string(ntohs(local.sin_port));
        // Points into `address`, which must therefore neither change nor go away while queries
        // run.
        NTP_SERVER = address.c_str();
    }
    ~NetworkTime() override {
        close(server);
        close(stranger);
    }

    /// Waits for a request. A stranger's datagram with the time 1 gets there before the reply.
    void answer(std::uint32_t secondsSince1900, std::size_t length = 48) const {
        std::uint32_t packet[12];
        sockaddr client;
        socklen_t size = sizeof client;
        ASSERT_EQ(recvfrom(server, packet, sizeof packet, 0, &client, &size), 48);
        EXPECT_EQ(ntohl(packet[0]), 0x1B000000u);
        packet[10] = htonl(kSince1900 + 1);
        sendto(stranger, packet, sizeof packet, 0, &client, size);
        packet[10] = htonl(secondsSince1900);
        sendto(server, packet, length, 0, &client, size);
    }

    // Needs a calibration already under way, or answer() would wait forever. The loop then waits
    // until the service has dealt with the reply.
    void answerTheService(std::uint32_t seconds, std::size_t length = 48) const {
        ASSERT_TRUE(time().isCalibrating());
        answer(kSince1900 + seconds, length);
        while (time().isCalibrating())
            std::this_thread::yield();
    }

    static GorvanTime& time() { return *GorvanTime::getInstance(); }

    const int server = socket(AF_INET, SOCK_DGRAM, 0);
    const int stranger = socket(AF_INET, SOCK_DGRAM, 0);
    std::string address;
};

} // namespace

TEST_F(NetworkTime, ReadsTheAskedServersTimeBeyondTheRolloverOf2036) {
    // The 32-bit count starts again at 0 in 2036, so values below the 1970 mark belong to the next
    // round: 0 means 4,294,967,296 - 2,208,988,800 = 2,085,978,496.
    for (const auto& [sent, expected] : {std::pair(kSince1900, 0), {0, 2'085'978'496}}) {
        std::int64_t seconds = -1;
        auto query = std::async(std::launch::async, [&] { return queryNtpTime(seconds); });
        answer(sent);
        EXPECT_TRUE(query.get());
        EXPECT_EQ(seconds, expected);
    }
}

TEST_F(NetworkTime, OverrulesTheDeviceOnlyBeyondThreeSeconds) {
    for (const auto& [ahead, taken] : {std::pair(3, 0), {-4, -4}, {4, 4}}) {
        time().calibrateTime();
        answerTheService(kNow + ahead);
        EXPECT_EQ(time().getTimeInfo().timestamp, kNow + taken);
    }
    // The correction of 4 seconds from the last round stays. Ten seconds pass, giving 14, and the
    // changed wall clock shows in getClientTimestamp() alone.
    Clock::advance(10);
    Clock::shiftWall(86400);
    EXPECT_EQ(time().getTimeInfo().timestamp, kNow + 14);
    EXPECT_EQ(GorvanTime::getClientTimestamp(), kNow + 86410);
}

TEST_F(NetworkTime, AsksOnEveryTickUntilItSucceedsAndThenOnEveryFifth) {
    const auto tick = [] { Scheduler::getInstance()->update(100); };
    // Creates the service before the first tick, so that it is there to be called.
    time();
    tick();
    // One byte short, so this attempt fails and the very next tick asks again.
    answerTheService(kNow, 47);
    EXPECT_FALSE(time().getTimeInfo().calibrated);
    tick();
    answerTheService(kNow);
    EXPECT_TRUE(time().getTimeInfo().calibrated);
    for (int quiet = 0; quiet < 4; ++quiet) {
        tick();
        ASSERT_FALSE(time().isCalibrating());
    }
    tick();
    answerTheService(kNow);
}

/*
 * Runs a host function in a forked child that ends by SIGKILL and carries its results back over a
 * pipe, one JSON object per line. The parent reads until the pipe closes, reaps the child, then
 * folds the messages into its own clock, report list and test result. The pipe end and the kill
 * delay are set in the child alone, so report, armKill and killNow belong inside a run. Variables
 * that a run changes stay in the child's memory; reports are the way out.
 */
#include "tests/support/gorvan_sdk/Installation.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

using namespace engine;

namespace support {
namespace {

// What a run knows of the test's process.
int toTheTest = -1;
std::optional<int> killDelay;

/// One line: the time, whether an expectation has failed, and perhaps a report.
void tell(Json::Object message) {
    message["time"] = Clock::wallSeconds();
    message["failed"] = testing::Test::HasFailure();
    // SIGKILL flushes no stdio buffers, so failure messages still waiting in stdout would be lost
    // without this.
    std::fflush(stdout);
    dprintf(toTheTest, "%s\n", Json(message).dump().c_str());
}

std::string readToEnd(int descriptor) {
    std::string text;
    std::array<char, 1 << 16> chunk;
    for (ssize_t count; (count = read(descriptor, chunk.data(), chunk.size())) > 0;)
        text.append(chunk.data(), count);
    return text;
}

} // namespace

Installation::Installation() : _dataFolder(FileUtils::getInstance()->makeTemporaryFolder()) {}

Json::Array Installation::run(const Life& life) {
    return runHost(std::nullopt, onAPhone(life));
}

Json::Array Installation::runAndKill(int microseconds, const Life& life) {
    return runHost(microseconds, onAPhone(life));
}

void Installation::report(const Json& value) {
    tell({{"report", value}});
}

void Installation::armKill() {
    if (!killDelay)
        return;
    // Sent before the timer starts, so the parent has a time and a failure state even if the kill
    // comes at once.
    tell({});
    sigevent event{.sigev_signo = SIGKILL, .sigev_notify = SIGEV_SIGNAL};
    // Splits the delay into seconds and nanoseconds: 2'500'000 gives 2 and 500'000'001. The extra
    // nanosecond matters for a delay of 0, as an all-zero value would disarm the timer.
    const itimerspec delay{.it_value = {*killDelay / 1'000'000, *killDelay % 1'000'000 * 1000L + 1}};
    timer_t timer;
    ASSERT_TRUE(timer_create(CLOCK_MONOTONIC, &event, &timer) == 0 && timer_settime(timer, 0, &delay, nullptr) == 0);
}

void Installation::killNow() {
    tell({});
    raise(SIGKILL);
    std::abort();
}

std::function<void()> Installation::onAPhone(const Life& life) const {
    return [this, &life] {
        Phone phone(_dataFolder, _wallSeconds);
        Random::fixSeed(_runs);
        life(phone);
        killNow(); // While the phone still stands.
    };
}

Json::Array Installation::runHost(std::optional<int> killAfterMicroseconds, const std::function<void()>& host) {
    ++_runs;
    int ends[2];
    // Text still buffered at the fork would be copied into the child and printed twice.
    std::fflush(nullptr);
    const pid_t app = pipe(ends) == 0 ? fork() : -1;
    if (app < 0)
        throw std::runtime_error("cannot start a process");
    if (app == 0) {
        toTheTest = ends[1];
        killDelay = killAfterMicroseconds;
        try {
            host();
        } catch (const std::exception& error) {
            ADD_FAILURE() << "the run threw: " << error.what();
        }
        // Also reached when the host returns or throws, so the child does not go on into the rest
        // of the test program.
        killNow();
    }
    // While the parent holds a write end, the read below would not see the end of the pipe.
    close(ends[1]);
    // Reading comes before waitpid: a child that has filled the pipe blocks until someone reads,
    // and would not end.
    std::istringstream lines(readToEnd(ends[0]));
    close(ends[0]);
    int status = 0;
    waitpid(app, &status, 0);

    bool failed = !WIFSIGNALED(status) || WTERMSIG(status) != SIGKILL;
    Json::Array reported;
    // A kill can cut a line short. The last piece without a newline sets eof and is dropped before
    // it reaches the parser.
    for (std::string line; std::getline(lines, line) && !lines.eof();) {
        const Json message = Json::parse(line);
        _wallSeconds = message["time"].asDouble();
        failed |= message["failed"].asBool();
        if (message.contains("report"))
            reported.push_back(message["report"]);
    }
    EXPECT_FALSE(failed) << "run " << _runs << " failed or crashed; see above";
    _reports.insert(_reports.end(), reported.begin(), reported.end());
    return reported;
}

} // namespace support

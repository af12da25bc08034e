#pragma once

#include "engine/base/Json.h"
#include "tests/support/gorvan_sdk/Phone.h"

#include <optional>

namespace support {

/// One data folder on which the app starts again and again, each time in a process of its own with fresh singletons.
/// The test's own process must not start the SDK or any thread. Expectations inside a run count for the test.
///
///     support::Installation app;
///     app.run([](Phone& phone) { phone.startSdk(); Installation::report(uuid()); });
///     app.pass(3600);
///     app.run([&](Phone& phone) { phone.startSdk(); EXPECT_EQ(app.reports()[0], uuid()); });
class Installation {
public:
    using Life = std::function<void(Phone&)>;

    Installation();

    /// One run, which ends as a phone ends an app: killed, without a word. For a tidy end, go to the background first.
    /// Returns what this run reported.
    engine::Json::Array run(const Life& life);
    /// The same, but killed that many real microseconds after it has called `armKill`, unless it ends before.
    engine::Json::Array runAndKill(int microseconds, const Life& life);
    /// For a run that brings its own host in place of the `Phone`, on `dataFolder` and from `wallSeconds` on.
    engine::Json::Array runHost(std::optional<int> killAfterMicroseconds, const std::function<void()>& host);

    // Inside a run.
    /// Hands a value to the test at once.
    static void report(const engine::Json& value);
    static void armKill();
    [[noreturn]] static void killNow();

    /// Time between runs; a run starts on the wall clock where the last one ended.
    void pass(double seconds) { _wallSeconds += seconds; }
    double wallSeconds() const { return _wallSeconds; }
    /// Of all runs so far.
    const engine::Json::Array& reports() const { return _reports; }
    const std::string& dataFolder() const { return _dataFolder; }

private:
    std::function<void()> onAPhone(const Life& life) const;

    std::string _dataFolder;
    double _wallSeconds = kSomeNoon;
    int _runs = 0;
    engine::Json::Array _reports;
};

} // namespace support

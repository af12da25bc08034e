#include "engine/files/Settings.h"

#include "engine/files/FileUtils.h"
#include "engine/files/KeyValueFile.h"
#include "tests/support/engine/Damage.h"
#include "tests/support/engine/LogCapture.h"
#include "tests/support/engine/Stage.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <climits>
#include <csignal>
#include <thread>

using namespace engine;

namespace {

struct SettingsStore : testing::Test {
    FileUtils* files = FileUtils::getInstance();
    Settings* settings = Settings::getInstance();
    std::string folder = files->makeTemporaryFolder();
    std::string path = folder + '/' + Settings::kFileName;

    SettingsStore() { settings->open(folder); }

    std::string onDisk(const std::string& key) const {
        const auto entries = keyValueFile::read(path);
        return entries.contains(key) ? *entries.at(key) : "(absent)";
    }
};

} // namespace

TEST_F(SettingsStore, EveryKindOfValueComesBackExactly) {
    const std::string awkward("  <a b=\"&\">\r\n\0\xff 保存", 23);
    settings->setString(awkward, awkward);
    settings->setString("plain", " <\"&'>  ");
    settings->setString("empty", "");
    settings->setInt("int", INT_MIN);
    settings->setFloat("float", 0.1f);
    settings->setDouble("double", 1.0 / 3);
    settings->setBool("off", false);
    settings->setInt("gone", 1);
    settings->remove("gone");
    settings->open(folder);

    EXPECT_EQ(settings->getString(awkward), awkward);
    EXPECT_EQ(settings->getString("plain"), " <\"&'>  ");
    EXPECT_EQ(settings->getString("empty", "default"), "");
    EXPECT_EQ(settings->getInt("int"), INT_MIN);
    EXPECT_EQ(settings->getFloat("float"), 0.1f);
    EXPECT_EQ(settings->getDouble("double"), 1.0 / 3);
    EXPECT_FALSE(settings->getBool("off", true));
    EXPECT_EQ(settings->getInt("gone", 7), 7);
}

TEST_F(SettingsStore, AValueReadsSensiblyAsAnotherType) {
    settings->setFloat("real", 12.7f);
    settings->setBool("on", true);
    settings->setString("text", "13");
    settings->setDouble("huge", 1e300);
    EXPECT_EQ(settings->getInt("real"), 12);
    EXPECT_EQ(settings->getInt("on"), 1);
    EXPECT_EQ(settings->getInt("text"), 13);
    EXPECT_TRUE(settings->getBool("text"));
    EXPECT_EQ(settings->getInt("huge"), INT_MAX);
}

TEST_F(SettingsStore, SetsReachTheDiskUnaskedAndTheFileIsWholeAtEveryMoment) {
    const support::LogCapture log;
    settings->setString("big", std::string(200'000, 'x'));
    std::jthread counter([&](std::stop_token stop) {
        for (int i = 0; !stop.stop_requested(); ++i)
            settings->setInt("count", i);
    });
    std::set<std::string> seen;
    const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (seen.size() < 6 && std::chrono::steady_clock::now() < deadline)
        seen.insert(onDisk("count"));
    EXPECT_EQ(seen.size(), 6u);
    EXPECT_TRUE(log.lines().empty());
}

TEST(SettingsStoreDeathTest, AKillRightAfterASetLosesNothing) {
    const std::string folder = FileUtils::getInstance()->makeTemporaryFolder();
    Settings* settings = Settings::getInstance();
    const auto play = [&] {
        settings->open(folder);
        settings->setInt("gone", 1);
        settings->flush();
        settings->remove("gone");
        for (int level = 1; level <= 50; ++level)
            settings->setInt("level", level);
        std::raise(SIGKILL);
    };
    EXPECT_EXIT(play(), testing::KilledBySignal(SIGKILL), "");

    settings->open(folder);
    EXPECT_EQ(settings->getInt("level"), 50);
    EXPECT_FALSE(settings->contains("gone"));
}

TEST_F(SettingsStore, AFullDiskLosesNothingThatWasThere) {
    settings->setInt("coins", 5);
    settings->flush();

    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit tight{20, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &tight);
    settings->setInt("coins", 6);
    settings->flush();
    const auto whileFull = onDisk("coins");
    setrlimit(RLIMIT_FSIZE, &before);

    EXPECT_EQ(whileFull, "5");
    settings->flush();
    EXPECT_EQ(onDisk("coins"), "6");
}

TEST_F(SettingsStore, ARestoredFileIsNotOverwritten) {
    settings->setInt("level", 40);
    settings->prepareReload();
    const auto backup = files->readText(path);
    settings->reload();

    settings->setInt("level", 2);
    settings->prepareReload();
    EXPECT_EQ(onDisk("level"), "2");
    settings->setInt("meanwhile", 1);
    files->writeFile(path, backup);
    settings->flush();
    settings->reload();
    EXPECT_EQ(settings->getInt("level"), 40);
}

TEST_F(SettingsStore, ATruncatedFileKeepsWholeValuesOnly) {
    for (const char* key : {"a", "b", "c"})
        settings->setInt(key, 12345);
    settings->flush();
    const auto whole = files->readText(path);
    const support::LogCapture log;
    for (std::size_t length = 0; length < whole.size() - 1; length += 3) {
        files->writeFile(path, whole.substr(0, length));
        settings->reload();
        for (const char* key : {"a", "b", "c"})
            EXPECT_EQ(settings->getInt(key, 12345), 12345) << length;
    }
    EXPECT_TRUE(settings->contains("b"));
    EXPECT_GT(log.countOf(path), 0);
}

TEST_F(SettingsStore, AStoreWithADamagedFileGoesOnSaving) {
    const support::LogCapture log;
    settings->setInt("level", 40);
    settings->setString("name", "Zoë");
    settings->flush();
    const auto good = files->readText(path);
    Random random(3);
    for (int run = support::longRun(40, 2000); run > 0; --run) {
        files->writeFile(path, run % 2 ? support::damaged(good, random) : support::withWildNumbers(good, random));
        settings->reload();
        const int level = settings->getInt("level");
        settings->setInt("copy", level);
        settings->flush();
        EXPECT_EQ(onDisk("copy"), std::to_string(level));
    }
}

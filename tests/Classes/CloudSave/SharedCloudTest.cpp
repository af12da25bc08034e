/*
 * Plays random visits of three devices to one player's cloud and checks that no progress is lost
 * unless the player gave it up. Cloud keeps the save in a file and answers the app's uploads and
 * loads according to the visit's fate. The app may be ended halfway through a visit, so say()
 * sends out what happened and the test judges the reports afterwards. The last level reported by a
 * device is carried along and compared with its next start.
 */
#include "Classes/CloudSave/SaveProgressModule.h"
#include "Classes/GameApplication.h"
#include "engine/base/Clock.h"
#include "engine/base/Codecs.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"
#include "engine/scene/View.h"
#include "gorvan_sdk/GorVanClass/CloudSave/Space/DataSave.h"
#include "nimbrel/script/host/BTManger.h"
#include "tests/support/gorvan_sdk/Installation.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace engine;
using namespace support;
using namespace testing;

namespace {

/// What happens to a device's uploads during one visit.
enum class Fate { Arrives, GetsLost, AnswerGetsLost, IsOvertaken, EndsTheApp, kCount };

// The defaults describe an empty cloud: time 0 makes a load answer without success, and level -1
// lies below any real level, so a first upload never counts as a fall.
struct Snapshot {
    int level = -1;
    std::int64_t time = 0;
    std::string data;
};

constexpr int kRivalLevel = 30;

/// One player's cloud, in a file that all the app's processes can reach.
class Cloud {
public:
    Snapshot stored() const {
        const Json json = Json::parse(FileUtils::getInstance()->readText(_file));
        if (!json.isObject())
            return {};
        return {json["level"].asInt(), json["time"].asInt64(),
                std::string(asText(base64Decode(json["data"].asString())))};
    }

    void store(int level, const std::string& data) const {
        // Times rise strictly, even when two saves fall in one millisecond or the device's clock
        // is behind: with 5000 stored and a clock at 4000, the new time is 5001.
        const std::int64_t time = std::max(Clock::wallMilliseconds(), stored().time + 1);
        const Json json = Json::Object{{"level", level}, {"time", time}, {"data", base64Encode(data)}};
        EXPECT_TRUE(FileUtils::getInstance()->writeFile(_file, json.dump()));
    }

    void serve(JavaSide& java, Fate fate) const {
        for (const bool force : {false, true})
            java.answerBy(force ? "forceSaveSnapshot" : "saveSnapshot", [=, this](const java::Arguments& upload) {
                receive(upload, force, fate);
                return java::JavaValue();
            });
        java.answerBy("loadDefaultSnapshot", [=, this](const java::Arguments& name) {
            const Snapshot found = stored();
            if (fate != Fate::GetsLost)
                java::callNativeLater("nativeLoadSnapshotResult",
                                      {found.time > 0, "", name[0], std::to_string(found.level), std::int64_t{0},
                                       found.time, toBytes(found.data)});
            return java::JavaValue();
        });
    }

    void clear() const { std::filesystem::remove(_file); }

    std::string rival; ///< The save of a device that is far ahead, and may be faster than an answer.

private:
    void receive(const java::Arguments& upload, bool force, Fate fate) const {
        if (fate == Fate::GetsLost)
            return;
        const Snapshot found = stored();
        // An unforced upload is refused if the cloud's save is newer than the time the upload
        // names: 5001 against 5000 is a conflict, equal times are not.
        const bool isRefused = !force && found.time > upload[3].as<std::int64_t>();
        // Only a refused upload can be overtaken. The rival's level 30 then goes into the cloud
        // while the answer below still carries the older snapshot, so the player decides on a
        // state that is already out of date.
        if (!isRefused)
            store(std::stoi(upload[1].as<std::string>()), std::string(asText(upload[5].as<Bytes>())));
        else if (fate == Fate::IsOvertaken && found.level < kRivalLevel)
            store(kRivalLevel, rival);
        // This fate and the next strike after the store, so the cloud may hold a save of which the
        // device never hears.
        if (fate == Fate::EndsTheApp)
            Installation::killNow();
        if (fate == Fate::AnswerGetsLost)
            return;
        const Snapshot conflict = isRefused ? found : Snapshot{.level = 0};
        java::callNativeLater("nativeSaveSnapshotResult",
                              {!isRefused, "", isRefused ? 0 : stored().time, isRefused, toBytes(conflict.data),
                               std::to_string(conflict.level), std::int64_t{0}, conflict.time, std::int64_t{0}});
    }

    std::string _file = FileUtils::getInstance()->makeTemporaryFolder() + "/cloud";
};

int ownLevel() {
    return Settings::getInstance()->getInt("level");
}

struct Game : SaveProgressDelegate {
    int getMaxLevel() override { return ownLevel(); }
    Node* getTopNode() override { return Director::getInstance()->getRunningScene(); }
};

Node* shown(const char* name) {
    Node* node = Director::getInstance()->getRunningScene()->findDescendant(name);
    return node && node->isShown() ? node : nullptr;
}

// The test reads these reports in order once the run has ended, so each must go out before
// anything that can end the app.
void say(const char* what, int level) {
    Installation::report(Json::Object{{what, level}});
}

void openGame() {
    DataSave::getInstance();
    GameApplication::prepareEngine();
    auto* director = Director::getInstance();
    director->setView(View::create("Bubble"));
    director->getView()->setDesignResolutionSize({640, 1136});
    director->replaceScene(Scene::create());
    SaveProgressModule::getInstance()->init(std::make_unique<Game>());
    BTManger::getInstance()->startGame();
}

/// The map, where the player may be asked.
void openMap(const Cloud& cloud, bool takesCloud) {
    SaveProgressModule::getInstance()->checkConflict({});
    runFor(0.5);
    if (!shown("SaveChoice"))
        return;
    tap(shown(takesCloud ? "cloudCard" : "localCard"));
    tick(3);
    // Said before the tap, as an upload that follows it can end the app.
    if (!takesCloud)
        say("keeps", ownLevel());
    tap(shown("btnKeep"));
    skip(31);
    if (shown("SaveRestart")) {
        say("takes", cloud.stored().level);
        Installation::killNow();
    }
    if (Node* later = shown("btnLater"))
        tap(later);
    tick(3);
}

struct Device {
    Installation app;
    std::optional<int> level = 0; ///< Nothing, once its settings were lost.
};

} // namespace

class SharedCloud : public TestWithParam<int> {};
INSTANTIATE_TEST_SUITE_P(Seed, SharedCloud, Range(1, 1 + longRun(4, 100)));

TEST_P(SharedCloud, LosesNoProgressThatThePlayerHasNotGivenUp) {
    Random random(GetParam());
    Cloud cloud;
    // A separate installation makes a real save at level 30 for the rival. The cloud is cleared
    // afterwards, so the three devices begin with an empty one.
    Installation().run([&](Phone& phone) {
        cloud.serve(phone.java, Fate::Arrives);
        openGame();
        Settings::getInstance()->setInt("level", kRivalLevel);
        SaveProgressModule::getInstance()->upload();
        tick(6);
    });
    cloud.rival = cloud.stored().data;
    cloud.clear();
    std::vector<Device> devices(3);
    double now = kSomeNoon;
    std::string story;

    const auto visit = [&](Device& device, Fate fate, int wins, bool takesCloud) {
        const int before = cloud.stored().level;
        // Brings the device's clock to at least a minute past now: at 100 seconds with now at 500,
        // it passes 460. A clock that is already ahead moves on by 60.
        device.app.pass(std::max(0.0, now - device.app.wallSeconds()) + 60);
        const auto reports = device.app.run([&](Phone& phone) {
            cloud.serve(phone.java, fate);
            openGame();
            say("starts", ownLevel());
            SaveProgressModule::getInstance()->loginGoogle();
            skip(31);
            openMap(cloud, takesCloud);
            for (int win = 0; win < wins; ++win) {
                Settings::getInstance()->setInt("level", ownLevel() + 1);
                // The win must be on disk before it is reported and uploaded; the upload may end
                // the app, and the next start is expected to show this level.
                Settings::getInstance()->flushAndWait();
                say("wins", ownLevel());
                SaveProgressModule::getInstance()->upload();
                skip(31);
                openMap(cloud, takesCloud);
            }
        });
        now = std::max(now, device.app.wallSeconds());

        story += "\n  device " + std::to_string(&device - devices.data()) + ", fate " +
                 std::to_string(static_cast<int>(fate)) + ", cloud " + std::to_string(before) + ':';
        bool keeps = false;
        for (const Json& report : reports) {
            const auto& [what, level] = *report.asObject().begin();
            story += ' ' + what + ' ' + level.dump();
            if (what == "starts") {
                // Without a known level the start is compared with itself and passes, whatever
                // survived the loss.
                EXPECT_EQ(level.asInt(), device.level.value_or(level.asInt())) << story;
            }
            device.level = level.asInt();
            keeps |= what == "keeps";
        }
        // The cloud may fall only in a visit where the player chose the local save over it.
        EXPECT_TRUE(keeps || cloud.stored().level >= before) << "the cloud fell to " << cloud.stored().level << story;
    };

    for (int step = 0; step < 12 && !HasFailure(); ++step) {
        Device& device = devices[random.below(3)];
        if (random.below(6) == 0) {
            std::filesystem::remove_all(device.app.dataFolder() + "/preferences");
            device.level.reset();
            story += "\n  the next device has lost its settings";
        }
        // Half the draws are Arrives outright and the rest pick among all five fates, so about six
        // visits in ten arrive and each trouble gets one in ten.
        const auto fate = random.below(2) == 0 ? Fate::Arrives : static_cast<Fate>(random.below(int(Fate::kCount)));
        visit(device, fate, random.between(0, 3), random.below(3) != 0);
    }
    // A device seen early in the first round can miss what a later one brings to the cloud; the
    // second round lets it catch up.
    for (int round = 0; round < 2; ++round)
        for (Device& device : devices)
            visit(device, Fate::Arrives, 0, true);
    for (const Device& device : devices)
        EXPECT_EQ(device.level, cloud.stored().level) << story;
}

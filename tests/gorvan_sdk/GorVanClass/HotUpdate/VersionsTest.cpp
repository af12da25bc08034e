// Devices on which several patches change from version to version, while downloads fail, the disk fills up and the app
// is killed.
#include "engine/base/Random.h"
#include "tests/gorvan_sdk/GorVanClass/HotUpdate/UpdatingApp.h"
#include "tests/support/engine/FullDisk.h"

using namespace engine;
using namespace support;
using namespace testing;
using standin::Updates;

namespace {

/// The folder of one lies within that of another.
constexpr const char* kPatches[] = {"ui", "ui/dark", "fx"};
/// What is a folder in one version may be a file in the next.
constexpr const char* kNames[] = {"menu", "menu/start", "menu/start/icon", "rules", "sea/wave", "sea/foam"};
const Updates::Files kPackaged{{"rules", "packaged"}, {"sea/wave", "packaged"}};

enum class Disturbance { None, NoServer, FailedDownloads, FullDisk, Kill };

class Devices : public TestWithParam<int> {
protected:
    /// Every third patch that is published is withdrawn, or an older version of it returns.
    void publish() {
        const std::string patch = kPatches[random.below(std::size(kPatches))];
        auto& known = versions[patch];
        if (known.empty())
            known[0] = {};
        int version = static_cast<int>(known.size());
        if (random.below(3) == 0)
            version = random.below(version);
        else
            known[version] = someFiles(patch + ' ' + std::to_string(version));
        updates().publishPatch(patch, version, known.at(version));
        current[patch] = version;
    }

    /// Half of them are alike, and so share their download.
    Updates::Files someFiles(const std::string& content) {
        Updates::Files files;
        for (const std::string name : kNames) {
            const auto isInTheWay = [&](const auto& file) {
                return file.first.starts_with(name + '/') || name.starts_with(file.first + '/');
            };
            if (random.below(2) == 0 && std::ranges::none_of(files, isInTheWay))
                files[name] = random.below(2) == 0 ? content : content + ' ' + name;
        }
        return files;
    }

    /// The game finds the files of exactly the versions that the app claims to have, the last patch first.
    void expectWhatIsClaimed(const UpdatingApp& app) const {
        Updates::Files expected = kPackaged;
        const QZHotUpdate::LocalState state = app.controller->getCurrentLocalState();
        for (const auto& patch : state.patches()) {
            for (const auto& [name, content] : versions.at(patch.patchname()).at(static_cast<int>(patch.version())))
                expected[name] = content;
        }
        for (const char* name : kNames)
            EXPECT_EQ(contentOf(name), expected[name])
                << name << ", " << app.controller->getCurrentHotUpdatePatchInfo();
    }

    void expectWhatIsPublished(const UpdatingApp& app) const {
        std::map<std::string, int> claimed;
        const QZHotUpdate::LocalState state = app.controller->getCurrentLocalState();
        for (const auto& patch : state.patches())
            claimed[patch.patchname()] = static_cast<int>(patch.version());
        for (const auto& [patch, version] : current)
            EXPECT_EQ(claimed[patch], version) << patch;
    }

    void live(Phone& phone, Disturbance disturbance, int moment) const {
        for (const auto& [name, content] : kPackaged)
            phone.assets.write(name, content);
        if (disturbance == Disturbance::NoServer)
            server().refuse("hot update", 3);
        if (disturbance == Disturbance::FailedDownloads)
            server().refuse("file", moment % 3 + 1);
        UpdatingApp app(phone);
        std::optional<FullDisk> disk;
        app.controller->stateObservers.append([&](const auto&) {
            if (--moment == 0 && disturbance == Disturbance::FullDisk)
                disk.emplace();
            if (moment == 0 && disturbance == Disturbance::Kill)
                Installation::armKill();
        });
        const bool succeeded = app.finishRun().success;
        disk.reset();
        server().behave();
        expectWhatIsClaimed(app);
        if (succeeded)
            expectWhatIsPublished(app);
        EXPECT_TRUE(succeeded || disturbance != Disturbance::None) << app.state.lasterrormsg();
        // The next run of the same start tidies up behind this one, and finds no more than the server has.
        EXPECT_TRUE(app.run().success || disturbance == Disturbance::Kill) << app.state.lasterrormsg();
        expectWhatIsClaimed(app);
        expectWhatIsPublished(app);
    }

    Random random{static_cast<std::uint64_t>(GetParam())};
    std::map<std::string, std::map<int, Updates::Files>> versions;
    std::map<std::string, int> current;
};

} // namespace

TEST_P(Devices, ShowTheFilesOfTheVersionsThatTheyClaimToHave) {
    Installation installation;
    std::string history;
    for (int start = 0; start < longRun(12, 60) && !HasFailure(); ++start) {
        for (int change = random.below(3); change >= 0; --change)
            publish();
        const auto disturbance = static_cast<Disturbance>(random.below(5));
        const int moment = random.between(1, 20);
        history += "\n  disturbance " + std::to_string(static_cast<int>(disturbance)) + " at notice " +
                   std::to_string(moment) + " on the way to";
        for (const auto& [patch, version] : current)
            history += ' ' + patch + ':' + std::to_string(version);
        SCOPED_TRACE(history);
        installation.runAndKill(random.below(1500), [&](Phone& phone) { live(phone, disturbance, moment); });
    }
}

INSTANTIATE_TEST_SUITE_P(Seeds, Devices, Range(1, 1 + longRun(6, 60)));

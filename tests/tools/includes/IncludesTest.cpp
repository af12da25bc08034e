/*
 * Checks that the includes in the source tree point down a stack of floors. The test walks the
 * source folders, takes the path out of each quoted include and asks mayInclude(), which finds the
 * rooms of both files by prefix in kRooms and compares their floors. Two exceptions let .cpp
 * files, but no headers, reach up or sideways.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace fs = std::filesystem;

namespace {

/// Folders that may include each other freely. A file belongs to the first room that holds it.
struct Room {
    // Only the order counts, so gaps between the numbers do no harm. Sharing a floor gives two
    // rooms no right to include each other.
    int floor;
    std::vector<std::string> folders;
};

const std::string kSdk = "gorvan_sdk/GorVanClass/";
const std::string kAds = kSdk + "Classes_Ad/";
// The lowest floor whose .cpp files may use kFacades; it must follow the numbers in kRooms.
constexpr int kFirstServiceFloor = 13;
const std::string kClasses = "Classes/";
const std::string kGame = kClasses + "Game/";

// The first match wins, so a narrower folder must stand before the one around it: with kAds ahead
// of its "Types/", those files would rise from floor 10 to 15.
const std::vector<Room> kRooms = {
    {0, {"engine/"}},
    {1, {"runtimes/"}},
    {1, {"java/"}},
    {2, {"nimbrel/"}},
    {3, {"material/"}},
    {4, {"kparticle/"}},
    {4, {"bake/"}},
    {10, {kSdk + "Base/", kAds + "Types/"}},
    {11, {kSdk + "Platform/"}},
    {12, {kSdk + "Store/", kSdk + "Config/", kSdk + "Tool/", kSdk + "Net/"}},
    {13, {kSdk + "Analytics/"}},
    {13, {kSdk + "AdSource/"}},
    {13, {kSdk + "Statistics/"}},
    {13, {kSdk + "HotUpdate/"}},
    {13, {kSdk + "CloudSave/"}},
    {14, {kAds + "Worth/", kAds + "WorthEvent/"}},
    {14, {kAds + "Rule/"}},
    {15, {kAds}},
    {15, {kSdk + "GorvanAd/"}},
    {16, {kSdk}},
    {20, {kClasses + "Tool/"}},
    {20, {kClasses + "Effects/"}},
    {21, {kGame + "Bubble/"}},
    {21, {kGame + "RollRing/"}},
    {21, {kGame + "Box2dEffects/"}},
    {21, {kGame + "Record/"}},
    {21, {kGame + "ScreenKit"}},
    {22, {kGame + "Model/"}},
    {22, {kGame + "Controller/"}},
    {23, {kGame + "GameUI/"}},
    {23, {kGame + "PromptBox/"}},
    {24, {kGame + "Guide/"}},
    {24, {kGame + "HertSytem/"}},
    {24, {kGame + "Home/"}},
    {24, {kGame + "Loading/"}},
    {24, {kGame + "Setting/"}},
    {25, {kGame + "GamePower/"}},
    {25, {kClasses + "CloudSave/"}},
    {25, {kClasses + "KivInterstitialAd/"}},
    {26, {kClasses + "Scene/"}},
    {27, {kClasses}},
    {30, {"tools/"}},
    {31, {"desktop/"}},
};

/// The services call each other in rings. A service's .cpp, never its header, may reach up or sideways to these.
// clang-format off
const std::set<std::string> kFacades = {
    "AdAdapterFactory.h",
    "AdAdapterGorvan.h",
    "AdBidderFactory.h",
    "AdConfig.h",
    "AdFlowLogHandle.h",
    "AdGlobalData.h",
    "AdPreloader.h",
    "AdRule.h",
    "AdSourceUtils.h",
    "AdTimeCountUtils.h",
    "AdUtils.h",
    "AdWorthDataUtils.h",
    "AdWorthEventDataUtils.h",
    "AdWorthLogSender.h",
    "AdWorthRequestController.h",
    "AdWorthStatistic.h",
    "AdWorthUtils.h",
    "DataSave.h",
    "DeviceIdUtils.h",
    "GTUser.h",
    "GorvanAdController.h",
    "GorvanAdStatistics.h",
    "GorvanRetained.h",
    "GorvanSdk.h",
    "GorvanServerConfig.h",
    "GorvanUserData.h",
    "KivAdLayerController.h",
    "KivGoogleAnalytics.h",
    "KivMusic.h",
    "StrategyConfigUtils.h",
    "UnityEventManager.h", "kivlog.h",
};
// clang-format on

const Room* roomOf(const std::string& path) {
    for (const Room& room : kRooms)
        if (std::ranges::any_of(room.folders, [&](const std::string& folder) { return path.starts_with(folder); }))
            return &room;
    return nullptr;
}

bool mayInclude(const std::string& file, const std::string& included) {
    const Room* from = roomOf(file);
    const Room* to = roomOf(included);
    // Paths without a room, such as those of outside libraries, are free to include, but the tests
    // are not.
    if (!to)
        return !included.starts_with("tests/");
    if (to == from || to->floor < from->floor)
        return true;
    // The game's folders call each other in one ring, of which their headers stay free.
    if (file.ends_with(".cpp") && file.starts_with(kClasses) && included.starts_with(kClasses))
        return true;
    // Only the file name is looked up in kFacades. A .cpp on floor 13 may thus include an AdRule.h
    // from a room on floor 14, while one on floor 12 may not.
    return file.ends_with(".cpp") && from->floor >= kFirstServiceFloor && included.starts_with(kSdk) &&
           kFacades.contains(fs::path(included).filename());
}

} // namespace

TEST(Includes, RunDownwards) {
    const std::string mark = "#include \"";
    int checked = 0;
    for (const fs::path& top : fs::directory_iterator(SOURCE_FOLDER)) {
        // The rooms of the SDK begin a folder deeper, so "gorvan_sdk/" matches none and is let in
        // by name.
        if (top.filename() != "gorvan_sdk" && !roomOf(top.filename().string() + '/'))
            continue;
        for (const fs::path& path : fs::recursive_directory_iterator(top)) {
            if (path.extension() != ".h" && path.extension() != ".cpp")
                continue;
            const std::string file = path.lexically_relative(SOURCE_FOLDER);
            std::ifstream source(path);
            for (std::string line; std::getline(source, line);) {
                if (!line.starts_with(mark))
                    continue;
                // Takes what lies between the quotes: for "engine/a.h" the name starts at 10 and
                // the closing quote is at 20, so 10 characters are cut out.
                const std::string included = line.substr(mark.size(), line.find('"', mark.size()) - mark.size());
                EXPECT_TRUE(mayInclude(file, included)) << file << " includes " << included;
                ++checked;
            }
        }
    }
    // Keeps the test from passing when it finds next to nothing to read, as with a wrong source
    // folder.
    EXPECT_GT(checked, 1000);
}

#include "desktop/server/Server.h"
#include "desktop/server/Socket.h"
#include "desktop/server/Updates.h"
#include "engine/base/Random.h"
#include "engine/files/FileUtils.h"
#include "engine/scene/Director.h"
#include "gorvan_sdk/GorVanClass/HotUpdate/HotUpdateController.h"
#include "tests/support/gorvan_sdk/Phone.h"

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <unistd.h>

#include <fstream>
#include <thread>

using namespace engine;

namespace {

constexpr int kFiles = 1000;
constexpr std::size_t kFileSize = 100'000;

double residentMegabytes() {
    double pages = 0;
    // The first number of statm is the whole address space and the second the resident pages. Both
    // go into one variable, so the second is what stays.
    std::ifstream("/proc/self/statm") >> pages >> pages;
    return pages * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

void publishLargePatch() {
    Random random(1);
    standin::Updates::Files files;
    for (int file = 0; file < kFiles; ++file) {
        std::string& contents = files["large/" + std::to_string(file)] = std::string(kFileSize, 0);
        std::ranges::generate(contents, [&] { return static_cast<char>(random.next()); });
    }
    standin::Updates::getInstance()->publishPatch("large", 1, files);
}

/// 100 MB in 1,000 files over a real socket, while frames in real time ask the controller and the file layer what a
/// game may ask. The server's own growth counts too. A process has one controller, so this has a program to itself.
void LargePatch(benchmark::State& state) {
    using Time = std::chrono::steady_clock;
    support::Phone phone;
    const standin::Socket socket;
    support::Phone::configure("hot_update", "host", standin::Server::getInstance()->address());
    phone.startSdk();
    support::tick();
    auto* controller = QZHotUpdate::HotUpdateController::getInstance();
    publishLargePatch();
    // Hands freed heap pages back to the system first. Otherwise the update could fill them
    // without any growth being seen.
    malloc_trim(0);

    const double before = residentMegabytes();
    double most = before;
    std::chrono::duration<double, std::milli> longestFrame{};
    for (auto _ : state) {
        controller->startHotUpdate();
        for (bool arrived = false; !arrived;) {
            const auto start = Time::now();
            Director::getInstance()->tick(support::frameTime);
            controller->onResume();
            benchmark::DoNotOptimize(controller->getCurrentHotUpdatePatchInfo());
            arrived = FileUtils::getInstance()->fileExists("large/0");
            longestFrame = std::max<decltype(longestFrame)>(longestFrame, Time::now() - start);
            most = std::max(most, residentMegabytes());
            std::this_thread::sleep_until(start + std::chrono::duration<float>(support::frameTime));
        }
    }
    // The loop ends at the first file, so the last one is checked for its full 100,000 bytes.
    if (FileUtils::getInstance()->fileSize("large/999") != kFileSize)
        state.SkipWithError("the patch is not whole");
    state.counters["longest_frame_ms"] = longestFrame.count();
    state.counters["growth_MB"] = most - before;
}
// One round only: in a second, large/0 would already be there and the loop would end after one
// frame.
BENCHMARK(LargePatch)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime()->MeasureProcessCPUTime();

} // namespace

#include "Classes/Scene/MMainUsedScene.h"
#include "Classes/Scene/TzSceneMng.h"
#include "bench/desktop/BenchOptions.h"
#include "desktop/App.h"
#include "desktop/Window.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>
#include <thread>

namespace {

/// As the kernel counts it, so that loading the libraries is included; exact to 10 ms.
double secondsSinceProcessStart() {
    constexpr int kStartTimeField = 22;
    std::ifstream status("/proc/self/stat");
    std::string field;
    for (int i = 0; i < kStartTimeField; ++i)
        status >> field;
    double uptime = 0;
    std::ifstream("/proc/uptime") >> uptime;
    return uptime - std::stod(field) / static_cast<double>(sysconf(_SC_CLK_TCK));
}

/// A first launch as the player gets it, with real drawing and sound decoding. A process starts once, so this
/// benchmark has a program to itself.
void StartUp(benchmark::State& state) {
    constexpr std::chrono::duration<float> kFrame(1.0f / 60);
    setenv("SDL_AUDIODRIVER", "dummy", true);
    for (auto _ : state) {
        const desktop::Options options = benchOptions();
        desktop::App app(options, desktop::App::Mode::Live);
        const desktop::Window window = app.launchInWindow(desktop::Window::Kind::OffScreen);
        engine::Director::getInstance()->getRenderer().setDrawingEnabled(true);
        do {
            const auto nextFrame = std::chrono::steady_clock::now() + kFrame;
            app.tick(kFrame.count());
            glFinish();
            state.counters["title_s"] = secondsSinceProcessStart();
            state.counters.try_emplace("first_picture_s", state.counters["title_s"]);
            std::this_thread::sleep_until(nextFrame);
        } while (TzSceneMng::getInstance()->getUIScene()->getLoadingLayer());
        app.shutDown();
    }
}
BENCHMARK(StartUp)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace

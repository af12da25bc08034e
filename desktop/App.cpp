/*
 * Runs the game on a desktop in place of a phone. The constructor prepares what the game will
 * find, in an order that matters: heap, clock and chance, device, locked data folder, Java side,
 * services, and last the game's library. launch then starts the application, or the bare engine
 * when no game was loaded, and tick takes each frame through the services to the Director. Going
 * to the background and coming back act once per switch, and shutDown relies on this to have the
 * game save.
 */
#include "desktop/App.h"

#include "Classes/GameApplication.h"
#include "desktop/FolderLock.h"
#include "desktop/Heap.h"
#include "desktop/Notices.h"
#include "desktop/SceneSounds.h"
#include "desktop/server/Server.h"
#include "desktop/services/Services.h"
#include "engine/audio/Audio.h"
#include "engine/base/Clock.h"
#include "engine/base/Device.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/base/Random.h"
#include "engine/base/TaskPool.h"
#include "engine/files/FileUtils.h"
#include "engine/files/Settings.h"
#include "engine/input/EventDispatcher.h"
#include "engine/scene/Director.h"
#include "engine/scene/View.h"
#include "java/Jni.h"
#include "java/standin/Natives.h"

#include <filesystem>
#include <stdexcept>

using namespace engine;

extern "C" void vexel_android_app_init(JNIEnv* env);

namespace desktop {
namespace {

constexpr double kScriptStartTime = 1'767'614'400; // Monday, 5 January 2026, noon UTC.
constexpr std::uint64_t kScriptSeed = 1;

void makeRepeatable() {
    Clock::fix(kScriptStartTime);
    Random::fixSeed(kScriptSeed);
    standin::Server::getInstance()->takeOverNetwork();
    Device::current().openUrl = [](const std::string& url) { log::info("The browser would open %s", url.c_str()); };
}

void launchEngineAlone() {
    GameApplication::prepareEngine();
    auto* view = View::create("Engine");
    view->setDesignResolutionSize(Options().displaySize);
    Director::getInstance()->setView(view);
}

} // namespace

App::App(const Options& options, Mode mode, decltype(java::Host::showMessage) showMessage) : _mode(mode) {
    growHeapInLargePages();
    if (mode == Mode::Scripted)
        makeRepeatable();
    // Comes after makeRepeatable, so a given seed also replaces the fixed one of a scripted run.
    if (options.seed)
        Random::fixSeed(*options.seed);
    Device::current().displaySize = options.displaySize;
    if (!options.language.empty())
        Device::current().fullLanguageCode = options.language;

    const std::string dataFolder = options.dataFolder.empty() ? FileUtils::getInstance()->makeTemporaryFolder()
                                                              : std::filesystem::absolute(options.dataFolder).string();
    // Locked before the Java side gets the folder, so a second game fails here without having
    // touched the saves.
    lockDataFolder(dataFolder);
    java::installStandIn({
        .dataFolder = dataFolder,
        .cloudFolder = options.cloudFolder.empty() ? "" : std::filesystem::absolute(options.cloudFolder).string(),
        .showMessage = std::move(showMessage),
        .quit = [] { runOnMainThread([] { Director::getInstance()->end(); }); },
    });
    answerWithNotices();
    if (options.hasServices)
        _services =
            std::make_unique<Services>(mode == Mode::Live ? Services::Network::Loopback : Services::Network::InProcess);
    if (options.startsGame) {
        kivprotocol::KivAudio::getInstance()->setAudioImpl(std::make_shared<SceneSounds>());
        vexel_android_app_init(java::environment());
        _application = Application::getInstance();
    }
}

// Defined here because the header only declares Services, and unique_ptr needs the whole class to
// delete it.
App::~App() = default;

GLContextAttributes App::surfaceWishes() const {
    return _application ? _application->getGLContextAttributes() : GLContextAttributes();
}

void App::launch() {
    if (!_application)
        return launchEngineAlone();
    if (!_application->applicationDidFinishLaunching())
        throw std::runtime_error("the game did not start; the log above says why");
    _application->applicationDidBecomeActive();
}

Window App::launchInWindow(Window::Kind kind) {
    Audio::getInstance()->openDevice();
    return Window(kind, Device::current().displaySize, surfaceWishes(), [this] { launch(); });
}

void App::tick(float dt) {
    // Work on other threads must be done before the frame, or the frame in which its result
    // appears would depend on their speed.
    if (_mode == Mode::Scripted)
        Worker::waitUntilAllIdle();
    if (_services)
        _services->update(dt);
    Director::getInstance()->tick(dt);
}

bool App::hasEnded() const {
    return Director::getInstance()->isEnding();
}

void App::shutDown() {
    // Does nothing when the app is in the background already, since the game was told to save at
    // that time.
    enterBackground();
    TaskPool::getInstance()->waitUntilIdle();
    Audio::getInstance()->closeDevice();
}

void App::enterBackground() {
    // exchange sets the flag and returns what it was. A second call ends here, so the game does
    // not hear twice in a row that it was left.
    if (std::exchange(_inBackground, true))
        return;
    EventDispatcher::getInstance()->cancelTouches();
    if (_application)
        _application->applicationDidEnterBackground();
    // Comes last, so that settings which the application changes on leaving are written too.
    Settings::getInstance()->flushAndWait();
}

void App::enterForeground() {
    // An app that was not in the background has nothing to resume, so the game hears of a return
    // only after a leave.
    if (!std::exchange(_inBackground, false))
        return;
    if (_application) {
        _application->applicationWillEnterForeground();
        _application->applicationDidBecomeActive();
    }
    if (_services)
        _services->onReturnToGame();
}

void App::pressKey(KeyCode code) {
    // Back is told to the Java side first and then still goes out as a key like any other.
    if (code == KeyCode::Back && _application)
        java::callNative("onBackKeyPressed");
    EventDispatcher::getInstance()->keyPressed(code);
}

void App::releaseKey(KeyCode code) {
    EventDispatcher::getInstance()->keyReleased(code);
}

} // namespace desktop

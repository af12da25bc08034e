/*
 * Runs the game against the real clock: each round of the loop hands the waiting SDL events on,
 * then either plays and shows one frame or, in the background, waits for the next event. The mouse
 * becomes a single touch, and _fingerIsDown remembers between events whether one is open, so that
 * moves and ends reach the dispatcher only after a begin. Language and save folder are filled in
 * before the app is built, because it is given the finished options. Closing the window only tells
 * the Director to end; the shutdown follows once the loop has seen that the app has ended.
 */
#include "desktop/LiveSession.h"

#include "desktop/FramePace.h"
#include "desktop/Wheel.h"
#include "engine/base/Device.h"
#include "engine/base/Log.h"
#include "engine/base/MainThread.h"
#include "engine/input/EventDispatcher.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Director.h"

#include <SDL.h>

#include <chrono>
#include <thread>

using namespace engine;

namespace desktop {
namespace {

using Time = std::chrono::steady_clock;
using Seconds = std::chrono::duration<float>;

/// After a stall the game goes on where it was instead of leaping ahead.
constexpr float kLongestFrame = 0.1f;
/// Sleeping ends this early, so that it never costs a refresh of the display.
constexpr Seconds kSleepMargin(0.001f);

// Takes the first of the locales, which SDL sorts by preference. "en" with the country "US" gives
// "en-us", and without a country just "en"; with no usable locale the text stays empty.
std::string systemLanguage() {
    const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locale(SDL_GetPreferredLocales(), SDL_free);
    if (!locale || !locale->language || SDL_strlen(locale->language) < 2)
        return {};
    std::string code = locale->language + (locale->country ? std::string("-") + locale->country : "");
    return SDL_strlwr(code.data());
}

Options withUsersDefaults(Options options) {
    if (options.language.empty())
        options.language = systemLanguage();
    if (options.dataFolder.empty()) {
        // Runs with services get a folder of their own, so that their saves never mix with those
        // of the plain game.
        const std::unique_ptr<char, decltype(&SDL_free)> folder(
            SDL_GetPrefPath(nullptr, options.hasServices ? "bubble-services" : "bubble"), SDL_free);
        if (folder)
            options.dataFolder = folder.get();
        else
            log::warn("Nothing will be saved (%s); name a folder with --data", SDL_GetError());
    }
    return options;
}

void showMessage(const std::string& title, const std::string& message) {
    // The texts are captured by copy, so the posted work does not depend on the caller's strings
    // still being alive.
    postToMainThread(
        [=] { SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), message.c_str(), nullptr); });
}

/// Addresses may come from a server, and the desktop would open files and programs just as readily.
void openInBrowser(const std::string& url) {
    if (!(url.starts_with("https://") || url.starts_with("http://")) || SDL_OpenURL(url.c_str()) != 0)
        log::warn("Cannot open %s in the browser", url.c_str());
}

// None stands for a key that the game does not know, and handleKey drops it.
KeyCode toKeyCode(SDL_Keycode key) {
    switch (key) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: return KeyCode::Back;
    case SDLK_BACKSPACE: return KeyCode::Backspace;
    case SDLK_APPLICATION: return KeyCode::Menu;
    case SDLK_UP: return KeyCode::UpArrow;
    case SDLK_RETURN:
    case SDLK_KP_ENTER: return KeyCode::Enter;
    default: return KeyCode::None;
    }
}

} // namespace

// The window is made by the app, so _app has to be declared before _window; the window is then
// also destroyed first.
LiveSession::LiveSession(const Options& options)
    : _app(withUsersDefaults(options), App::Mode::Live, showMessage),
      _window(_app.launchInWindow(options.fillsScreen ? Window::Kind::FillingScreen : Window::Kind::OnScreen)) {
    Device::current().openUrl = openInBrowser;
}

void LiveSession::run() {
    auto frameStart = Time::now();
    while (!_app.hasEnded()) {
        for (SDL_Event event; SDL_PollEvent(&event);)
            handle(event);
        // The time between two starts covers the whole previous round, its sleep included. After a
        // stall of 3 s the game is told 0.1 s.
        const auto previousStart = std::exchange(frameStart, Time::now());
        if (_app.isInBackground())
            waitInBackground();
        else
            playFrame(std::min(Seconds(frameStart - previousStart).count(), kLongestFrame));
        const Seconds length(frameSeconds(Director::getInstance()->getAnimationInterval(), _window.getRefreshRate()));
        // Counts from the start of the frame, so the work already done is taken off: of 16.7 ms,
        // with 5 ms spent, 10.7 ms are slept. When the work took longer, the length is negative
        // and the sleep returns at once.
        std::this_thread::sleep_for(length - kSleepMargin - (Time::now() - frameStart));
    }
    _app.shutDown();
}

void LiveSession::playFrame(float dt) {
    // Done for each frame, so a resized window is right from the next picture on.
    _window.fitViewport();
    _app.tick(dt);
    _window.present();
}

void LiveSession::waitInBackground() {
    // An event handled just before may have ended the game, and waiting then could block the exit.
    // Given a null pointer, SDL leaves the event in the queue, where the next round's poll finds
    // it.
    if (!_app.hasEnded())
        SDL_WaitEvent(nullptr);
}

void LiveSession::handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT: Director::getInstance()->end(); break;
    case SDL_WINDOWEVENT: handleWindow(event); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
    case SDL_MOUSEMOTION: handleMouse(event); break;
    case SDL_MOUSEWHEEL:
        if (!_app.isInBackground())
            turnWheel(_window.toWorld(event.wheel.mouseX, event.wheel.mouseY), event.wheel.preciseY);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: handleKey(event); break;
    case SDL_TEXTINPUT: EventDispatcher::getInstance()->textTyped(event.text.text); break;
    }
}

void LiveSession::handleWindow(const SDL_Event& event) {
    switch (event.window.event) {
    case SDL_WINDOWEVENT_FOCUS_GAINED: _app.enterForeground(); break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        // The button may be released where this window does not hear of it. With the finger
        // forgotten, later moves and a late release do nothing until the next press.
        _fingerIsDown = false;
        _app.enterBackground();
        break;
    case SDL_WINDOWEVENT_EXPOSED:
        // No frames come in the background, but an uncovered or resized window needs its picture again.
        if (_app.isInBackground()) {
            _window.fitViewport();
            Director::getInstance()->getRenderer().readPixels();
            _window.present();
        }
        break;
    }
}

void LiveSession::handleMouse(const SDL_Event& event) {
    auto* dispatcher = EventDispatcher::getInstance();
    if (event.type == SDL_MOUSEMOTION) {
        // Movement without a pressed button means nothing to a game made for fingers.
        if (_fingerIsDown)
            dispatcher->touchMoved(_window.toWorld(event.motion.x, event.motion.y));
        return;
    }
    if (event.button.button != SDL_BUTTON_LEFT)
        return;
    const Vec2 point = _window.toWorld(event.button.x, event.button.y);
    if (event.type == SDL_MOUSEBUTTONUP) {
        // A press in the bars, or one that woke the game, began no touch, so its release must not
        // end one.
        if (std::exchange(_fingerIsDown, false))
            dispatcher->touchEnded(point);
    } else if (_app.isInBackground()) {
        // The click that brings the game back does only that, so it cannot press a button by
        // accident.
        _app.enterForeground();
    } else if (Rect({}, Director::getInstance()->getWinSize()).contains(point)) {
        _fingerIsDown = true;
        dispatcher->touchBegan(point);
    }
}

void LiveSession::handleKey(const SDL_Event& event) {
    const KeyCode code = toKeyCode(event.key.keysym.sym);
    // A held key repeats its key-down event. Only Backspace is let through again, to go on
    // deleting; a held Escape counts as one press.
    if (code == KeyCode::None || _app.isInBackground() || (event.key.repeat && code != KeyCode::Backspace))
        return;
    if (event.type == SDL_KEYDOWN)
        _app.pressKey(code);
    else
        _app.releaseKey(code);
}

} // namespace desktop

/*
 * Feeds raw SDL events to a live session and compares what a scene's listeners hear with the
 * touches, keys and text expected of a phone. The helpers build the events, and the listening
 * scene writes each callback into one list of strings, so that order and coordinates are checked
 * together. Two further tests ask the window class why it could not be seen and how large it
 * opens. The tests choose SDL's drivers through environment variables, which have to be set before
 * SDL starts.
 */
#include "desktop/LiveSession.h"

#include "engine/base/Strings.h"
#include "engine/files/FileUtils.h"
#include "engine/input/EventListener.h"
#include "engine/scene/Director.h"
#include "engine/scene/Scene.h"

#include <SDL.h>
#include <gmock/gmock.h>

using namespace engine;

namespace {

// SDL_Event is a union in which motion and button events have different layouts, so the type
// decides which member is filled.
SDL_Event mouse(Uint32 type, int x, int y, Uint8 button = SDL_BUTTON_LEFT) {
    if (type == SDL_MOUSEMOTION)
        return {.motion = {.type = type, .x = x, .y = y}};
    return {.button = {.type = type, .button = button, .x = x, .y = y}};
}

SDL_Event escape(Uint32 type, bool repeat = false) {
    return {.key = {.type = type, .repeat = repeat, .keysym = {.sym = SDLK_ESCAPE}}};
}

SDL_Event window(Uint8 what) {
    return {.window = {.type = SDL_WINDOWEVENT, .event = what}};
}

// The callbacks hold a reference to the list, which therefore has to outlive the last event the
// scene receives.
Scene* listeningScene(std::vector<std::string>& heard) {
    const auto note = [&heard](const char* what) {
        return [&heard, what](Touch* touch) {
            heard.push_back(format("%s %.0f %.0f", what, touch->getLocation().x, touch->getLocation().y));
            // True from onBegan claims the touch; without it the moves and the end would not be
            // reported.
            return true;
        };
    };
    auto* touches = TouchListener::create();
    touches->onBegan = note("began");
    touches->onMoved = note("moved");
    touches->onEnded = note("ended");
    touches->onCancelled = note("cancelled");
    auto* keys = KeyListener::create();
    keys->onPressed = [&heard](KeyEvent& key) { heard.push_back(format("key %d", static_cast<int>(key.code))); };
    keys->onText = [&heard](std::string_view text) { heard.emplace_back(text); };
    auto* scene = Scene::create();
    scene->addListener(touches);
    scene->addListener(keys);
    return scene;
}

} // namespace

TEST(LiveSession, TurnsMouseKeysAndFocusIntoWhatAPhoneReports) {
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    setenv("SDL_AUDIODRIVER", "dummy", true);
    desktop::LiveSession session({.dataFolder = FileUtils::getInstance()->makeTemporaryFolder(),
                                  .displaySize = {160, 284},
                                  .fillsScreen = false,
                                  .startsGame = false});

    // Motion without a pressed button, the right button and the repeated escape leave no trace.
    // Losing the focus cancels the touch that is down, and being exposed does not wake the game:
    // the release and the escape after it go unheard. The next click only wakes it, and the last
    // press is cancelled by the quit.
    SDL_Event events[] = {
        window(SDL_WINDOWEVENT_FOCUS_GAINED),
        mouse(SDL_MOUSEMOTION, 1, 1),
        mouse(SDL_MOUSEBUTTONDOWN, 1, 1, SDL_BUTTON_RIGHT),
        mouse(SDL_MOUSEBUTTONDOWN, 10, 274),
        mouse(SDL_MOUSEMOTION, 80, 142),
        mouse(SDL_MOUSEBUTTONUP, 80, 142),
        escape(SDL_KEYDOWN),
        escape(SDL_KEYDOWN, true),
        escape(SDL_KEYUP),
        {.text = {.type = SDL_TEXTINPUT, .text = "ü"}},
        mouse(SDL_MOUSEBUTTONDOWN, 0, 0),
        window(SDL_WINDOWEVENT_FOCUS_LOST),
        window(SDL_WINDOWEVENT_EXPOSED),
        mouse(SDL_MOUSEBUTTONUP, 0, 0),
        escape(SDL_KEYDOWN),
        mouse(SDL_MOUSEBUTTONDOWN, 10, 274),
        mouse(SDL_MOUSEBUTTONUP, 10, 274),
        mouse(SDL_MOUSEBUTTONDOWN, 80, 142),
        {.type = SDL_QUIT},
    };
    std::vector<std::string> heard;
    auto* scene = listeningScene(heard);
    // The events are queued from the first frames of the scene, once its listeners are on stage.
    // SDL ignores the two type limits when adding. The quit event at the end is what lets run()
    // return.
    scene->scheduleOnce([&](float) { SDL_PeepEvents(events, std::ssize(events), SDL_ADDEVENT, 0, 0); }, 0, "input");
    Director::getInstance()->replaceScene(scene);
    session.run();

    EXPECT_THAT(heard, testing::ElementsAre("began 40 40", "moved 320 568", "ended 320 568", "key 6", "ü",
                                            "began 0 1136", "cancelled 0 1136", "began 320 568", "cancelled 320 568"))
        << "the click that wakes the game does no more";
}

TEST(Window, SaysWhyNobodyWouldSeeIt) {
    // Clears what the machine running the test may have set, so that the answer does not depend on
    // it.
    unsetenv("DISPLAY");
    unsetenv("WAYLAND_DISPLAY");
    EXPECT_EQ(desktop::Window::whyUnseen(), "There is no display");
    setenv("DISPLAY", ":0", true);
    setenv("SDL_VIDEODRIVER", "none such", true);
    EXPECT_THAT(desktop::Window::whyUnseen(), testing::HasSubstr("none such"));
    // The offscreen driver starts without error, yet nobody would see its window, so the answer is
    // the same as without a display, although DISPLAY is still set.
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    EXPECT_EQ(desktop::Window::whyUnseen(), "There is no display");
}

TEST(Window, FillsTheScreenUnlessASizeIsAskedFor) {
    setenv("SDL_VIDEODRIVER", "offscreen", true);
    using Kind = desktop::Window::Kind;
    // The share is the expected window height as a part of the usable screen height. On a screen
    // of 1000 pixels the size asked for is 100x200: the first kind opens 200 high, the second
    // disregards the size and opens 900 high.
    for (const auto& [kind, share] : {std::pair{Kind::OnScreen, 0.2f}, {Kind::FillingScreen, 0.9f}}) {
        SDL_Init(SDL_INIT_VIDEO);
        SDL_Rect screen;
        SDL_GetDisplayUsableBounds(0, &screen);
        const desktop::Window window(kind, Size(screen.h * 0.1f, screen.h * 0.2f), {});
        int height = 0;
        SDL_GetWindowSize(SDL_GL_GetCurrentWindow(), nullptr, &height);
        // One pixel of slack allows for rounding to whole pixels.
        EXPECT_NEAR(height, screen.h * share, 1);
    }
}

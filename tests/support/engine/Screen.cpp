/*
 * Sets up SDL with a hidden OpenGL ES window and hands the director's renderer a backend that
 * draws into it. A test changes the scene, calls `shoot` to run a frame and store the pixels, and
 * then asks `shows` about single points of that stored picture. Later changes to the scene stay
 * unseen until the next shot.
 */
#include "tests/support/engine/Screen.h"

#include "engine/base/Strings.h"
#include "engine/render/Renderer.h"
#include "engine/render/gl/GlBackend.h"
#include "engine/scene/Director.h"
#include "tests/support/engine/Stage.h"

#include <SDL.h>

#include <algorithm>
#include <stdexcept>

using namespace engine;

namespace support {
namespace {

// Stays true once set, even after the screen is gone, because the leak check at the end of the
// process asks for it.
bool driverWasLoaded = false;

Renderer& renderer() {
    return Director::getInstance()->getRenderer();
}

} // namespace

Screen::Screen(Viewport viewport) {
    driverWasLoaded = true;
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    for (const SDL_GLattr bits : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_STENCIL_SIZE})
        SDL_GL_SetAttribute(bits, 8);

    // The viewport's offset is left free on both sides: an x of 10 and a width of 640 make a
    // window 660 wide.
    _window = SDL_CreateWindow("", 0, 0, 2 * viewport.x + viewport.width, 2 * viewport.y + viewport.height,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
    _context = _window ? SDL_GL_CreateContext(_window) : nullptr;
    if (!_context)
        throw std::runtime_error(std::string("No off-screen GL context: ") + SDL_GetError());
    renderer().setBackend(makeGlBackend());
    renderer().setViewport(viewport);
    renderer().setDrawingEnabled(false);
}

Screen::~Screen() {
    // GL objects can only be released while their context exists, so the backend goes first, then
    // the context, then its window.
    renderer().setBackend(nullptr);
    SDL_GL_DeleteContext(_context);
    SDL_DestroyWindow(_window);
}

const Image& Screen::shoot() {
    tick();
    return _shot = renderer().readPixels();
}

// Needs a shot. The ratio of the widths scales both axes, and y is flipped, as the picture's rows
// run downwards: in a shot of 640 by 1136 at scale 1, the point (100, 200) is column 100, row 935.
// Alpha is not compared.
testing::AssertionResult Screen::shows(Vec2 worldPoint, Color3B expected) const {
    constexpr int tolerance = 4;
    const Vec2 pixel = worldPoint * (_shot.getWidth() / Director::getInstance()->getWinSize().width);
    const Color4B seen = _shot.at(int(pixel.x), _shot.getHeight() - 1 - int(pixel.y));
    if (std::max({std::abs(seen.r - expected.r), std::abs(seen.g - expected.g), std::abs(seen.b - expected.b)}) <=
        tolerance)
        return testing::AssertionSuccess();
    return testing::AssertionFailure() << format("(%g, %g) shows %d %d %d, not %d %d %d", worldPoint.x, worldPoint.y,
                                                 seen.r, seen.g, seen.b, expected.r, expected.g, expected.b);
}

} // namespace support

#ifdef __SANITIZE_ADDRESS__
/// The leak checker crashes in the software GL driver. Weak, since the desktop host brings its own answer.
extern "C" [[gnu::weak, gnu::visibility("default")]] int __lsan_is_turned_off() {
    // Runs without any screen are still checked for leaks.
    return support::driverWasLoaded;
}
#endif

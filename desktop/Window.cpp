/*
 * Opens an SDL window with an OpenGL ES 2.0 context, on screen or off, and lends the engine's
 * renderer a GL backend for as long as the object lives. The order is fixed: video driver, context
 * attributes, window, context, since SDL needs the driver for the window and reads the attributes
 * when creating it. Drawing is measured in the drawable's pixels and the mouse in window units,
 * and both pass through the letterbox, so a click lands on what is seen there. whyUnseen may have
 * started the video before, and a window on screen then goes on with it.
 */
#include "desktop/Window.h"

#include "desktop/Letterbox.h"
#include "engine/render/Image.h"
#include "engine/render/Renderer.h"
#include "engine/render/gl/GlBackend.h"
#include "engine/scene/Director.h"

#include <SDL.h>

#include <stdexcept>
#include <thread>

using namespace engine;

namespace desktop {
namespace {

constexpr float kShareOfScreen = 0.9f;
// A display of 640x1136 cannot be made smaller than 160x284.
constexpr float kSmallestScale = 0.25f;

// Stays true from the first attempt on, even a failed one, for the leak checker's question at the
// end.
bool driverWasLoaded = false;

// Null leaves the choice of driver to SDL and keeps a video subsystem that is already running.
bool startVideo(const char* driver) {
    driverWasLoaded = true;
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    if (driver) {
        // SDL reads the driver hint only while starting the video, so a running subsystem has to
        // go first.
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        // The override priority makes this choice win over one from the environment.
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, driver, SDL_HINT_OVERRIDE);
        // Nothing reads events off-screen, so an interrupt must end the program by itself.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    }
    return SDL_WasInit(SDL_INIT_VIDEO) || SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

void ask(const GLContextAttributes& wishes, Window::Kind kind) {
    const std::pair<SDL_GLattr, int> attributes[] = {
        {SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES},
        {SDL_GL_CONTEXT_MAJOR_VERSION, 2},
        {SDL_GL_CONTEXT_MINOR_VERSION, 0},
        {SDL_GL_RED_SIZE, wishes.redBits},
        {SDL_GL_GREEN_SIZE, wishes.greenBits},
        {SDL_GL_BLUE_SIZE, wishes.blueBits},
        // A compositor would let the desktop shine through a window with alpha.
        {SDL_GL_ALPHA_SIZE, kind == Window::Kind::OffScreen ? wishes.alphaBits : 0},
        {SDL_GL_DEPTH_SIZE, wishes.depthBits},
        {SDL_GL_STENCIL_SIZE, wishes.stencilBits},
        {SDL_GL_MULTISAMPLEBUFFERS, wishes.multisamples > 0},
        {SDL_GL_MULTISAMPLESAMPLES, wishes.multisamples},
    };
    for (const auto& [attribute, value] : attributes)
        SDL_GL_SetAttribute(attribute, value);
}

// Falls back to the display's own size when the screen cannot be measured. With 1920x1040 usable
// there is room for 1728x936, so a 640x1136 display shrinks to 527x936.
Size sizeOnScreen(Window::Kind kind, Size display) {
    SDL_Rect screen;
    if (kind == Window::Kind::OffScreen || SDL_GetDisplayUsableBounds(0, &screen) != 0)
        return display;
    const Size room = Size(screen.w, screen.h) * kShareOfScreen;
    const bool fits = display.width <= room.width && display.height <= room.height;
    return fits && kind == Window::Kind::OnScreen ? display : letterbox(room, display).size;
}

/// Where this fails, creating the window tries again and tells why.
void loadDriverDuring(const std::function<void()>& work) {
    // The jthread joins when it goes out of scope, even if the work throws, so no loading is under
    // way when the window is created.
    const std::jthread loader(SDL_GL_LoadLibrary, nullptr);
    work();
}

SDL_Window* createWindow(Window::Kind kind, Size display, const GLContextAttributes& wishes,
                         const std::function<void()>& meanwhile) {
    const bool onScreen = kind != Window::Kind::OffScreen;
    if (!startVideo(onScreen ? nullptr : "offscreen"))
        return nullptr;
    ask(wishes, kind);
    // Loading a GL library needs the video subsystem, so this cannot move above startVideo.
    if (meanwhile)
        loadDriverDuring(meanwhile);
    const Size size = sizeOnScreen(kind, display);
    const Uint32 flags = onScreen ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : SDL_WINDOW_HIDDEN;
    return SDL_CreateWindow("Bubble", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, int(size.width), int(size.height),
                            SDL_WINDOW_OPENGL | flags);
}

// Without the picture the window keeps its default icon.
void setIcon(SDL_Window* window) {
    Image icon;
    if (!icon.initWithFile("window_icon.png"))
        return;
    // Window systems want the colours not premultiplied.
    for (Color4B& pixel : icon.pixels()) {
        // A red of 64 at alpha 128 becomes 127. Alpha 0 would divide by zero, so such a pixel
        // turns black.
        for (uint8_t* channel : {&pixel.r, &pixel.g, &pixel.b})
            *channel = pixel.a ? uint8_t(*channel * 255 / pixel.a) : 0;
    }
    // The surface borrows the icon's pixels without copying, so the image must outlive it. SDL
    // keeps a copy of its own for the window, and both may go afterwards.
    const std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
        SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels().data(), icon.getWidth(), icon.getHeight(), 32,
                                           icon.getWidth() * int(sizeof(Color4B)), SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    SDL_SetWindowIcon(window, surface.get());
}

} // namespace

std::string Window::whyUnseen() {
    const std::string none = "There is no display";
    // Asked before SDL is started, so that without a display no driver is loaded at all.
    if (!SDL_getenv("DISPLAY") && !SDL_getenv("WAYLAND_DISPLAY"))
        return none;
    if (!startVideo(nullptr))
        return std::string("The display cannot be used (") + SDL_GetError() + ")";
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    // These two drivers start without trouble but show nothing, so success alone does not prove a
    // display. With a real one the video stays on for the window to come.
    if (driver != "offscreen" && driver != "dummy")
        return "";
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return none;
}

// The context is declared after the window and so deleted before it. If the window fails, no
// context is tried, and the one check below covers both failures.
Window::Window(Kind kind, Size display, const GLContextAttributes& wishes, const std::function<void()>& meanwhile)
    : _display(display), _window(createWindow(kind, display, wishes, meanwhile), SDL_DestroyWindow),
      _context(_window ? SDL_GL_CreateContext(_window.get()) : nullptr, SDL_GL_DeleteContext) {
    if (!_context)
        throw std::runtime_error(std::string("cannot draw with OpenGL ES 2.0: ") + SDL_GetError());
    SDL_SetWindowMinimumSize(_window.get(), int(display.width * kSmallestScale), int(display.height * kSmallestScale));
    // Asks that a swap wait for the display's refresh, which avoids tearing.
    SDL_GL_SetSwapInterval(1);
    if (kind != Kind::OffScreen)
        setIcon(_window.get());

    auto& renderer = Director::getInstance()->getRenderer();
    renderer.setBackend(makeGlBackend());
    renderer.setDrawingEnabled(kind != Kind::OffScreen);
    fitViewport();
}

Window::~Window() {
    // Runs before the members are destroyed, so the renderer gives up its backend while the GL
    // context still exists.
    Director::getInstance()->getRenderer().setBackend(nullptr);
}

void Window::fitViewport() {
    int width = 0, height = 0;
    // On a high-density screen the drawable has more pixels than the window has units, and the
    // viewport counts in pixels.
    SDL_GL_GetDrawableSize(_window.get(), &width, &height);
    const Rect box = letterbox({width, height}, _display);
    Director::getInstance()->getRenderer().setViewport(
        {int(box.minX()), int(box.minY()), int(box.size.width), int(box.size.height)});
}

int Window::getRefreshRate() const {
    SDL_DisplayMode mode;
    return SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(_window.get()), &mode) == 0 ? mode.refresh_rate : 0;
}

void Window::present() {
    SDL_GL_SwapWindow(_window.get());
}

Vec2 Window::toWorld(int x, int y) const {
    int width = 0, height = 0;
    // SDL reports the mouse in window units, so the drawable's size would put the point in the
    // wrong place on a high-density screen.
    SDL_GetWindowSize(_window.get(), &width, &height);
    return desktop::toWorld({x, y}, {width, height}, Director::getInstance()->getWinSize());
}

} // namespace desktop

#ifdef __SANITIZE_ADDRESS__
/// The leak checker crashes in the software GL driver.
extern "C" [[gnu::visibility("default")]] int __lsan_is_turned_off() {
    // Runs that never touched the video are still checked for leaks.
    return desktop::driverWasLoaded;
}
#endif

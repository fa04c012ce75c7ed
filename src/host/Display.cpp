/*
 * Shows the program's picture through SDL and OpenGL ES 2 and turns the system's events into
 * input. Three measures meet here: points, in which SDL places windows and the mouse; view pixels,
 * in which view_ and touches are kept; and content units, which are fitted into the view and
 * centred. A frame goes from render, which lets the listeners of evDraw and evOverlay fill the
 * canvas, to the swap in drawFrame. pollWindow keeps view_ up to date, and the conversions and the
 * next frame work from it.
 */
#include "host/Display.h"

#include <GLES2/gl2.h>
#include <SDL.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "host/App.h"
#include "host/Input.h"
#include "host/Loop.h"

// Owns the SDL window and its GL context. The constructor's order matters: hints come before the
// video start that reads them, and GL attributes before the window and context that are made from
// them.
struct Display::Window {
    std::string title;
    bool offscreen;
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;

    explicit Window(const Options& options) : title(options.title), offscreen(!options.window) {
        // Heeded only by the first Display of the process, since the video start below runs once
        // and picks the driver then.
        if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");   // a finger is no mouse as well
        SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1"); // the system shows the Chinese that is being typed
        SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
        // Once for all Displays of the process: who asks more than 255 times starts it anew.
        static const bool video = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
        check(video);
        // Where no display answers, SDL takes this driver by itself.
        if (!offscreen && SDL_GetCurrentVideoDriver() == std::string_view("offscreen"))
            throw std::runtime_error("no window can be shown: the display can't be opened");
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
        // Without a word some phones give fewer, and colours come in steps.
        for (SDL_GLattr color : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
            SDL_GL_SetAttribute(color, 8);
        // Loading the driver takes long: it stays for the next Display of the process.
        static const bool driver = SDL_GL_LoadLibrary(nullptr) == 0;
        check(driver);
        open(options.width, options.height);
        newContext();
        if (!offscreen) SDL_StopTextInput(); // until a text field asks for it
    }
    ~Window() {
        SDL_GL_DeleteContext(context);
        SDL_DestroyWindow(window);
    }

    // Must directly follow the SDL call it judges, as a later call may replace the text of
    // SDL_GetError.
    static void check(bool good) {
        if (!good) throw std::runtime_error(std::string("no picture can be shown: ") + SDL_GetError());
    }
    void open(int width, int height) {
        window =
            SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                             SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        check(window);
    }
    // Everything made in the old context is gone afterwards, so who holds GL objects must be told,
    // as loseContext does. SDL makes the new context current, and the swap interval is set again
    // because it belongs to the context.
    void newContext() {
        if (context) SDL_GL_DeleteContext(context);
        context = SDL_GL_CreateContext(window);
        check(context);
        SDL_GL_SetSwapInterval(1);
    }
    void resize(int width, int height) {
        if (!offscreen) return SDL_SetWindowSize(window, width, height);
        // A window that nobody sees keeps its first picture memory; the context moves to a new one.
        SDL_Window* old = window;
        // Overwrites the window member, hence the copy in old. The old window goes only after the
        // context has moved, so the context and what was made in it live on.
        open(width, height);
        check(SDL_GL_MakeCurrent(window, context) == 0);
        SDL_DestroyWindow(old);
    }
    Size pixels() const {
        int width = 0, height = 0;
        SDL_GL_GetDrawableSize(window, &width, &height);
        return {double(width), double(height)};
    }
    // 2 for a window 800 points wide with 1600 pixels. A width of 0 gives 1, so that callers can
    // divide by it.
    double pixelsPerPoint() const {
        int width = 0;
        SDL_GetWindowSize(window, &width, nullptr);
        return width ? pixels().w / width : 1;
    }
};

// The window must exist before its pixels can be asked for. The content starts as large as the
// view, at a scale of 1.
Display::Display(const Options& options)
    : window_(std::make_unique<Window>(options)), view_(window_->pixels()), content_(view_) {}

// Stands here because unique_ptr needs the complete Window to delete it.
Display::~Display() = default;

// Takes view pixels, while SDL wants points: with 2 pixels a point, a left edge of 300 becomes
// 150.
void Display::setTypingPlace(const Box& place) {
    const double k = window_->pixelsPerPoint();
    const SDL_Rect rect{int(place.l / k), int(place.t / k), int(place.width() / k), int(place.height() / k)};
    SDL_SetTextInputRect(&rect);
}

void Display::resize(int width, int height) {
    window_->resize(width, height);
    // Read back at once, so that a picture drawn before the next pollWindow has the new size
    // already.
    view_ = window_->pixels();
}

void Display::setIcon(const Bitmap& picture) {
    // The surface borrows the picture's pixels without a copy, so they must outlive it. SDL keeps
    // its own copy of the icon, and the surface can go right after.
    SDL_Surface* icon =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<char*>(picture.pixels.data()), picture.width,
                                           picture.height, 32, picture.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window_->window, icon);
    SDL_FreeSurface(icon);
}

// The smaller ratio lets the whole content fit: 800 x 600 in a view of 1600 x 900 gives min(2,
// 1.5) = 1.5, which leaves 200 pixels free on the left and on the right.
double Display::pixelsPerContent() const {
    return std::min(view_.w / content_.w, view_.h / content_.h);
}

Point Display::screenToContent(Point screen) const {
    double k = contentPerPixel();
    return {(screen.x - view_.w / 2) * k + content_.w / 2, (screen.y - view_.h / 2) * k + content_.h / 2};
}

// Centre goes to centre. In a view of 1600 x 900 with content of 800 x 600, the content's corner
// (0, 0) lands at (-400 * 1.5 + 800, -300 * 1.5 + 450) = (200, 0).
Point Display::contentToScreen(Point content) const {
    double k = pixelsPerContent();
    return {(content.x - content_.w / 2) * k + view_.w / 2, (content.y - content_.h / 2) * k + view_.h / 2};
}

// Fitting leaves part of a unit, over which the pictures go on. More is there when the view has changed
// since.
Box Display::shown() const {
    const Point start = screenToContent({0, 0}), end = screenToContent({view_.w, view_.h});
    // A margin of more than one unit isn't drawn over: in that same view start.x is about -133,
    // and the content's box alone is returned.
    if (std::min(start.x, start.y) < -1) return {0, 0, content_.w, content_.h};
    return {start.x, start.y, end.x, end.y};
}

void Display::render() {
    double k = pixelsPerContent();
    Point origin = contentToScreen({0, 0});
    canvas_.begin(int(view_.w), int(view_.h), {k, 0, 0, k, origin.x, origin.y}, {0, 0, 0, 1});
    // What fails takes only its own part of the picture with it.
    guarded(the<Loop>(), "drawing", [this] {
        // Lives inside the guarded call, so an error unwinds the canvas's stacks before the
        // overlay is drawn.
        Canvas::Saved saved(canvas_);
        evDraw(canvas_);
    });
    guarded(the<Loop>(), "drawing", [this] {
        Canvas::Saved saved(canvas_);
        // The overlay leaves the content's fit behind and, drawn second, lies on top.
        canvas_.setMatrix({});
        evOverlay(canvas_);
    });
    canvas_.end();
}

void Display::drawFrame() {
    render();
    SDL_GL_SwapWindow(window_->window);
}

Bitmap Display::readPixels() {
    // After a swap the back buffer's contents are undefined, so the picture is drawn again and not
    // swapped. Offscreen, the last one drawn is read as it is.
    if (!window_->offscreen) render(); // what a window has shown can't be read back
    int width = int(view_.w), height = int(view_.h);
    std::string upwards(size_t(width) * height * 4, '\0');
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upwards.data());
    Bitmap bitmap{width, height, {}};
    bitmap.pixels.reserve(upwards.size());
    // OpenGL delivers the bottom row first, so rows are copied from the end: 2 x 3 pixels make
    // rows of 8 bytes, taken from offsets 16, 8 and 0.
    for (size_t row = size_t(width) * 4, end = upwards.size(); end > 0; end -= row)
        bitmap.pixels.append(upwards, end - row, row);
    for (size_t i = 3; i < bitmap.pixels.size(); i += 4) bitmap.pixels[i] = '\xff'; // a screen is opaque
    return bitmap;
}

bool Display::savePng(const std::string& path) {
    // If the folder can't be made, the file doesn't open and good() gives false.
    std::error_code ignored; // the file tells
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    std::ofstream file(path, std::ios::binary);
    file << encodePng(readPixels());
    return file.good();
}

// Reached by a real loss, through pollWindow, and by loseContext. The canvas renews itself before
// the listeners hear of it.
void Display::contextLost() {
    canvas_.contextLost();
    evContextLost();
}

void Display::loseContext() {
    window_->newContext();
    contextLost();
}

// Empties SDL's queue without waiting; false means that the program should end. The events still
// queued then are left unread.
bool Display::pollWindow(Input& input) {
    auto tell = [](const Event<>& event) { guarded(the<Loop>(), "pause and resume", [&] { event(); }); };
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
            case SDL_QUIT:
                return false;
            case SDL_WINDOWEVENT:
                if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) view_ = window_->pixels();
                // The release may go to another window, and a touch would otherwise stay down.
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) input.cancelTouches();
                if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) tell(input.evPause);
                if (event.window.event == SDL_WINDOWEVENT_RESTORED) tell(input.evResume);
                break;
            case SDL_APP_WILLENTERBACKGROUND:
                input.cancelTouches();
                tell(input.evPause);
                break;
            case SDL_APP_DIDENTERBACKGROUND:
                // A phone ends a program that goes on drawing there. Only phones tell this.
                while (event.type != SDL_APP_WILLENTERFOREGROUND) {
                    if (event.type == SDL_QUIT || !SDL_WaitEvent(&event)) return false;
                }
                break;
            case SDL_APP_DIDENTERFOREGROUND:
                tell(input.evResume);
                break;
            case SDL_RENDER_DEVICE_RESET:
                contextLost();
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                if (event.button.button == SDL_BUTTON_LEFT) {
                    // The mouse comes in points, touches go out in view pixels: 100 becomes 200 at
                    // 2 pixels a point.
                    double k = window_->pixelsPerPoint();
                    TouchKind kind = event.type == SDL_MOUSEBUTTONDOWN ? TouchKind::down : TouchKind::up;
                    input.touch(kind, event.button.x * k, event.button.y * k);
                }
                break;
            case SDL_MOUSEMOTION:
                // Without the left button held there is no touch to move.
                if (event.motion.state & SDL_BUTTON_LMASK) {
                    double k = window_->pixelsPerPoint();
                    input.touch(TouchKind::move, event.motion.x * k, event.motion.y * k);
                }
                break;
            case SDL_FINGERDOWN:
            case SDL_FINGERMOTION:
            case SDL_FINGERUP: {
                TouchKind kind = event.type == SDL_FINGERDOWN ? TouchKind::down
                                 : event.type == SDL_FINGERUP ? TouchKind::up
                                                              : TouchKind::move;
                // SDL gives fingers as fractions of the window, so 0.5 in a view 1600 wide is 800;
                // pixelsPerPoint plays no part.
                input.finger(event.tfinger.fingerId, kind, event.tfinger.x * view_.w,
                             event.tfinger.y * view_.h);
                break;
            }
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                // A held key repeats for who types, not for the game.
                if (!event.key.repeat || SDL_IsTextInputActive())
                    input.key(SDL_GetKeyName(event.key.keysym.sym), event.type == SDL_KEYDOWN);
                break;
            case SDL_TEXTINPUT:
                input.type(event.text.text);
                break;
            default:
                break;
        }
    }
    return true;
}

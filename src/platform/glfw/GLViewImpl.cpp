#include "platform/glfw/GLViewImpl.h"

#include <GLFW/glfw3.h>

#include <algorithm>
#include <cfloat>
#include <cmath>
#include <cstdio>
#include <cstring>

#include "base/RefPtr.h"
#include "base/Scheduler.h"
#include "base/log.h"
#include "base/utils.h"
#include "platform/IMEDelegate.h"
#include "platform/IMEDispatcher.h"
#include "platform/MessageBox.h"
#include "platform/NativeTextField.h"
#include "platform/TextFieldOverlay.h"
#include "platform/WindowListener.h"
#include "platform/WindowOverlay.h"
#include "platform/glfw/clipboard.h"
#include "platform/glfw/deadWindowManager.h"
#include "platform/glfw/inputMethod.h"
#include "platform/glfw/keyMap.h"
#include "renderer/gl.h"

namespace engine {

/// A window manager that refuses a size says nothing.
static constexpr auto sizeAnswerTime = std::chrono::milliseconds(500);

static std::string lastError;

static GLViewImpl& viewOf(GLFWwindow* window) {
    return *static_cast<GLViewImpl*>(glfwGetWindowUserPointer(window));
}

static bool startGlfw() {
    glfwSetErrorCallback([](int, const char* description) {
        lastError = description;
        logDebugError("%s", description);
    });
    const auto connection = forgetDeadWindowManager();
    return glfwInit();
}

GLViewImpl::GLViewImpl() {
    _viewName = "engine";
}

GLViewImpl::~GLViewImpl() {
    if (getOverlay()) inputMethod::follow(nullptr);
    TextFieldOverlay::getInstance().detachFrom(*this);
    if (_window) glfwDestroyWindow(_window);
}

GLViewImpl* GLViewImpl::finish(GLViewImpl* view, const std::string& name, const Rect& rect, bool resizable,
                               float zoom) {
    if (view->initWithRect(name, rect, resizable, zoom)) {
        view->autorelease();
        return view;
    }
    delete view;
    return nullptr;
}

GLViewImpl* GLViewImpl::create(const std::string& name, bool resizable) {
    return createWithRect(name, {0, 0, 1024, 768}, resizable, 1);
}

GLViewImpl* GLViewImpl::createWithRect(const std::string& name, const Rect& rect, bool resizable, float zoom) {
    return finish(new GLViewImpl, name, rect, resizable, zoom);
}

static Rect sizeOf(const GLFWvidmode& mode) {
    return {0, 0, static_cast<float>(mode.width), static_cast<float>(mode.height)};
}

GLViewImpl* GLViewImpl::createWithFullScreen(const std::string& name) {
    startGlfw();
    GLFWmonitor* monitor = glfwGetPrimaryMonitor();
    return monitor ? createWithFullScreen(name, *glfwGetVideoMode(monitor), monitor) : nullptr;
}

GLViewImpl* GLViewImpl::createWithFullScreen(const std::string& name, const GLFWvidmode& mode, GLFWmonitor* monitor) {
    if (!monitor) return nullptr;
    GLViewImpl* view = new GLViewImpl;
    view->_monitor = monitor;
    glfwWindowHint(GLFW_REFRESH_RATE, mode.refreshRate);
    return finish(view, name, sizeOf(mode), false, 1);
}

void GLViewImpl::openWindow(int width, int height, bool resizable) {
    if (!startGlfw()) return;
    const GLContextAttrs& attributes = getGLContextAttrs();
    glfwWindowHint(GLFW_RESIZABLE, resizable);
    glfwWindowHint(GLFW_RED_BITS, attributes.redBits);
    glfwWindowHint(GLFW_GREEN_BITS, attributes.greenBits);
    glfwWindowHint(GLFW_BLUE_BITS, attributes.blueBits);
    glfwWindowHint(GLFW_ALPHA_BITS, attributes.alphaBits);
    glfwWindowHint(GLFW_DEPTH_BITS, attributes.depthBits);
    glfwWindowHint(GLFW_STENCIL_BITS, attributes.stencilBits);
    std::puts(glfwGetVersionString());
    _window = glfwCreateWindow(width, height, _viewName.c_str(), _monitor, nullptr);
}

/// The X server ends a program that asks for a window without width, or for a larger one than it can count.
static int windowLength(float length, float shortest = 1) {
    return static_cast<int>(std::fmin(std::fmax(length, shortest), 16384));
}

bool GLViewImpl::initWithRect(const std::string& name, Rect rect, bool resizable, float zoom) {
    _viewName = name;
    _frameZoomFactor = zoom;
    // The game goes on drawing in the window it has.
    GLFWwindow* const shown = windowListener().isGameWindowOpen() ? glfwGetCurrentContext() : nullptr;
    // GLFW refuses 0 with a message.
    const int width = windowLength(rect.size.width * zoom, 0);
    const int height = windowLength(rect.size.height * zoom, 0);
    openWindow(width, height, resizable);
    if (!_window) {
        std::string message = "Can't create window";
        if (!lastError.empty()) message += "\nMore info: \n" + lastError;
        MessageBox(message, "Error launch application");
        return false;
    }

    // The window manager may have given another size than asked for.
    int realWidth = 0;
    int realHeight = 0;
    glfwGetWindowSize(_window, &realWidth, &realHeight);
    if (realWidth != width) rect.size.width = static_cast<float>(realWidth) / zoom;
    if (realHeight != height) rect.size.height = static_cast<float>(realHeight) / zoom;

    // While the game's own context is current: its scenes may hear of this.
    GLView::setFrameSize(rect.size.width, rect.size.height);
    glfwMakeContextCurrent(_window);
    installCallbacks();
    updateFrameSize();

    const char* version = reinterpret_cast<const char*>(glGetString(GL_VERSION));
    if (!version || utils::strtod(version) < 1.5) {
        MessageBox("OpenGL 1.5 or higher is required (your version is " + std::string(version ? version : "") +
                       "). Please upgrade the driver of your video card.",
                   "OpenGL version too old");
        return false;
    }
    glEnable(GL_VERTEX_PROGRAM_POINT_SIZE);
    if (shown) {
        glfwMakeContextCurrent(shown);
    } else {
        TextFieldOverlay::getInstance().attachTo(*this);
        inputMethod::follow([this] { return findCaret(); });
    }
    return true;
}

void GLViewImpl::installCallbacks() {
    glfwSetWindowUserPointer(_window, this);
    glfwSetMouseButtonCallback(
        _window, [](GLFWwindow* window, int button, int action, int) { viewOf(window).onMouseButton(button, action); });
    glfwSetCursorPosCallback(_window, [](GLFWwindow* window, double x, double y) { viewOf(window).onMouseMove(x, y); });
    glfwSetScrollCallback(_window, [](GLFWwindow* window, double x, double y) { viewOf(window).onMouseScroll(x, y); });
    glfwSetCharCallback(_window, [](GLFWwindow* window, unsigned character) {
        if (!inputMethod::typedText()) viewOf(window).onCharacter(character);
    });
    glfwSetKeyCallback(_window, [](GLFWwindow* window, int key, int place, int action, int modifiers) {
        // A text that was composed comes with no key of its own.
        if (place != 0) viewOf(window).onKey(key, place, action, modifiers);
        const std::u32string* text = inputMethod::typedText();
        for (size_t i = 0; text && i < text->size(); ++i) viewOf(window).onCharacter((*text)[i]);
    });
    glfwSetWindowPosCallback(_window, [](GLFWwindow*, int, int) { windowListener().onWindowMoved(); });
    glfwSetFramebufferSizeCallback(_window, [](GLFWwindow* window, int, int) { viewOf(window).onFramebufferSize(); });
    glfwSetWindowSizeCallback(_window, [](GLFWwindow* window, int, int) { viewOf(window).onWindowSize(); });
    glfwSetWindowIconifyCallback(
        _window, [](GLFWwindow*, int iconified) { windowListener().onWindowIconified(iconified != 0); });
    glfwSetWindowCloseCallback(_window, [](GLFWwindow* window) { viewOf(window).onClose(); });
    glfwSetWindowFocusCallback(_window, [](GLFWwindow* window, int focused) {
        viewOf(window)._focused = focused != 0;
        windowListener().onWindowFocused(focused != 0);
    });
}

void GLViewImpl::end() {
    if (!_window || _ended) return;
    _ended = true;
    // The player's video mode comes back before the window goes.
    if (_monitor) setWindowed(static_cast<int>(_frameSize.width), static_cast<int>(_frameSize.height));
    glfwHideWindow(_window);
    glfwSetWindowShouldClose(_window, GLFW_TRUE);
}

void GLViewImpl::swapBuffers() {
    if (!isOpenGLReady()) return;
    if (getOverlay()) getOverlay()->draw();
    glfwSwapBuffers(_window);
}

bool GLViewImpl::windowShouldClose() const {
    return !_window || glfwWindowShouldClose(_window);
}

void GLViewImpl::pollEvents() {
    inputMethod::update();
    glfwPollEvents();
    if (_sizeAskedFor && Clock::now() - *_sizeAskedFor > sizeAnswerTime) onWindowSize();
}

void GLViewImpl::setCursorVisible(bool visible) {
    _cursorVisible = visible;
    setCursorRevealed(false);
}

void GLViewImpl::setCursorRevealed(bool revealed) {
    _cursorRevealed = revealed;
    updateCursor();
}

void GLViewImpl::updateCursor() {
    if (!_window) return;
    const bool visible = _cursorVisible || _cursorRevealed || (getOverlay() && getOverlay()->contains(_mouse));
    glfwSetInputMode(_window, GLFW_CURSOR, visible ? GLFW_CURSOR_NORMAL : GLFW_CURSOR_HIDDEN);
}

/// The X server ends a program that sends it 16 MiB at once: of a large picture only every few pixels stay.
static void thinOut(GLFWimage& icon) {
    const size_t step = (std::max(icon.width, icon.height) + 1023) / 1024;
    const size_t width = (icon.width + step - 1) / step;
    const size_t height = (icon.height + step - 1) / step;
    for (size_t y = 0; y < height; ++y) {
        for (size_t x = 0; x < width; ++x) {
            std::memmove(icon.pixels + (y * width + x) * 4, icon.pixels + (y * icon.width + x) * step * 4, 4);
        }
    }
    icon.width = static_cast<int>(width);
    icon.height = static_cast<int>(height);
}

bool GLViewImpl::setIcon(const std::string& path) {
    if (path.empty() || !_window) return false;
    GLFWimage icon{};
    const Data pixels = windowListener().readIcon(path, icon.width, icon.height);
    if (pixels.isNull()) return false;
    icon.pixels = pixels.getBytes();
    thinOut(icon);
    glfwSetWindowIcon(_window, 1, &icon);
    return true;
}

std::string GLViewImpl::getClipboardText() const {
    return _window ? clipboard::read() : "";
}

void GLViewImpl::setClipboardText(const std::string& text) {
    if (_window) clipboard::write(text);
}

void GLViewImpl::setViewName(const std::string& name) {
    if (name.empty()) return;
    _viewName = name;
    if (_window) glfwSetWindowTitle(_window, name.c_str());
}

// Size and density

void GLViewImpl::setFrameSize(float width, float height) {
    GLView::setFrameSize(width, height);
    updateFrameSize();
}

void GLViewImpl::setFrameZoomFactor(float zoom) {
    if (std::fabs(_frameZoomFactor - zoom) < FLT_EPSILON) return;
    _frameZoomFactor = zoom;
    updateFrameSize();
}

void GLViewImpl::enableRetina(bool enabled) {
    _retinaEnabled = enabled;
    updateFrameSize();
}

float GLViewImpl::windowScale() const {
    return (_inRetinaMonitor ? 0.5f * static_cast<float>(_retinaFactor) : 1.0f) * _frameZoomFactor;
}

static bool isOnDenseScreen(GLFWwindow* window) {
    int width = 0;
    int height = 0;
    int pixelWidth = 0;
    int pixelHeight = 0;
    glfwGetWindowSize(window, &width, &height);
    glfwGetFramebufferSize(window, &pixelWidth, &pixelHeight);
    return pixelWidth == 2 * width && pixelHeight == 2 * height;
}

void GLViewImpl::updateFrameSize() {
    if (!_window || _frameSize.width <= 0 || _frameSize.height <= 0) return;
    _inRetinaMonitor = isOnDenseScreen(_window);
    _retinaFactor = _inRetinaMonitor && !_retinaEnabled ? 2 : 1;
    _sizeAskedFor = Clock::now();
    // Also when the window has this size: the window manager may be about to give it one asked for earlier.
    glfwSetWindowSize(_window, windowLength(_frameSize.width * windowScale()),
                      windowLength(_frameSize.height * windowScale()));
}

void GLViewImpl::onFramebufferSize() {
    if (isOnDenseScreen(_window) != _inRetinaMonitor) updateFrameSize();
    if (_framebufferNoticeQueued) return;
    _framebufferNoticeQueued = true;
    Scheduler::getMain()->performFunctionInMainThread([view = RefPtr<GLViewImpl>(this)] {
        view->_framebufferNoticeQueued = false;
        windowListener().onKey(KeyCode::FRAMEBUFFER_CHANGED, true);
    });
}

void GLViewImpl::onWindowSize() {
    _sizeAskedFor.reset();
    int width = 0;
    int height = 0;
    // GLFW's news may be outdated.
    glfwGetWindowSize(_window, &width, &height);
    if (width == 0 || height == 0) return;
    // Only taken note of: asking for that size again could go on without end.
    followWindow({std::round(static_cast<float>(width) / windowScale()),
                  std::round(static_cast<float>(height) / windowScale())});
    windowListener().onWindowResized();
}

void GLViewImpl::onClose() {
    // A game that hears no keys, perhaps since its scripts have failed, could never be closed.
    const bool intercept = _interceptWindowClose && windowListener().hearsKeys();
    // GLFW has set the flag already.
    glfwSetWindowShouldClose(_window, !intercept);
    if (intercept) windowListener().onKey(KeyCode::WINDOW_CLOSE, true);
}

// Full screen

void GLViewImpl::setFullscreen() {
    if (_monitor) return;
    if (GLFWmonitor* monitor = glfwGetPrimaryMonitor()) setFullscreen(*glfwGetVideoMode(monitor), monitor);
}

void GLViewImpl::setFullscreen(int monitorIndex) {
    int count = 0;
    GLFWmonitor** monitors = glfwGetMonitors(&count);
    if (monitorIndex < 0 || monitorIndex >= count || !monitors[monitorIndex]) return;
    setFullscreen(*glfwGetVideoMode(monitors[monitorIndex]), monitors[monitorIndex]);
}

void GLViewImpl::setFullscreen(const GLFWvidmode& mode, GLFWmonitor* monitor) {
    if (!_window) return;
    _monitor = monitor;
    glfwSetWindowMonitor(_window, monitor, 0, 0, mode.width, mode.height, mode.refreshRate);
}

void GLViewImpl::setWindowed(int width, int height) {
    if (!_monitor) {
        setFrameSize(static_cast<float>(width), static_cast<float>(height));
        return;
    }
    const GLFWvidmode* mode = glfwGetVideoMode(_monitor);
    int x = 0;
    int y = 0;
    glfwGetMonitorPos(_monitor, &x, &y);
    _monitor = nullptr;
    glfwSetWindowMonitor(_window, nullptr, x + (mode->width - width) / 2, y + (mode->height - height) / 2, width,
                         height, GLFW_DONT_CARE);
    // Some window managers lose the title on the way.
    glfwSetWindowTitle(_window, _viewName.c_str());
}

int GLViewImpl::getMonitorCount() {
    int count = 0;
    glfwGetMonitors(&count);
    return count;
}

Size GLViewImpl::getMonitorSize() const {
    GLFWmonitor* monitor = _monitor;
    if (!monitor && _window) monitor = glfwGetWindowMonitor(_window);
    if (!monitor) return {};
    return sizeOf(*glfwGetVideoMode(monitor)).size;
}

unsigned GLViewImpl::getInitOpengGLStatus() {
    glClearColor(0, 0, 0, 0);
    glClear(GL_COLOR_BUFFER_BIT);
    const unsigned status = glGetError();
    log("getInitOpengGLStatus=%d", static_cast<int>(status));
    return status;
}

// Input

void GLViewImpl::onMouseButton(int button, int action) {
    const bool pressed = action == GLFW_PRESS;
    if (getOverlay() && getOverlay()->onMouseButton(button, pressed, _mouse)) return;
    windowListener().onMouseButton(button, pressed, _mouse);
}

void GLViewImpl::onMouseMove(double x, double y) {
    _mouse = Vec2(static_cast<float>(x), static_cast<float>(y)) / windowScale();
    if (!_cursorVisible) setCursorRevealed(false);
    if (getOverlay() && getOverlay()->onMouseMove(_mouse)) return;
    int held = -1;
    for (int button = GLFW_MOUSE_BUTTON_MIDDLE; button >= GLFW_MOUSE_BUTTON_LEFT; --button) {
        if (glfwGetMouseButton(_window, button) == GLFW_PRESS) held = button;
    }
    windowListener().onMouseMove(_mouse, held);
}

void GLViewImpl::onMouseScroll(double x, double y) {
    const Vec2 offset(static_cast<float>(x), static_cast<float>(-y));
    if (getOverlay() && getOverlay()->onMouseScroll(offset, _mouse)) return;
    windowListener().onMouseScroll(offset, _mouse);
}

static bool isControlKey(int key) {
    switch (key) {
        case GLFW_KEY_ESCAPE:
        case GLFW_KEY_ENTER:
        case GLFW_KEY_BACKSPACE:
        case GLFW_KEY_TAB:
        case GLFW_KEY_LEFT:
        case GLFW_KEY_RIGHT:
        case GLFW_KEY_UP:
        case GLFW_KEY_DOWN:
            return true;
        default:
            return key >= GLFW_KEY_F1 && key <= GLFW_KEY_F12;
    }
}

/// On a keyboard without Latin letters, those at the same places of a US one.
static char letterOf(int key, int place) {
    const char* name = glfwGetKeyName(key, place);
    if (name && *name >= 'a' && *name <= 'z') return static_cast<char>(*name + 'A' - 'a');
    const bool isLatin = name && static_cast<unsigned char>(*name) < 0x80;
    return !isLatin && key >= GLFW_KEY_A && key <= GLFW_KEY_Z ? static_cast<char>(key) : '\0';
}

void GLViewImpl::onKey(int key, int place, int action, int modifiers) {
    const KeyCode code = keyCodeOfGlfwKey(key);
    const bool known = key >= 0 && key < keyCount;
    if (action == GLFW_RELEASE) {
        if (known && !_pressedKeys[key]) return;
        if (known) _pressedKeys.reset(key);
        windowListener().onKey(code, false);
        return;
    }
    const bool repeated = action == GLFW_REPEAT;
    if (getOverlay()) {
        const WindowOverlay::Key pressed{code,
                                         repeated,
                                         (modifiers & GLFW_MOD_SHIFT) != 0,
                                         (modifiers & GLFW_MOD_CONTROL) != 0,
                                         (modifiers & GLFW_MOD_ALT) != 0,
                                         letterOf(key, place)};
        if (getOverlay()->onKeyPressed(pressed)) return;
    }
    if (!repeated) {
        if (known) _pressedKeys.set(key);
        windowListener().onKey(code, true);
    }
    if (isControlKey(key)) windowListener().onControlKey(code, repeated);
}

inputMethod::Caret GLViewImpl::findCaret() const {
    const auto caretOf = [this](const void* owner, const Vec2& foot) -> inputMethod::Caret {
        return {owner, static_cast<int>(foot.x * windowScale()), static_cast<int>(foot.y * windowScale())};
    };
    if (!_focused) return {};
    if (NativeTextField* field = TextFieldOverlay::getInstance().getFocused())
        return caretOf(field, field->getCaretFoot());
    IMEDelegate* delegate = IMEDispatcher::sharedDispatcher()->getAttachedDelegate();
    return delegate ? caretOf(delegate, delegate->getCaretFoot()) : inputMethod::Caret();
}

void GLViewImpl::onCharacter(unsigned character) {
    if (getOverlay() && getOverlay()->onCharacter(character)) return;
    windowListener().onCharacter(character);
}

}  // namespace engine

#include "platform/glfw/inputMethod.h"

#include <dlfcn.h>

#include <array>
#include <optional>
#include <utility>

#include "base/unicode.h"

// Last, since it defines words such as "None".
#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace engine::inputMethod {

namespace {

XErrorHandler handleOtherError = nullptr;

/// Another program's window may go at any moment, such as an input method's while it is told of a key.
int overlookGoneWindow(Display* display, XErrorEvent* error) {
    return error->error_code == BadWindow ? 0 : handleOtherError(display, error);
}

/// Has a context for the window that last had the player's keys.
class Composer {
public:
    std::function<Caret()> findCaret;
    std::optional<std::u32string> text;

    void look(XEvent& event);
    void update();
    bool isConnected() const { return _method != nullptr; }

private:
    void useWindow(Display* display, Window window);
    void connect();
    void createContext();
    void lookUp(XKeyEvent key);
    void dropComposition() { XFree(Xutf8ResetIC(_context)); }

    Display* _display = nullptr;
    Window _window = None;
    XIM _method = nullptr;
    XIC _context = nullptr;
    Caret _caret;
    bool _isNewOwner = false;
    std::array<Time, 256> _released{};
};

Composer& composer() {
    // Never deleted: events may come at the very end.
    static auto* composer = new Composer;
    return *composer;
}

void Composer::look(XEvent& event) {
    text.reset();
    const bool isKey = event.type == KeyPress || event.type == KeyRelease;
    if (isKey || event.type == FocusIn) useWindow(event.xany.display, event.xany.window);
    if (event.type == DestroyNotify && event.xdestroywindow.window == _window) useWindow(_display, None);
    if (isKey) update();
    if (isKey && !_caret.owner) return;
    // A slow input method may only now have seen the last keys for the text before.
    if (event.type == KeyPress && std::exchange(_isNewOwner, false) && _context) dropComposition();

    XEvent offered = event;  // Some input methods change what they take.
    const bool taken = XFilterEvent(&offered, None);
    if (event.type == KeyRelease) {
        // GLFW always hears of these, so that no key stays down.
        _released[event.xkey.keycode & 255] = event.xkey.time;
    } else if (taken) {
        event.xany.window = None;  // That is no window of GLFW's: it takes no notice.
    } else if (event.type == KeyPress && _context) {
        lookUp(event.xkey);
        // A key comes back late when the input method doesn't want it. It may be up again.
        if (event.xkey.keycode && _released[event.xkey.keycode & 255] >= event.xkey.time) {
            XEvent release = event;
            release.type = KeyRelease;
            XPutBackEvent(_display, &release);
        }
    }
}

void Composer::lookUp(XKeyEvent key) {
    std::string typed(64, '\0');
    Status status = XLookupNone;
    int length = Xutf8LookupString(_context, &key, typed.data(), static_cast<int>(typed.size()), nullptr, &status);
    if (status == XBufferOverflow) {
        typed.resize(length);
        length = Xutf8LookupString(_context, &key, typed.data(), length, nullptr, &status);
    }
    const bool isText = status == XLookupChars || status == XLookupBoth;
    // With these a letter is a command.
    const bool isCommand = key.keycode != 0 && (key.state & (ControlMask | Mod1Mask)) != 0;
    text.emplace();
    if (!isText || isCommand) return;

    text->resize(length);
    char* end = reinterpret_cast<char*>(text->data());
    utf8ToWide(sizeof(char32_t), {typed.data(), static_cast<size_t>(length)}, end);
    text->resize((end - reinterpret_cast<char*>(text->data())) / sizeof(char32_t));
    std::erase_if(*text, [](char32_t letter) { return letter < 32 || (letter > 126 && letter < 160); });
}

void Composer::useWindow(Display* display, Window window) {
    if (!_display) {
        _display = display;
        XSetLocaleModifiers("");
        // Called at once if there is an input method, and whenever one starts.
        XRegisterIMInstantiateCallback(
            display, nullptr, nullptr, nullptr, [](Display*, XPointer, XPointer) { composer().connect(); }, nullptr);
    }
    if (std::exchange(_window, window) != window) createContext();
}

void Composer::connect() {
    if (_method) return;
    _method = XOpenIM(_display, nullptr, nullptr, nullptr);
    if (!_method) return;
    // Xlib frees the method and its contexts itself.
    XIMCallback ended{nullptr,
                      [](XIM, XPointer, XPointer) { composer()._method = nullptr, composer()._context = nullptr; }};
    XSetIMValues(_method, XNDestroyCallback, &ended, nullptr);
    createContext();
}

void Composer::createContext() {
    if (_context) XDestroyIC(_context);
    _context = nullptr;
    _caret = {};
    if (!_method || !_window) return;
    _context = XCreateIC(_method, XNInputStyle, XIMPreeditNothing | XIMStatusNothing, XNClientWindow, _window,
                         XNFocusWindow, _window, nullptr);
    if (!_context) return;

    unsigned long wanted = 0;
    XGetICValues(_context, XNFilterEvents, &wanted, nullptr);
    XWindowAttributes attributes{};
    XGetWindowAttributes(_display, _window, &attributes);
    XSelectInput(_display, _window, attributes.your_event_mask | static_cast<long>(wanted));
}

void Composer::update() {
    // GLFW sets the default again and again. That one ends the game.
    const XErrorHandler handler = XSetErrorHandler(overlookGoneWindow);
    if (handler != overlookGoneWindow) handleOtherError = handler;

    const Caret last = std::exchange(_caret, findCaret ? findCaret() : Caret());
    if (!_context || last == _caret) return;
    if (last.owner != _caret.owner) {
        if (last.owner) dropComposition();
        _isNewOwner = true;
        _caret.owner ? XSetICFocus(_context) : XUnsetICFocus(_context);
    }
    if (!_caret.owner) return;
    XPoint place{static_cast<short>(_caret.x), static_cast<short>(_caret.y)};
    XVaNestedList attributes = XVaCreateNestedList(0, XNSpotLocation, &place, nullptr);
    XSetICValues(_context, XNPreeditAttributes, attributes, nullptr);
    XFree(attributes);
}

}  // namespace

void follow(std::function<Caret()> findCaret) {
    composer().findCaret = std::move(findCaret);
}
void update() {
    composer().update();
}
const std::u32string* typedText() {
    return composer().text ? &*composer().text : nullptr;
}

}  // namespace engine::inputMethod

// The program's own functions come before libX11's for GLFW, too.

extern "C" Bool XSupportsLocale() {
    return False;
}

extern "C" int XNextEvent(Display* display, XEvent* event) {
    static const auto next = reinterpret_cast<decltype(&XNextEvent)>(dlsym(RTLD_NEXT, "XNextEvent"));
    const int result = next(display, event);
    engine::inputMethod::composer().look(*event);
    return result;
}

/// Here Xlib waits for an input method's answer: for ever, and the game with it, if that one has ended meanwhile.
extern "C" int XIfEvent(Display* display, XEvent* event, Bool (*isWanted)(Display*, XEvent*, XPointer), XPointer data) {
    static const auto next = reinterpret_cast<decltype(&XIfEvent)>(dlsym(RTLD_NEXT, "XIfEvent"));
    if (!engine::inputMethod::composer().isConnected()) return next(display, event, isWanted, data);

    auto isWantedOrEnd = [&](XEvent* found) { return found->type == DestroyNotify || isWanted(display, found, data); };
    const int result = next(
        display, event,
        [](Display*, XEvent* found, XPointer test) -> Bool {
            return (*reinterpret_cast<decltype(isWantedOrEnd)*>(test))(found);
        },
        reinterpret_cast<XPointer>(&isWantedOrEnd));
    if (event->type == DestroyNotify) {
        XPutBackEvent(display, event);  // Xlib is still to learn of the end.
        *event = {};
        event->type = ClientMessage;  // One that is no answer.
    }
    return result;
}

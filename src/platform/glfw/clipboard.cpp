#include "platform/glfw/clipboard.h"

#include <GLFW/glfw3.h>
#include <poll.h>

#include <chrono>
#include <memory>

#include "base/log.h"

// Last, since it defines words such as "None".
#include <X11/Xlib.h>

namespace engine::clipboard {

using Connection = std::unique_ptr<Display, decltype(&XCloseDisplay)>;

static Connection connect() {
    return {XOpenDisplay(nullptr), XCloseDisplay};
}

static Window ownerOf(Display* display) {
    return XGetSelectionOwner(display, XInternAtom(display, "CLIPBOARD", False));
}

/// GLFW's, since this program last put a text there.
static Window ownWindow = None;

/// Asks the program that has the text what kinds of it there are.
static bool answers(Display* display) {
    using Clock = std::chrono::steady_clock;
    const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 1, 1, 0, 0, 0);
    XConvertSelection(display, XInternAtom(display, "CLIPBOARD", False), XInternAtom(display, "TARGETS", False),
                      XInternAtom(display, "ENGINE_TARGETS", False), window, CurrentTime);
    const auto deadline = Clock::now() + std::chrono::milliseconds(500);
    XEvent event;
    while (!XCheckTypedWindowEvent(display, window, SelectionNotify, &event)) {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - Clock::now()).count();
        pollfd connection{ConnectionNumber(display), POLLIN, 0};
        if (left <= 0 || poll(&connection, 1, static_cast<int>(left)) == 0) return false;
    }
    return true;
}

std::string read() {
    const Connection display = connect();
    const Window owner = display ? ownerOf(display.get()) : None;
    if (display && !owner) return "";
    if (display && owner != ownWindow && !answers(display.get())) {
        log("The program that has the clipboard's text doesn't answer.");
        return "";
    }
    const char* text = glfwGetClipboardString(nullptr);
    return text ? text : "";
}

void write(const std::string& text) {
    const Connection display = connect();
    constexpr size_t unit = 4, header = 64;
    const size_t longest = display ? XExtendedMaxRequestSize(display.get()) * unit - header : text.size();
    if (text.size() > longest) {
        log("A text of %zu bytes is too large for the clipboard.", text.size());
        return;
    }
    glfwSetClipboardString(nullptr, text.c_str());
    if (display) ownWindow = ownerOf(display.get());
}

}  // namespace engine::clipboard

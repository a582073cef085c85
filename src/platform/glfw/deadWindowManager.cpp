#include "platform/glfw/deadWindowManager.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>

namespace engine {

std::shared_ptr<void> forgetDeadWindowManager() {
    Display* display = XOpenDisplay(nullptr);
    if (!display) return nullptr;
    const Atom mark = XInternAtom(display, "_NET_SUPPORTING_WM_CHECK", False);
    const auto markOf = [&](Window window) -> Window {
        Atom type = None;
        int format = 0;
        unsigned long count = 0, rest = 0;
        unsigned char* value = nullptr;
        XGetWindowProperty(display, window, mark, 0, 1, False, XA_WINDOW, &type, &format, &count, &rest, &value);
        const Window manager = count ? *reinterpret_cast<Window*>(value) : None;
        if (value) XFree(value);
        return manager;
    };
    // Asking a window that is gone is an error, which ends a program.
    const auto handler = XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
    const Window root = DefaultRootWindow(display);
    const Window manager = markOf(root);
    if (manager && !markOf(manager)) XDeleteProperty(display, root, mark);
    XSync(display, False);
    XSetErrorHandler(handler);
    return {display, XCloseDisplay};
}

}  // namespace engine

#include "support/VirtualDisplay.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

#include <memory>

namespace {

struct CloseDisplay {
    void operator()(Display* display) const { XCloseDisplay(display); }
};
using Connection = std::unique_ptr<Display, CloseDisplay>;

Connection open(const std::string& name) {
    return Connection(XOpenDisplay(name.empty() ? nullptr : name.c_str()));
}

/// The top window that is to be seen, with its size.
Window gameWindow(Display* display, XWindowAttributes& attributes) {
    Window root = 0;
    Window parent = 0;
    Window* children = nullptr;
    unsigned count = 0;
    XQueryTree(display, DefaultRootWindow(display), &root, &parent, &children, &count);
    Window found = 0;
    while (!found && count > 0) {
        const Window window = children[--count];
        if (XGetWindowAttributes(display, window, &attributes) && attributes.map_state == IsViewable) found = window;
    }
    if (children) XFree(children);
    return found;
}

}  // namespace

Picture VirtualDisplay::capture() const {
    const Connection display = open(_name);
    XWindowAttributes size{};
    const Window window = display ? gameWindow(display.get(), size) : 0;
    if (!window) return {};

    XImage* image = XGetImage(display.get(), window, 0, 0, size.width, size.height, AllPlanes, ZPixmap);
    if (!image) return {};
    Picture picture{image->width, image->height, {}};
    picture.pixels.reserve(static_cast<size_t>(image->width) * image->height);
    for (int y = 0; y < image->height; ++y) {
        for (int x = 0; x < image->width; ++x) picture.pixels.push_back(XGetPixel(image, x, y) & 0xFFFFFF);
    }
    XDestroyImage(image);
    return picture;
}

void VirtualDisplay::pressCloseButton() const {
    const Connection display = open(_name);
    if (!display) return;
    XWindowAttributes size{};
    XEvent event{};
    event.xclient.type = ClientMessage;
    event.xclient.window = gameWindow(display.get(), size);
    event.xclient.message_type = XInternAtom(display.get(), "WM_PROTOCOLS", False);
    event.xclient.format = 32;
    event.xclient.data.l[0] = static_cast<long>(XInternAtom(display.get(), "WM_DELETE_WINDOW", False));
    XSendEvent(display.get(), event.xclient.window, False, NoEventMask, &event);
    XSync(display.get(), False);
}

void VirtualDisplay::resizeWindow(int width, int height) const {
    const Connection display = open(_name);
    if (!display) return;
    XWindowAttributes size{};
    XResizeWindow(display.get(), gameWindow(display.get(), size), width, height);
    XSync(display.get(), False);
}

void VirtualDisplay::markDeadWindowManager() const {
    const Connection display = open(_name);
    if (!display) return;
    const Window root = DefaultRootWindow(display.get());
    const Window manager =
        XCreateSimpleWindow(display.get(), root, 0, 0, 1, 1, 0, 0, 0);  // It goes with the connection.
    XChangeProperty(display.get(), root, XInternAtom(display.get(), "_NET_SUPPORTING_WM_CHECK", False), XA_WINDOW, 32,
                    PropModeReplace, reinterpret_cast<const unsigned char*>(&manager), 1);
}

bool VirtualDisplay::isSelectionOwned(const std::string& selection) const {
    const Connection display = open(_name);
    return display && XGetSelectionOwner(display.get(), XInternAtom(display.get(), selection.c_str(), False)) != None;
}

std::shared_ptr<void> VirtualDisplay::takeClipboardAndHang() const {
    std::shared_ptr<Display> display = open(_name);
    const Window owner = XCreateSimpleWindow(display.get(), DefaultRootWindow(display.get()), 0, 0, 1, 1, 0, 0, 0);
    XSetSelectionOwner(display.get(), XInternAtom(display.get(), "CLIPBOARD", False), owner, CurrentTime);
    XSync(display.get(), False);
    return display;
}

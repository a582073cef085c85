#include "scene/events/WindowInput.h"

#include "base/RefPtr.h"
#include "base/unicode.h"
#include "files/FileUtils.h"
#include "platform/ApplicationProtocol.h"
#include "platform/GLView.h"
#include "platform/IMEDispatcher.h"
#include "renderer/image/Image.h"
#include "renderer/image/pixels.h"
#include "scene/Camera.h"
#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventKeyboard.h"
#include "scene/events/EventMouse.h"
#include "scene/events/TouchInput.h"

namespace engine {

using MouseEventType = EventMouse::MouseEventType;

/// The mouse is one finger, whichever of its buttons is down.
static constexpr int mouseContact = 0;
static constexpr int middleButton = 2;

void WindowInput::install() {
    static WindowInput input;
    setWindowListener(&input);
}

static Director& director() {
    return *Director::getInstance();
}

bool WindowInput::isGameWindowOpen() const {
    return director().getOpenGLView() != nullptr;
}

Data WindowInput::readIcon(const std::string& path, int& width, int& height) const {
    const Data file = FileUtils::getInstance()->getDataFromFile(path);
    const RefPtr<Image> image = RefPtr<Image>::adopt(new Image);
    if (!image->initWithImageData(file.getBytes(), file.getSize(), false, false) || image->isCompressed()) return {};
    width = image->getWidth();
    height = image->getHeight();
    Data pixels;
    const PixelFormat format = convertDataToFormat(image->getData(), image->getDataLen(), image->getRenderFormat(),
                                                   PixelFormat::RGBA8888, pixels);
    if (format == PixelFormat::RGBA8888 && pixels.isNull()) pixels.copy(image->getData(), image->getDataLen());
    return format == PixelFormat::RGBA8888 ? pixels : Data();
}

// Mouse

static void dispatchMouse(MouseEventType type, Vec2 point, int button, Vec2 scroll = {}) {
    EventMouse event(type);
    event.setMouseButton(button);
    event.setScrollData(scroll.x, scroll.y);
    if (const GLView* view = director().getOpenGLView()) {
        const Rect& viewPort = view->getViewPortRect();
        // A game that has set no design resolution has no viewport: it fills the window.
        const float height = viewPort.equals(Rect::ZERO) ? view->getFrameSize().height : viewPort.getMaxY();
        event.setCursorPosition((point.x - viewPort.getMinX()) / view->getScaleX(),
                                (height - point.y) / view->getScaleY());
    }
    director().getEventDispatcher()->dispatchEvent(&event);
}

static bool isInViewPort(Vec2 point) {
    const GLView* view = director().getOpenGLView();
    return !view || view->getViewPortRect().equals(Rect::ZERO) || view->getViewPortRect().containsPoint(point);
}

void WindowInput::onMouseButton(int button, bool pressed, Vec2 point) {
    TouchInput* touches = TouchInput::getInstance();
    if (button <= middleButton && pressed) {
        _captured = true;
        if (isInViewPort(point)) touches->handleTouchesBegin({{mouseContact, point, static_cast<uint8_t>(button)}});
    } else if (button <= middleButton && _captured) {
        _captured = false;
        touches->handleTouchesEnd({{mouseContact, point}});
    }
    dispatchMouse(pressed ? MouseEventType::DOWN : MouseEventType::UP, point, button);
}

void WindowInput::onMouseMove(Vec2 point, int button) {
    if (_captured) TouchInput::getInstance()->handleTouchesMove({{mouseContact, point}});
    dispatchMouse(MouseEventType::MOVE, point, button);
}

void WindowInput::onMouseScroll(Vec2 offset, Vec2 point) {
    dispatchMouse(MouseEventType::SCROLL, point, -1, offset);
    director().getScriptHooks().onMouseScroll(offset.x, offset.y);
}

// Keyboard

bool WindowInput::hearsKeys() const {
    // While no frames run, nobody could answer.
    return director().isAnimating() && director().getEventDispatcher()->hasEventListeners("__cc_keyboard");
}

void WindowInput::onKey(KeyCode key, bool pressed) {
    EventKeyboard event(key, pressed);
    director().getEventDispatcher()->dispatchEvent(&event);
}

/// The numbers that text fields and scripts know the control keys by.
static int virtualKey(KeyCode key) {
    switch (key) {
        case KeyCode::TAB:
            return 9;
        case KeyCode::ENTER:
            return 13;
        case KeyCode::LEFT_ARROW:
            return 37;
        case KeyCode::UP_ARROW:
            return 38;
        case KeyCode::RIGHT_ARROW:
            return 39;
        case KeyCode::DOWN_ARROW:
            return 40;
        case KeyCode::ESCAPE:
            return static_cast<int>(key);
        default:
            return 112 + static_cast<int>(key) - static_cast<int>(KeyCode::F1);
    }
}

void WindowInput::onControlKey(KeyCode key, bool repeated) {
    IMEDispatcher* text = IMEDispatcher::sharedDispatcher();
    if (key == KeyCode::BACKSPACE) return text->dispatchDeleteBackward();
    if (key == KeyCode::ESCAPE && repeated) return;
    if (!text->isAnyDelegateAttachedWithIME()) {
        if (!repeated) director().getScriptHooks().onKeyPressed(virtualKey(key));
    } else if (key == KeyCode::ENTER) {
        text->dispatchInsertText("\n", 1);
    } else {
        text->dispatchKeyPressed(virtualKey(key));
    }
}

void WindowInput::onCharacter(char32_t character) {
    // Some systems send a private character along with arrows, "home" and their like.
    static constexpr std::u32string_view ofFunctionKeys =
        U"\uF700\uF701\uF702\uF703\uF728\uF729\uF72B\uF72C\uF72D\uF739";
    if (ofFunctionKeys.find(character) != ofFunctionKeys.npos) return;
    char utf8[8];
    const int length = encodeUTF8(static_cast<int32_t>(character), utf8);
    if (length > 0) IMEDispatcher::sharedDispatcher()->dispatchInsertText(utf8, length);
}

// The window itself

void WindowInput::onDesignResolutionChanged() {
    director().updateWinSize();
}

void WindowInput::onDefaultViewportChanged(float left, float bottom, float width, float height) {
    Camera::setDefaultViewport({left, bottom, width, height});
}

void WindowInput::onWindowMoved() {
    director().setViewport();
}

void WindowInput::onWindowResized() {
    director().setViewport();
    director().getEventDispatcher()->dispatchCustomEvent("glview_window_resized");
}

void WindowInput::onWindowFocused(bool focused) {
    const char* name = focused ? "glview_window_focused" : "glview_window_unfocused";
    director().getEventDispatcher()->dispatchCustomEvent(name);
}

void WindowInput::onWindowIconified(bool iconified) {
    ApplicationProtocol* application = ApplicationProtocol::getInstance();
    if (!application) return;
    if (iconified) {
        application->applicationDidEnterBackground();
    } else {
        application->applicationWillEnterForeground();
    }
}

}  // namespace engine

#include "scene/events/WindowInput.h"

#include <gtest/gtest.h>

#include <cmath>

#include "base/RefPtr.h"
#include "platform/GLView.h"
#include "platform/IMEDelegate.h"
#include "scene/Director.h"
#include "scene/events/EventDispatcher.h"
#include "scene/events/EventListenerKeyboard.h"
#include "scene/events/EventListenerMouse.h"
#include "scene/events/EventListenerTouch.h"
#include "scene/events/EventMouse.h"
#include "scene/events/Touch.h"
#include "support/GLTest.h"
#include "support/PlainView.h"

using namespace engine;

namespace {

struct Field : IMEDelegate {
    std::string received;
    bool canAttachWithIME() override { return true; }
    void insertText(const char* text, size_t length) override { received.append(text, length); }
    void deleteBackward() override { received += '<'; }
    void keyPressed(int code) override { received += "[" + std::to_string(code) + "]"; }
};

/// A window of 300 x 200 that shows a scene of 100 x 100, twice as large and with 50 points left free on both sides.
class WindowInputTest : public GLTest {
protected:
    void SetUp() override {
        WindowInput::install();
        view = RefPtr<PlainView>::adopt(new PlainView);
        director->setOpenGLView(view);
        view->setFrameSize(300, 200);
        view->setDesignResolutionSize(100, 100, ResolutionPolicy::CONTAIN);
    }
    void TearDown() override {
        director->getEventDispatcher()->removeAllEventListeners();
        director->setOpenGLView(nullptr);
        setWindowListener(nullptr);
    }
    template <typename... Values>
    void note(const char* what, Values... values) {
        heard += what;
        ((heard += ' ' + std::to_string(std::lround(values))), ...);
        heard += '\n';
    }
    void listen(EventListener* listener) {
        director->getEventDispatcher()->addEventListenerWithFixedPriority(listener, 1);
    }

    Director* director = Director::getInstance();
    WindowInput input;
    RefPtr<PlainView> view;
    std::string heard;
};

}  // namespace

TEST_F(WindowInputTest, MouseIsATouchWithinTheScene) {
    auto* touches = EventListenerTouchOneByOne::create();
    touches->onTouchBegan = [this](Touch* touch, Event*) {
        note("began", touch->getID(), touch->getLocation().x, touch->getLocation().y, touch->getMode());
        return true;
    };
    touches->onTouchMoved = [this](Touch* touch, Event*) { note("moved", touch->getDelta().x, touch->getDelta().y); };
    touches->onTouchEnded = [this](Touch*, Event*) { note("ended"); };
    listen(touches);

    input.onMouseButton(1, true, {70, 40});
    input.onMouseMove({90, 20}, 1);
    input.onMouseButton(1, false, {90, 20});
    input.onMouseMove({70, 40}, -1);
    // Beside the scene.
    input.onMouseButton(0, true, {20, 40});
    input.onMouseMove({70, 40}, 0);
    input.onMouseButton(0, false, {70, 40});
    EXPECT_EQ(heard, "began 0 10 80 1\nmoved 10 10\nended\n");
}

TEST_F(WindowInputTest, MouseEventsHaveTheirPointAndButton) {
    auto* mouse = EventListenerMouse::create();
    const auto noteAs = [this](const char* what) {
        return [this, what](Event* event) {
            const auto& mouse = static_cast<EventMouse&>(*event);
            note(what, mouse.getMouseButton(), mouse.getCursorX(), mouse.getCursorY(), mouse.getScrollY());
        };
    };
    mouse->onMouseDown = noteAs("down");
    mouse->onMouseUp = noteAs("up");
    mouse->onMouseMove = noteAs("move");
    mouse->onMouseScroll = noteAs("scroll");
    listen(mouse);

    input.onMouseButton(4, true, {70, 40});
    input.onMouseMove({90, 20}, -1);
    input.onMouseButton(4, false, {90, 20});
    input.onMouseScroll({0, 3}, {90, 20});
    EXPECT_EQ(heard, "down 4 10 80 0\nmove -1 20 90 0\nup 4 20 90 0\nscroll -1 20 90 3\n");
}

TEST_F(WindowInputTest, TypingGoesToTheAttachedFieldAlone) {
    Field field;
    const auto typeAll = [this] {
        input.onCharacter(U'ä');
        input.onCharacter(U'𝄞');
        for (const bool repeated : {false, true}) {
            for (const KeyCode key : {KeyCode::ENTER, KeyCode::BACKSPACE, KeyCode::LEFT_ARROW, KeyCode::ESCAPE}) {
                input.onControlKey(key, repeated);
            }
        }
    };
    typeAll();
    EXPECT_EQ(field.received, "");
    ASSERT_TRUE(field.attachWithIME());
    typeAll();
    EXPECT_EQ(field.received, "ä𝄞\n<[37][6]\n<[37]");
}

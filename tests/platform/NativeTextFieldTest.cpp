#include "platform/NativeTextField.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/AutoreleasePool.h"
#include "base/DeleteQueue.h"
#include "base/RefPtr.h"
#include "platform/CCEditDelegate.h"
#include "platform/GLView.h"
#include "platform/TextFieldOverlay.h"
#include "platform/UIEdit.h"
#include "platform/UIEditView.h"
#include "renderer/gl.h"
#include "support/GLTest.h"
#include "support/PlainView.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct ViewWithClipboard : PlainView {
    std::string clipboard;

    std::string getClipboardText() const override { return clipboard; }
    void setClipboardText(const std::string& text) override { clipboard = text; }
};

struct Owner : CCEditDelegate {
    std::vector<std::string> calls;

    bool getFocus() override { return true; }
    void onEditReturn() override { calls.push_back("return"); }
    void onEditDetach(int reason) override { calls.push_back("detach " + std::to_string(reason)); }
    void onEditChanged() override { calls.push_back("changed"); }
};

}  // namespace

/// A field in a window, and a player who clicks and types.
class NativeTextFieldTest : public GLTest {
protected:
    void SetUp() override {
        view.setFrameSize(width, height);
        overlay.attachTo(view);
    }
    void TearDown() override {
        PoolManager::getInstance()->getCurrentPool()->clear();
        DeleteQueue::getInstance().flush();
        overlay.detachFrom(view);
    }

    template <typename Field>
    RefPtr<Field> show(const Rect& frame) {
        RefPtr<Field> field = Field::createInstance();
        field->setFont("DejaVuSans.ttf", 20);
        field->setFrame(frame);
        field->setEditDelegate(&owner);
        field->setHidden(false);
        return field;
    }
    RefPtr<UIEdit> showFocused() {
        const RefPtr<UIEdit> field = show<UIEdit>({10, 10, 200, 30});
        field->becomeFirstResponder();
        return field;
    }
    void type(const std::u32string& text) {
        for (const char32_t letter : text) overlay.onCharacter(letter);
    }
    bool press(KeyCode key, bool control = false, bool shift = false) {
        return overlay.onKeyPressed({key, false, shift, control, false});
    }
    /// The key is wherever the player's keyboard has the letter.
    bool shortcut(char letter) { return overlay.onKeyPressed({KeyCode::NONE, false, false, true, false, letter}); }
    bool click(Vec2 point) { return overlay.onMouseButton(0, true, point) && overlay.onMouseButton(0, false, point); }

    /// Draws the fields over a blue window and counts the pixels that aren't blue any more.
    int drawnPixels(int left, int bottom, int areaWidth, int areaHeight) {
        glClearColor(0, 0, 1, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        overlay.draw();
        std::vector<uint32_t> pixels(areaWidth * areaHeight);
        glReadPixels(left, bottom, areaWidth, areaHeight, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, pixels.data());
        return std::count_if(pixels.begin(), pixels.end(), [](uint32_t pixel) { return (pixel & 0xFFFFFF) != 0xFF; });
    }

    TextFieldOverlay& overlay = TextFieldOverlay::getInstance();
    ViewWithClipboard view;
    Owner owner;
};

TEST_F(NativeTextFieldTest, APasswordIsCutAndNeverShown) {
    testing::internal::CaptureStdout();
    testing::internal::CaptureStderr();
    const RefPtr<UIEdit> field = showFocused();
    field->setUseSecret(true);
    field->setLimit(5);
    type(U"abcdefgh");
    shortcut('A');
    shortcut('C');
    press(KeyCode::ENTER);

    EXPECT_EQ(field->getString(), "abcde");
    EXPECT_EQ(view.clipboard, "");
    EXPECT_EQ(owner.calls.size(), 10u);
    EXPECT_EQ(owner.calls[8], "return");
    EXPECT_EQ(owner.calls[9], "detach 1");
    const std::string output = testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
    EXPECT_EQ(output.find("abc"), output.npos);

    // Any other five letters look the same.
    const int dots = drawnPixels(10, 10, 200, 30);
    field->setString("WWWWW");
    EXPECT_EQ(drawnPixels(10, 10, 200, 30), dots);
    field->becomeFirstResponder();
    field->setUseSecret(false);
    EXPECT_TRUE(field->isFirstResponder());
    overlay.endEditing();
    EXPECT_NE(drawnPixels(10, 10, 200, 30), dots);
}

TEST_F(NativeTextFieldTest, PastingReportsOneChange) {
    const RefPtr<UIEdit> field = showFocused();
    field->setLimit(5);
    view.clipboard = "abcdefgh";
    shortcut('V');
    EXPECT_EQ(field->getString(), "abcde");
    EXPECT_THAT(owner.calls, ElementsAre("changed"));
    // An owner that checks by itself gets everything.
    field->setRealTimeCheck(true);
    shortcut('V');
    EXPECT_EQ(field->getString(), "abcdeabcdefgh");
    shortcut('A');
    shortcut('X');
    EXPECT_EQ(field->getString(), "");
    EXPECT_EQ(view.clipboard, "abcdeabcdefgh");
    field->setString("a\u2006b");
    EXPECT_EQ(field->getString(), "ab");
}

TEST_F(NativeTextFieldTest, OneFieldAtATimeHasTheKeys) {
    const RefPtr<UIEdit> first = showFocused();
    const RefPtr<UIEditView> second = show<UIEditView>({10, 100, 200, 60});
    EXPECT_FALSE(press(KeyCode::ESCAPE));
    EXPECT_TRUE(click({20, height - 110}));
    EXPECT_TRUE(second->isFirstResponder());
    type(U"x");
    press(KeyCode::ENTER);
    EXPECT_EQ(second->getString(), "x\n");
    // A click elsewhere is the game's, and so are the keys from then on.
    EXPECT_TRUE(overlay.contains({20, height - 20}));
    EXPECT_FALSE(overlay.contains({300, 20}));
    EXPECT_FALSE(click({300, 20}));
    EXPECT_FALSE(press(KeyCode::TAB));
    EXPECT_FALSE(overlay.onCharacter('x'));
    EXPECT_THAT(owner.calls, ElementsAre("detach 1", "changed", "changed", "detach 1"));

    first->becomeFirstResponder();
    press(KeyCode::TAB);
    EXPECT_EQ(owner.calls.size(), 5u);
    first->becomeFirstResponder();
    first->setHidden(true);
    EXPECT_FALSE(overlay.onCharacter('x'));
    EXPECT_FALSE(click({20, height - 20}));
    EXPECT_EQ(owner.calls.size(), 5u);
}

TEST_F(NativeTextFieldTest, ALongLineShowsItsEndAgainAfterEditing) {
    const RefPtr<UIEdit> field = show<UIEdit>({10, 10, 100, 30});
    field->setString("much longer than the field");
    const int shown = drawnPixels(10, 10, 100, 30);
    EXPECT_GT(shown, 0);
    // The click meets the letter it aims at, near the end.
    click({100, height - 20});
    EXPECT_GT(field->getRange().location, 22u);
    press(KeyCode::HOME);
    EXPECT_EQ(field->getRange().location, 0u);
    overlay.endEditing();
    EXPECT_EQ(drawnPixels(10, 10, 100, 30), shown);
}

TEST_F(NativeTextFieldTest, ClicksAndArrowsFindTheirLine) {
    const RefPtr<UIEditView> field = show<UIEditView>({10, 100, 300, 100});
    field->setString("first\nsecond\nthird");
    click({11, height - 195});
    EXPECT_EQ(field->getRange().location, 0u);
    press(KeyCode::DOWN_ARROW);
    press(KeyCode::END, false, true);
    EXPECT_EQ(field->getRange().location, 6u);
    EXPECT_EQ(field->getRange().length, 6u);
    press(KeyCode::DOWN_ARROW);
    press(KeyCode::DOWN_ARROW);
    EXPECT_EQ(field->getRange().location, 18u);
    press(KeyCode::UP_ARROW);
    press(KeyCode::HOME);
    EXPECT_EQ(field->getRange().location, 6u);
}

TEST_F(NativeTextFieldTest, LiesOverTheGameAndLeavesItsGLStateAlone) {
    const RefPtr<UIEdit> field = show<UIEdit>({100, 50, 80, 30});
    EXPECT_EQ(drawnPixels(0, 0, width, height), 0);
    field->setBackgroundColor(Color4B::WHITE);
    glEnable(GL_SCISSOR_TEST);
    glScissor(0, 0, 1, 1);
    glEnable(GL_DEPTH_TEST);
    glBlendFunc(GL_ONE, GL_ZERO);
    overlay.draw();
    EXPECT_TRUE(glIsEnabled(GL_SCISSOR_TEST) && glIsEnabled(GL_DEPTH_TEST) && !glIsEnabled(GL_BLEND));
    GLint factor = 0;
    glGetIntegerv(GL_BLEND_DST, &factor);
    EXPECT_EQ(factor, GL_ZERO);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_DEPTH_TEST);

    EXPECT_EQ(drawnPixels(100, 50, 80, 30), 80 * 30);
    EXPECT_EQ(drawnPixels(0, 0, width, height), 80 * 30);
    field->removeFromSuperview();
    EXPECT_EQ(drawnPixels(0, 0, width, height), 0);
    EXPECT_EQ(glGetError(), static_cast<GLenum>(GL_NO_ERROR));
}

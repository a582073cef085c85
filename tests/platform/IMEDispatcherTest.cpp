#include "platform/IMEDispatcher.h"

#include <gtest/gtest.h>

#include "platform/IMEDelegate.h"

using namespace engine;

namespace {

/// A text field that takes and gives up the keyboard as it is told.
struct Field : IMEDelegate {
    bool takes = true;
    bool lets = true;
    int attached = 0;
    int detached = 0;
    std::string text;

    bool canAttachWithIME() override { return takes; }
    bool canDetachWithIME() override { return lets; }
    void didAttachWithIME() override { ++attached; }
    void didDetachWithIME() override { ++detached; }
    void insertText(const char* typed, size_t length) override { text.append(typed, length); }
    void deleteBackward() override { text.pop_back(); }
};

void type(const std::string& text) {
    IMEDispatcher::sharedDispatcher()->dispatchInsertText(text.data(), text.size());
}

}  // namespace

TEST(IMEDispatcher, GivesTextToTheAttachedDelegateAlone) {
    Field first;
    Field second;
    type("lost");
    EXPECT_TRUE(first.attachWithIME());
    EXPECT_TRUE(first.attachWithIME());
    EXPECT_EQ(first.attached, 1);
    type("ab");
    IMEDispatcher::sharedDispatcher()->dispatchDeleteBackward();
    EXPECT_TRUE(second.attachWithIME());
    EXPECT_EQ(first.detached, 1);
    type("c");
    EXPECT_EQ(first.text, "a");
    EXPECT_EQ(second.text, "c");
}

TEST(IMEDispatcher, HoldersAndNewcomersMayRefuse) {
    Field holder;
    Field other;
    other.takes = false;
    EXPECT_FALSE(other.attachWithIME());
    ASSERT_TRUE(holder.attachWithIME());
    EXPECT_FALSE(other.attachWithIME());
    EXPECT_TRUE(holder.isAttachedWithIME());
    other.takes = true;
    holder.lets = false;
    EXPECT_FALSE(other.attachWithIME());
    EXPECT_FALSE(holder.detachWithIME());
    EXPECT_TRUE(holder.isAttachedWithIME());
    EXPECT_EQ(holder.detached, 0);
}

TEST(IMEDispatcher, ForgetsADeletedDelegate) {
    {
        Field field;
        ASSERT_TRUE(field.attachWithIME());
    }
    EXPECT_FALSE(IMEDispatcher::sharedDispatcher()->isAnyDelegateAttachedWithIME());
    type("x");
}

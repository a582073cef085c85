#include "platform/TextEditor.h"

#include <gtest/gtest.h>

using namespace engine;
using Direction = TextEditor::Direction;
using Step = TextEditor::Step;

namespace {

/// The text with the selection in brackets, or a bar for the caret.
std::string state(const TextEditor& editor) {
    const std::string text = editor.getString();
    const auto [location, length] = editor.getSelection();
    const size_t begin = editor.getOffset(location), end = editor.getOffset(location + length);
    if (length == 0) return text.substr(0, begin) + "|" + text.substr(begin);
    return text.substr(0, begin) + "[" + text.substr(begin, end - begin) + "]" + text.substr(end);
}

}  // namespace

TEST(TextEditor, TypesAndErasesAtTheCaret) {
    TextEditor editor(false);
    for (const char* typed : {"a", "密", "👋", "\U0001F3FD", "b"}) editor.insert(typed);
    EXPECT_EQ(state(editor), "a密👋🏽b|");
    editor.move(Direction::Back, Step::Character, false);
    EXPECT_TRUE(editor.erase(Direction::Back, Step::Character));
    EXPECT_EQ(state(editor), "a密|b");
    editor.insert("x");
    EXPECT_TRUE(editor.erase(Direction::Forward, Step::Character));
    EXPECT_FALSE(editor.erase(Direction::Forward, Step::Character));
    EXPECT_EQ(state(editor), "a密x|");
}

TEST(TextEditor, MovesAndSelects) {
    TextEditor editor(false);
    editor.setString("one two  three");
    editor.move(Direction::Back, Step::Word, false);
    EXPECT_EQ(state(editor), "one two  |three");
    editor.move(Direction::Back, Step::Word, true);
    EXPECT_EQ(state(editor), "one [two  ]three");
    EXPECT_EQ(editor.getSelectedText(), "two  ");
    editor.move(Direction::Forward, Step::Character, false);
    EXPECT_EQ(state(editor), "one two  |three");
    editor.selectWord(5);
    EXPECT_EQ(state(editor), "one [two]  three");
    editor.insert("2");
    EXPECT_EQ(state(editor), "one 2|  three");
    editor.select(4, 100);
    EXPECT_TRUE(editor.erase(Direction::Back, Step::Character));
    EXPECT_TRUE(editor.erase(Direction::Back, Step::Word));
    EXPECT_EQ(state(editor), "|");
}

TEST(TextEditor, TakesOnlyText) {
    const std::string pasted = "a\r\nb\xFF\x01\x7F\rc\td";
    TextEditor line(false), page(true);
    line.setString(pasted);
    page.setString(pasted);
    EXPECT_EQ(line.getString(), "a b c\td");
    EXPECT_EQ(page.getString(), "a\nb\nc\td");
}

TEST(TextEditor, TheLimitSplitsNoCharacter) {
    const struct {
        const char *text, *expected;
    } cases[] = {{"abcdefgh", "abcde|"},
                 {"密密密密密密", "密密密密密|"},
                 {"abcd👋", "abcd|"},
                 {"abc👋🏽d", "abc|"},
                 {"ab", "ab|"}};
    for (const auto& [text, expected] : cases) {
        TextEditor editor(false);
        editor.setString(text);
        editor.limitTo(5);
        EXPECT_EQ(state(editor), expected);
    }
}

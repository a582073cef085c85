#pragma once

#include <functional>
#include <string>

/// The player's input method, such as one for Chinese, in place of GLFW 3.3.8's own use of it. That one
/// - goes on using what belonged to an input method after this has ended, which crashes, and never finds it again;
/// - reports keys that the input method has taken, so that a backspace in a half-typed syllable also changes the text;
/// - doesn't tell where the text stands, so that the candidates appear in a corner.
/// So GLFW never hears of an input method, and every event is seen here before it gets there.
namespace engine::inputMethod {

/// Where the player edits a text, in the window's own units.
struct Caret {
    /// Who takes the letters. While nobody does, all keys are the game's.
    const void* owner = nullptr;
    int x = 0;
    int y = 0;

    bool operator==(const Caret&) const = default;
};

/// Whom to ask for it, at each key and in `update`.
void follow(std::function<Caret()> findCaret);
/// Also ends what is half composed when it was for another text.
void update();
/// What the event that GLFW reports just now has typed. Null when GLFW's own characters count.
const std::u32string* typedText();

}  // namespace engine::inputMethod

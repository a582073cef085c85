#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace engine {

/// What a text field holds and how typing changes it: a text, a caret and a selection. Knows no fonts, keys or windows.
/// Positions count the characters a player sees and lie between them: 0 is before the first.
class TextEditor {
public:
    struct Range {
        size_t location = 0;
        size_t length = 0;
    };
    enum class Direction { Back, Forward };
    enum class Step { Character, Word };

    /// A text of one line takes blanks in place of line breaks.
    explicit TextEditor(bool multiline) : _multiline(multiline) {}

    std::string getString() const { return join(0, getLength()); }
    /// The caret goes to the end. Ill-formed bytes and control characters are left out, here as in `insert`.
    void setString(const std::string& text);
    size_t getLength() const { return _characters.size(); }

    size_t getCaret() const { return _caret; }
    Range getSelection() const;
    std::string getSelectedText() const;
    /// From where the selection begins to the caret; positions past the end count as the end.
    void select(size_t anchor, size_t caret);
    /// Puts the caret somewhere; `extend` keeps the other end of the selection where it is.
    void moveTo(size_t position, bool extend) { select(extend ? _anchor : position, position); }
    /// Without `extend`, a step by a character from a selection leads to its end on that side.
    void move(Direction direction, Step step, bool extend);
    void selectWord(size_t position);

    /// Puts a text in place of the selection, the caret behind it.
    void insert(const std::string& text);
    /// Removes the selection or, without one, what the step covers; false when that is nothing.
    bool erase(Direction direction, Step step);
    /// Drops the characters at the end that don't fit in so many UTF-16 units.
    void limitTo(size_t units);

    /// The byte of the text at which the character begins, and the reverse.
    size_t getOffset(size_t position) const;
    size_t getPosition(size_t offset) const;

private:
    std::string join(size_t begin, size_t end) const;
    std::string cleaned(const std::string& text) const;
    size_t stepFrom(size_t position, Direction direction, Step step) const;
    bool isBlank(size_t index) const;

    std::vector<std::string> _characters;
    size_t _anchor = 0;
    size_t _caret = 0;
    bool _multiline;
};

}  // namespace engine

#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "math/Vec2.h"

namespace engine::extension {

/// Words or numbers with single spaces between them. What is missing, or is no number, counts as 0.
class Words {
public:
    explicit Words(std::string_view text) : _text(text) {}

    std::string_view text() const { return _text; }
    std::string_view word(size_t index) const;
    /// Empty words too, except at the end.
    std::vector<std::string> all() const;

    int integer(size_t index = 0) const;
    uint8_t byte(size_t index = 0) const { return static_cast<uint8_t>(integer(index)); }
    /// Always finite.
    float real(size_t index = 0) const;
    Vec2 pair(size_t index = 0) const { return {real(index), real(index + 1)}; }

private:
    std::string_view _text;
};

/// Goes through the lines of a set's file, whichever kind of line end they have. What has none is no line. The log
/// tells of each slip with the number of its line.
class AnimText {
public:
    /// The text must outlive it. A position behind the end is the end. The log calls the text by its name, and
    /// says nothing of one that has none.
    explicit AnimText(std::string_view text, size_t position = 0, std::string name = "a text");

    /// The next line without the tabs it begins with; empty when there is none.
    std::string_view peek() const { return _line; }
    /// The number of those tabs.
    size_t indent() const { return _indent; }
    bool atEnd() const { return _rest.empty(); }
    bool hasLine() const { return _length > 0; }
    /// Was a line asked for when there was none?
    bool ranOut() const { return _ranOut; }

    std::string_view readLine();
    /// What follows the first space of the next line; before it stands only a label.
    Words readValue();

    /// Logs a slip in the line that was read last, unless one is known already.
    void report(const std::string& slip) { report(_linesRead, slip); }
    /// One that gives the lines behind it another meaning: of those nothing is said until the next block.
    void reportBreak(const std::string& slip);
    void endBreak() { _isBroken = false; }

private:
    void findLine();
    void report(size_t line, const std::string& slip);

    std::string_view _rest;
    std::string_view _line;
    size_t _indent = 0;
    size_t _length = 0;  // Of the line, with its tabs and its end.
    bool _ranOut = false;

    std::string _name;
    size_t _linesRead = 0;
    size_t _lastReported = 0;  // Counted from 1.
    bool _isBroken = false;
};

}  // namespace engine::extension

#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "files/withSlashes.h"
#include "math/Vec3.h"

namespace engine {

/// Reads the words and numbers of a text, which blanks and line ends separate. Once a read has failed all later ones
/// do, giving 0 or nothing: a reader asks failed() in its loops and at its end. Of all that is wrong with a text, the
/// first is kept for the log.
class CGetInfo {
public:
    /// The text ends at its first zero byte.
    explicit CGetInfo(const std::string& text) : _text(text.c_str()) {}

    std::string word();
    /// The hash of the next word.
    uint32_t keyword();
    float number(const char* expected = "a number");
    /// A number cut towards zero.
    int integer(const char* expected = "a number");
    /// An integer, for those who go on to compute with it.
    float whole() { return static_cast<float>(integer()); }
    Vec3 wholeVector() { return {whole(), whole(), whole()}; }
    /// The rest of the line or, when that is empty, the next line that isn't. At most 255 characters of it are kept.
    std::string line();
    void skipNumbers(int count);

    /// Reads a count and calls `readOne` that often, or until a read fails.
    template <typename Function>
    void counted(Function readOne) {
        for (int left = integer("a count"); left > 0 && !_failed; --left) readOne();
    }

    /// Is nothing but blanks left?
    bool atEnd();
    bool failed() const { return _failed; }

    // --- For a reader that can't use the last word ---
    void fail(std::string_view expected);
    /// Reading goes on.
    void complain(std::string_view expected);
    /// Where only the word's ending is wrong, the right one alone is named.
    void complainOfKeyword(std::span<const std::string_view> known);
    /// Logs the word, its line, and what was expected in its place. Nothing for an empty text, as a missing file gives.
    void logComplaint(const std::string& file, bool mayEndEarly = false) const;

private:
    std::string_view nextWord(const char* expected);
    void failAtEnd(std::string_view expected);
    std::string_view lastWord() const { return std::string_view(_text).substr(_wordStart, _position - _wordStart); }

    std::string _text;
    size_t _wordStart = 0;
    size_t _position = 0;
    bool _failed = false;
    std::string _complaint;
    /// The complaint is that there is no more text.
    bool _endsEarly = false;
};

inline std::string NormalizePath(std::string path) {
    return withSlashes(std::move(path));
}

}  // namespace engine

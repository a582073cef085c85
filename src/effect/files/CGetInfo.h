#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "files/withSlashes.h"
#include "math/Vec3.h"

namespace engine {

/// Reads the words and numbers of a text, which blanks and line ends separate. Once a read has failed all later ones
/// do, giving 0 or nothing: a reader asks failed() in its loops and at its end.
class CGetInfo {
public:
    /// The text ends at its first zero byte.
    explicit CGetInfo(const std::string& text) : _text(text.c_str()) {}

    std::string word();
    /// The hash of the next word.
    uint32_t keyword();
    float number();
    /// A number cut towards zero.
    int integer();
    /// An integer, for those who go on to compute with it.
    float whole() { return static_cast<float>(integer()); }
    Vec3 wholeVector() { return {whole(), whole(), whole()}; }
    /// The rest of the line or, when that is empty, the next line that isn't. At most 255 characters of it are kept.
    std::string line();
    void skipNumbers(int count);

    /// Reads a count and calls `readOne` that often, or until a read fails.
    template <typename Function>
    void counted(Function readOne) {
        for (int left = integer(); left > 0 && !_failed; --left) readOne();
    }

    /// Is nothing but blanks left?
    bool atEnd();
    /// For a reader that finds something it can't use.
    void fail() { _failed = true; }
    bool failed() const { return _failed; }

private:
    std::string_view nextWord();

    std::string _text;
    size_t _position = 0;
    bool _failed = false;
};

inline std::string NormalizePath(std::string path) {
    return withSlashes(std::move(path));
}

}  // namespace engine

#pragma once

#include <cstdio>
#include <set>
#include <string>
#include <string_view>

#include "script/PyOwned.h"

namespace engine {

/// Reads what MarshalWriter wrote, from a text or from where a file stands.
class MarshalReader {
public:
    explicit MarshalReader(std::string_view text) : _text(text) {}
    explicit MarshalReader(std::FILE* file) : _file(file) {}
    /// Gives back to the file what lies behind the value.
    ~MarshalReader();
    MarshalReader(const MarshalReader&) = delete;
    MarshalReader& operator=(const MarshalReader&) = delete;

    /// Empty with a Python error, and without one where no value stands.
    PyOwned read();

private:
    PyOwned readContent();
    PyOwned readSequence(char end, const char* kind);
    PyOwned readDictionary();
    PyOwned readReplaceable();
    PyOwned readTemplate();
    PyOwned readNumber();
    PyOwned readEscaped();
    PyOwned readString();
    std::string readToken();
    PyOwned refuse(const char* kind);

    /// The next character, or EOF.
    int peek();
    /// Steps over this character, if it is the next one.
    bool take(char character);

    /// Of a file, what was needed so far.
    std::string_view _text;
    std::string _buffer;
    std::FILE* _file = nullptr;
    size_t _position = 0;
    int _depth = 0;
    /// Where a "<" turned out to begin a plain string. Without them a broken text of many "<" would be read anew from
    /// each of them, again and again.
    std::set<size_t> _plainStarts;
};

}  // namespace engine

#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Ref.h"

namespace engine {

/// A UTF-8 text that is counted, cut and edited by the characters a player sees: an emoji with its modifiers is one.
class UTF8String : public Ref {
public:
    enum SplitMode { JoinModifiers, EveryCodePoint };
    using Characters = std::vector<std::string>;

    explicit UTF8String(std::string text = {}, int splitMode = JoinModifiers)
        : _text(std::move(text)), _splitMode(splitMode) {}

    /// Lists a text's characters up to the first ill-formed one. Returns where the first character begins: modifiers
    /// that nothing stands before aren't listed.
    static size_t split(std::string_view text, Characters& characters, int splitMode);

    const std::string& getString() const { return _text; }
    void setString(const char* text);
    unsigned getLength() const { return static_cast<unsigned>(getCharList().size()); }
    /// The last character for an index past the end, the empty text when there are none.
    const std::string& getCharAt(unsigned index) const;
    const Characters& getCharList() const;
    /// From start up to end; negative positions count from the end.
    std::string getSubString(int start, int end) const;

    void insertString(std::string_view text, unsigned index);
    void appendString(std::string_view text) { insertString(text, getLength()); }
    void deleteChars(unsigned start, unsigned count);

    std::string toGBK() const;
    bool hasChineseChar(bool flag) const;

private:
    /// Where the character begins in the text.
    size_t offsetOf(size_t index) const;

    std::string _text;
    int _splitMode;
    // Filled on first need.
    mutable Characters _characters;
    mutable size_t _firstOffset = 0;
};

}  // namespace engine

#include "base/StringUTF8.h"

#include "base/log.h"
#include "base/unicode.h"

namespace engine::StringUtils {

void StringUTF8::replace(const std::string& text) {
    _characters.clear();
    if (text.empty()) return;
    const size_t count = utf8StringLength(text);
    if (count == 0) {
        logDebug("Bad utf-8 set string: %s", text.c_str());
        return;
    }
    _characters.reserve(count);
    for (size_t at = 0; at < text.size(); at += _characters.back().size()) {
        _characters.push_back(text.substr(at, utf8SequenceLength(text[at])));
    }
}

std::string StringUTF8::getAsCharSequence() const {
    std::string text;
    for (const std::string& character : _characters) text += character;
    return text;
}

bool StringUTF8::deleteChar(size_t index) {
    if (index >= _characters.size()) return false;
    _characters.erase(_characters.begin() + index);
    return true;
}

bool StringUTF8::insert(size_t index, const StringUTF8& text) {
    if (index > _characters.size()) return false;
    // A copy, since a text may be inserted into itself.
    const std::vector<std::string> characters = text._characters;
    _characters.insert(_characters.begin() + index, characters.begin(), characters.end());
    return true;
}

}  // namespace engine::StringUtils

#pragma once

#include <cstddef>
#include <string>
#include <vector>

namespace engine::StringUtils {

/// A text as a list of its UTF-8 characters, for fields that are edited character by character.
class StringUTF8 {
public:
    StringUTF8() = default;
    explicit StringUTF8(const std::string& text) { replace(text); }

    /// An ill-formed text leaves the list empty.
    void replace(const std::string& text);
    size_t length() const { return _characters.size(); }
    std::string getAsCharSequence() const;

    bool deleteChar(size_t index);
    bool insert(size_t index, const std::string& text) { return insert(index, StringUTF8(text)); }
    bool insert(size_t index, const StringUTF8& text);

private:
    std::vector<std::string> _characters;
};

}  // namespace engine::StringUtils

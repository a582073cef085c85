#include "files/CCIniFile.h"

#include <algorithm>
#include <cstdlib>

#include "base/log.h"
#include "base/utils.h"
#include "files/ICCFile.h"

namespace engine {

bool CCIniFile::OpenFile(const std::string& path) {
    if (path.size() >= MAX_PATH) {
        logError("IniFile::OpenFile:%s exceed MAX_PATH", path.c_str());
        return false;
    }
    return _document.load(path);
}

std::string CCIniFile::GetString(const std::string& section, const std::string& key,
                                 const std::string& otherwise) const {
    const std::string* value = _document.getValue(section, key);
    return value ? *value : otherwise;
}

static const char* readNumber(const char* text, int& value) {
    char* end;
    const long number = std::strtol(text, &end, 10);
    if (end != text) value = static_cast<int>(number);
    return end;
}

static const char* readNumber(const char* text, float& value) {
    const char* end;
    const double number = utils::strtod(text, &end);
    if (end != text) value = static_cast<float>(number);
    return end;
}

template <typename Number>
static int readNumbers(const std::string& text, Number* values, int count) {
    const char* rest = text.c_str();
    for (int found = 0; found < count; ++found) {
        const char* end = readNumber(rest, values[found]);
        if (end == rest) return found;
        rest = *end == ',' ? end + 1 : end;
    }
    return count;
}

template <typename Number>
static int readPair(const std::string& text, Number& first, Number& second) {
    Number values[] = {first, second};
    const int found = readNumbers(text, values, 2);
    first = values[0];
    second = values[1];
    return found;
}

int CCIniFile::GetIntPair(const std::string& section, const std::string& key, int& first, int& second) const {
    return readPair(GetString(section, key, ""), first, second);
}

int CCIniFile::GetFloat(const std::string& section, const std::string& key, float& value) const {
    return readNumbers(GetString(section, key, ""), &value, 1);
}

int CCIniFile::GetFloatPair(const std::string& section, const std::string& key, float& first, float& second) const {
    return readPair(GetString(section, key, ""), first, second);
}

int CCIniFile::GetIntList(const std::string& section, const std::string& key, int otherwise, int* values,
                          int count) const {
    std::fill_n(values, count, otherwise);
    return readNumbers(GetString(section, key, ""), values, count);
}

int CCIniFile::GetFloatList(const std::string& section, const std::string& key, float* values, int count,
                            float otherwise) const {
    std::fill_n(values, count, otherwise);
    return readNumbers(GetString(section, key, ""), values, count);
}

}  // namespace engine

#include "text/BMFontConfiguration.h"

#include <algorithm>
#include <charconv>
#include <climits>
#include <cstdlib>
#include <unordered_map>

#include "base/ByteReader.h"
#include "base/RefPtr.h"
#include "base/log.h"
#include "files/FileUtils.h"

namespace engine {

static std::unordered_map<std::string, RefPtr<BMFontConfiguration>> configurations;

BMFontConfiguration* BMFontConfiguration::load(const std::string& file) {
    const auto known = configurations.find(file);
    if (known != configurations.end()) return known->second;
    const auto configuration = RefPtr<BMFontConfiguration>::adopt(new BMFontConfiguration);
    if (!configuration->read(file)) {
        logError("Can't use the font %s", file.c_str());
        return nullptr;
    }
    configurations.emplace(file, configuration);
    return configuration;
}

void BMFontConfiguration::purgeCachedData() {
    configurations.clear();
}

bool BMFontConfiguration::read(const std::string& file) {
    const Data data = FileUtils::getInstance()->getDataFromFile(file);
    if (data.isNull()) return false;
    const std::string_view content = data.text();
    content.starts_with("BMF") ? readBinary(content, file) : readText(content, file);
    // A negative size means the height of the letters instead of the line's.
    _fontSize = _fontSize ? std::abs(std::max(_fontSize, -INT_MAX)) : _lineHeight;
    return !_characters.empty() && _lineHeight > 0;
}

int BMFontConfiguration::getKerning(char16_t first, char16_t second) const {
    const auto found = _kernings.find(uint32_t{first} << 16 | second);
    return found == _kernings.end() ? 0 : found->second;
}

void BMFontConfiguration::addKerning(uint32_t first, uint32_t second, int amount) {
    _kernings[first << 16 | (second & 0xFFFF)] = amount;
}

// --- Text ---

namespace {

/// Takes the values of a line such as "kerning first=65 second=86 amount=-2", in the order in which they stand.
class LineReader {
public:
    explicit LineReader(std::string_view line) : _rest(line) {}

    /// False once a value was missing.
    bool ok() const { return _ok; }
    template <typename T>
    void read(std::string_view key, T& value) {
        const size_t found = _rest.find(key);
        const size_t start = found == _rest.npos ? found : _rest.find_first_not_of(' ', found + key.size());
        if (start == _rest.npos) {
            _ok = false;
            return;
        }
        _rest.remove_prefix(start);
        if (std::from_chars(_rest.data(), _rest.data() + _rest.size(), value).ec != std::errc()) _ok = false;
    }

private:
    std::string_view _rest;
    bool _ok = true;
};

}  // namespace

static std::string_view quoted(std::string_view line) {
    const size_t start = line.find('"');
    const size_t end = start == line.npos ? start : line.find('"', start + 1);
    return end == line.npos ? std::string_view() : line.substr(start + 1, end - start - 1);
}

void BMFontConfiguration::readText(std::string_view text, const std::string& file) {
    text = text.substr(0, text.find('\0'));
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        LineReader values(line);
        if (line.starts_with("info face")) {
            values.read("size=", _fontSize);
        } else if (line.starts_with("common lineHeight")) {
            values.read("lineHeight=", _lineHeight);
        } else if (line.starts_with("page id")) {
            _atlasName = FileUtils::getInstance()->fullPathFromRelativeFile(std::string(quoted(line)), file);
        } else if (line.starts_with("char ")) {
            Character character;
            values.read("id=", character.id);
            values.read("x=", character.x);
            values.read("y=", character.y);
            values.read("width=", character.width);
            values.read("height=", character.height);
            values.read("xoffset=", character.offsetX);
            values.read("yoffset=", character.offsetY);
            values.read("xadvance=", character.advance);
            if (values.ok()) _characters.push_back(character);
        } else if (line.starts_with("kerning first")) {
            int first = 0, second = 0, amount = 0;
            values.read("first=", first);
            values.read("second=", second);
            values.read("amount=", amount);
            if (values.ok()) addKerning(first, second, amount);
        }
    }
}

// --- Binary ---

void BMFontConfiguration::readBinary(std::string_view bytes, const std::string& file) {
    enum Block : uint8_t { INFO = 1, COMMON, PAGES, CHARACTERS, KERNINGS };
    ByteReader blocks(bytes);
    blocks.skip(4);
    while (blocks.left() > 0) {
        const auto type = blocks.read<uint8_t>();
        ByteReader block(blocks.text(blocks.count<uint32_t>(1)));
        if (type == INFO) {
            _fontSize = block.read<int16_t>();
        } else if (type == COMMON) {
            _lineHeight = block.read<uint16_t>();
        } else if (type == PAGES) {
            const std::string_view names = block.text(block.left());
            _atlasName = FileUtils::getInstance()->fullPathFromRelativeFile(
                std::string(names.substr(0, names.find('\0'))), file);
        } else if (type == CHARACTERS) {
            while (block.left() >= 20) {
                Character& character = _characters.emplace_back();
                character.id = block.read<uint32_t>();
                for (float* value : {&character.x, &character.y, &character.width, &character.height}) {
                    *value = block.read<uint16_t>();
                }
                for (int16_t* value : {&character.offsetX, &character.offsetY, &character.advance}) {
                    *value = block.read<int16_t>();
                }
                block.skip(2);  // The page and the channel.
            }
        } else if (type == KERNINGS) {
            while (block.left() >= 10) {
                const auto first = block.read<uint32_t>();
                const auto second = block.read<uint32_t>();
                addKerning(first, second, block.read<int16_t>());
            }
        }
    }
}

}  // namespace engine

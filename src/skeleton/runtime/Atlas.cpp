#include "skeleton/runtime/Atlas.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "files/trimmed.h"

namespace engine::spine {

Vec2 AtlasRegion::toPage(const Vec2& point) const {
    const float x = point.x - offset.x, y = point.y - (originalSize.height - size.height - offset.y);
    return corner + (rotated ? Vec2(y, size.width - x) : Vec2(x, y));
}

namespace {

/// Takes what stands before the separator, or all, off the text.
std::string_view takeUntil(std::string_view& text, char separator) {
    const std::string_view taken = text.substr(0, text.find(separator));
    text.remove_prefix(std::min(taken.size() + 1, text.size()));
    return trimmed(taken);
}

std::optional<Vec2> readPair(std::string_view value) {
    int numbers[2] = {};
    for (int& number : numbers) {
        const std::string_view word = takeUntil(value, ',');
        if (std::from_chars(word.data(), word.data() + word.size(), number).ec != std::errc()) return std::nullopt;
    }
    return Vec2(static_cast<float>(numbers[0]), static_cast<float>(numbers[1]));
}

/// A region as far as its lines have told.
struct RegionLines {
    std::string_view name;
    size_t page = 0;
    std::optional<Vec2> corner = {}, size = {}, originalSize = {}, offset = {};
    bool rotated = false;

    void take(std::string_view key, std::string_view value) {
        if (key == "xy") corner = readPair(value);
        if (key == "size") size = readPair(value);
        if (key == "orig") originalSize = readPair(value);
        if (key == "offset") offset = readPair(value);
        if (key == "rotate") rotated = value == "true";
    }

    AtlasRegion region() const {
        const Vec2 original = originalSize.value_or(*size);
        return {page, *corner, {size->x, size->y}, {original.x, original.y}, offset.value_or(Vec2()), rotated};
    }
};

bool isNearest(std::string_view filters) {
    return takeUntil(filters, ',') == "Nearest" && trimmed(filters) == "Nearest";
}

}  // namespace

bool Atlas::read(std::string_view text) {
    *this = {};
    std::vector<RegionLines> regions;
    bool pageIsOpen = false;
    while (!text.empty()) {
        std::string_view line = takeUntil(text, '\n');
        if (line.empty()) {
            pageIsOpen = false;
        } else if (!pageIsOpen) {
            _pages.push_back({std::string(line)});
            pageIsOpen = true;
        } else if (line.find(':') == line.npos) {
            regions.push_back({.name = line, .page = _pages.size() - 1});
        } else if (const std::string_view key = takeUntil(line, ':');
                   !regions.empty() && regions.back().page == _pages.size() - 1) {
            regions.back().take(key, trimmed(line));
        } else if (key == "filter") {
            _pages.back().nearest = isNearest(line);
        }
    }
    for (const RegionLines& lines : regions) {
        if (!lines.corner || !lines.size) return false;
        _regions.emplace(lines.name, lines.region());
    }
    return true;
}

const AtlasRegion* Atlas::findRegion(std::string_view name) const {
    const auto found = _regions.find(name);
    return found == _regions.end() ? nullptr : &found->second;
}

}  // namespace engine::spine

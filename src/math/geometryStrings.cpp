#include "math/geometryStrings.h"

#include <optional>

#include "base/utils.h"

namespace engine {

/// The two numbers of "{a,b}", whatever stands around the braces.
static std::optional<Vec2> pairFrom(const std::string& text) {
    const size_t open = text.find('{'), close = text.find('}');
    if (open == text.npos || close == text.npos || close < open) return {};

    const std::string inside = text.substr(open + 1, close - open - 1);
    const size_t comma = inside.find(',');
    if (inside.find('{') != inside.npos || comma == inside.npos || comma != inside.rfind(',')) return {};
    if (comma == 0 || comma + 1 == inside.size()) return {};
    return Vec2(static_cast<float>(utils::atof(inside.substr(0, comma).c_str())),
                static_cast<float>(utils::atof(inside.c_str() + comma + 1)));
}

Vec2 PointFromString(const std::string& text) {
    return pairFrom(text).value_or(Vec2::ZERO);
}

Size SizeFromString(const std::string& text) {
    return pairFrom(text).value_or(Vec2::ZERO);
}

Rect RectFromString(const std::string& text) {
    const size_t open = text.find('{');
    size_t close = text.find('}');
    for (int i = 0; i < 2 && close != text.npos; ++i) close = text.find('}', close + 1);
    if (open == text.npos || close == text.npos || close < open) return Rect::ZERO;

    const std::string inside = text.substr(open + 1, close - open - 1);
    const size_t comma = inside.find(',', inside.find('}'));
    if (comma == inside.npos) return Rect::ZERO;
    const auto origin = pairFrom(inside.substr(0, comma)), size = pairFrom(inside.substr(comma + 1));
    return origin && size ? Rect(*origin, *size) : Rect::ZERO;
}

}  // namespace engine

#include "platform/pango/composedCharacters.h"

#include <pango/pango.h>

#include <algorithm>
#include <vector>

namespace engine {

/// Where each begins, and where the last one ends.
static std::vector<int> boundaries(const std::string& text) {
    std::vector<int> places{0};
    const char* next = text.c_str();
    if (!g_utf8_validate(next, -1, nullptr)) return places;
    std::vector<PangoLogAttr> attributes(g_utf8_strlen(next, -1) + 1);
    pango_get_log_attrs(next, -1, -1, pango_language_get_default(), attributes.data(),
                        static_cast<int>(attributes.size()));
    int units = 0;
    for (size_t i = 1; i < attributes.size(); ++i, next = g_utf8_next_char(next)) {
        units += g_utf8_get_char(next) > 0xFFFF ? 2 : 1;
        if (attributes[i].is_cursor_position) places.push_back(units);
    }
    return places;
}

int composedCharacterCount(const std::string& text, int unitLimit) {
    const std::vector<int> places = boundaries(text);
    return static_cast<int>(std::lower_bound(places.begin(), places.end() - 1, unitLimit) - places.begin());
}

int composedCharacterLength(const std::string& text, int characterLimit) {
    const std::vector<int> places = boundaries(text);
    return places[std::clamp(characterLimit, 0, static_cast<int>(places.size()) - 1)];
}

}  // namespace engine

#include "files/JsonValue.h"

namespace engine {

/// The library's sum of exponents overflows for a number like 0.000000000001e-2147483639, and it then reads far outside
/// its table of powers. Cut off before such an exponent, the text is a broken one like any other.
static std::string_view upToEndlessExponent(std::string_view json) {
    constexpr size_t mostDigits = 8;
    bool inText = false;
    for (size_t i = 1; i <= json.size(); ++i) {
        const char letter = json[i - 1];
        if (letter == '"') {
            inText = !inText;
        } else if (inText) {
            i += letter == '\\';
        } else if ((letter == 'e' || letter == 'E') && json.substr(i).starts_with('-')) {
            const size_t end = std::min(json.find_first_not_of("0123456789", i + 1), json.size());
            if (end - (i + 1) > mostDigits) return json.substr(0, i);
        }
    }
    return json;
}

rapidjson::Document parseJson(std::string_view text) {
    text = upToEndlessExponent(text);
    rapidjson::Document document;
    document.Parse<rapidjson::kParseIterativeFlag>(text.data(), text.size());
    return document;
}

}  // namespace engine

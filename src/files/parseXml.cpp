#include "files/parseXml.h"

#include <string_view>

#include "base/log.h"

namespace engine {

/// The parser calls itself for each level, so a text of opening tags alone would exhaust the stack.
static bool nestsTooDeep(std::string_view text) {
    const int deepest = 1000;
    int depth = 0;
    for (size_t start = text.find('<'); start != std::string_view::npos; start = text.find('<', start + 1)) {
        const size_t end = text.find('>', start);
        if (end == std::string_view::npos) return false;
        const char first = text[start + 1];
        if (first == '/') --depth;
        if (first != '/' && first != '!' && first != '?' && text[end - 1] != '/') ++depth;
        if (depth > deepest) return true;
    }
    return false;
}

bool parseXml(rapidxml::xml_document<>& document, char* text, const std::string& name) {
    if (nestsTooDeep(text)) {
        logError("%s:Parse ERROR: nested too deep\n", name.c_str());
        document.clear();
        return false;
    }
    try {
        document.parse<rapidxml::parse_default>(text);
        return true;
    } catch (const rapidxml::parse_error& error) {
        logError("%s:Parse ERROR: %s\n", name.c_str(), error.what());
        document.clear();
        return false;
    }
}

}  // namespace engine

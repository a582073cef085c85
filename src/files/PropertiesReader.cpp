#include "files/PropertiesReader.h"

#include <algorithm>
#include <cctype>
#include <string>

#include "base/log.h"
#include "files/Properties.h"
#include "files/trimmed.h"

namespace engine {

static constexpr size_t longestLine = 2047;
static constexpr int deepest = 100;

static bool isSpace(char letter) {
    return std::isspace(static_cast<unsigned char>(letter));
}

/// Takes the text before any of the marks away from the front; the mark itself stays.
static std::string_view takeUntil(std::string_view& text, const char* marks) {
    const std::string_view piece = text.substr(0, text.find_first_of(marks));
    text.remove_prefix(piece.size());
    return piece;
}

void PropertiesReader::skipSpace() {
    while (_position < _text.size() && isSpace(_text[_position])) ++_position;
}

bool PropertiesReader::nextLine(std::string_view& line) {
    skipSpace();
    line = _text.substr(_position, longestLine);
    line = line.substr(0, line.find('\n'));
    _position += line.size();
    return !line.empty();
}

void PropertiesReader::read(Properties& block) {
    bool comment = false;
    for (std::string_view line; nextLine(line);) {
        if (comment) {
            const std::string_view text = trimmed(line);
            comment = !text.starts_with("*/") && !text.ends_with("*/");
        } else if (line.starts_with("/*")) {
            comment = true;
        } else if (line.starts_with("//")) {
            continue;
        } else if (!(line.find('=') != line.npos ? readProperty(block, line) : readBlock(block, line))) {
            return;
        }
    }
}

/// Each level takes a piece of the stack, so a text that nests without end is given up.
void PropertiesReader::readInside(Properties& block) {
    if (_depth == deepest) {
        logDebugError("Error parsing properties file: nested too deep.");
        _position = _text.size();
        return;
    }
    ++_depth;
    read(block);
    --_depth;
}

bool PropertiesReader::readProperty(Properties& block, std::string_view line) {
    line.remove_prefix(std::min(line.find_first_not_of('='), line.size()));
    const std::string name(trimmed(takeUntil(line, "=")));
    if (name.empty()) {
        logDebugError("Error parsing properties file: attribute without name.");
        return false;
    }
    if (line.size() < 2) {
        logDebugError("Error parsing properties file: attribute with name ('%s') but no value.", name.c_str());
        return false;
    }
    const std::string value(trimmed(line.substr(1)));
    if (name.size() >= 4 && name.starts_with("${") && name.back() == '}') {
        block.setVariable(name.substr(2, name.size() - 3), value);
    } else {
        block._properties.push_back({name, value});
    }
    return true;
}

/// A line without "=": the head of a block, its end, or a property whose value follows its name.
bool PropertiesReader::readBlock(Properties& block, std::string_view line) {
    std::string_view rest = line;
    const std::string keyword(takeUntil(rest, " \t\r\n{"));
    if (keyword.empty()) {
        logDebugError("Error parsing properties file: failed to determine a valid token for line '%s'.",
                      std::string(line).c_str());
        return false;
    }
    if (keyword.front() == '}') return false;

    auto child = std::unique_ptr<Properties>(new Properties(&block));
    child->_namespace = keyword;
    child->_id = trimmed(takeUntil(rest, ":{"));
    if (rest.starts_with(':')) {
        rest.remove_prefix(1);
        child->_parentId = trimmed(takeUntil(rest, "{"));
    }

    bool isOpen = rest.starts_with('{');
    // "{ }" at the end of the line is the whole block.
    const std::string_view text = trimmed(line);
    const bool isWhole = isOpen && text.find('}') == text.size() - 1;
    if (!isOpen) {
        skipSpace();
        isOpen = _position < _text.size() && _text[_position] == '{';
        if (isOpen) ++_position;
    }
    if (!isOpen) {
        block._properties.push_back({keyword, child->_id});
        return true;
    }
    if (!isWhole) readInside(*child);
    block._namespaces.push_back(std::move(child));
    return true;
}

}  // namespace engine

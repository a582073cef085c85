#include "files/DictMaker.h"

#include <cstdlib>

#include "base/utils.h"
#include "files/SAXParser.h"

namespace engine {

/// The parser drops a text that is all white space, so its first character is given by its number.
static std::string withBlankTextsKept(std::string_view plist) {
    std::string result;
    size_t copied = 0;
    for (size_t end = plist.find('>'); end != std::string_view::npos; end = plist.find('>', end + 1)) {
        const size_t start = end + 1;
        const std::string_view before = plist.substr(0, start);
        if (!before.ends_with("<string>") && !before.ends_with("<key>")) continue;
        const size_t next = plist.find_first_not_of(" \t\n\v\f", start);
        if (next == start || next == std::string_view::npos || !plist.substr(next).starts_with("</")) continue;
        result += before.substr(copied);
        result += "&#" + std::to_string(plist[start]) + ";";
        copied = start + 1;
    }
    return result += plist.substr(copied);
}

Value DictMaker::valueOf(std::string_view plist) {
    DictMaker maker;
    SAXParser(maker).parse(withBlankTextsKept(plist));
    return std::move(maker._root);
}

void DictMaker::startElement(const char* elementName, const char**) {
    const std::string_view name = elementName;
    _text = Text::None;
    if (name == "dict") open(Value::Type::MAP);
    if (name == "array") open(Value::Type::VECTOR);
    if (name == "key") {
        _text = Text::Key;
        _key.clear();
    }
    if (name == "string" || name == "integer" || name == "real") _text = Text::Scalar;
}

void DictMaker::endElement(const char* elementName) {
    const std::string_view name = elementName;
    _text = Text::None;
    if ((name == "dict" || name == "array") && !_open.empty()) _open.pop_back();
    if (name == "true" || name == "false") add(name == "true" ? 1 : 0);
    if (name == "string") add(_scalar);
    if (name == "integer") add(std::atoi(_scalar.c_str()));
    if (name == "real") add(utils::strtod(_scalar.c_str()));
    if (name != "key") _scalar.clear();
}

void DictMaker::textHandler(std::string_view text) {
    if (_text == Text::Key) _key += text;
    if (_text == Text::Scalar) _scalar += text;
}

void DictMaker::open(Value::Type type) {
    Value* container = _open.empty() ? &_root : add({});
    container->reset(type);
    _open.push_back(container);
}

/// Puts the value into the innermost container, if there is one.
Value* DictMaker::add(Value value) {
    if (_open.empty()) return nullptr;
    Value& container = *_open.back();
    if (container.getType() == Value::Type::MAP) return &(container.asValueMap()[_key] = std::move(value));
    return &container.asValueVector().emplace_back(std::move(value));
}

}  // namespace engine

#include "files/DictMaker.h"

#include <cstdlib>

#include "files/SAXParser.h"

namespace engine {

Value DictMaker::valueOf(std::string_view plist) {
    DictMaker maker;
    SAXParser(maker).parse(plist);
    return std::move(maker._root);
}

void DictMaker::startElement(const char* elementName, const char**) {
    const std::string_view name = elementName;
    _text = Text::None;
    if (name == "dict") open(Value::Type::MAP);
    if (name == "array") open(Value::Type::VECTOR);
    if (name == "key") _text = Text::Key;
    if (name == "string" || name == "integer" || name == "real") _text = Text::Scalar;
}

void DictMaker::endElement(const char* elementName) {
    const std::string_view name = elementName;
    _text = Text::None;
    if ((name == "dict" || name == "array") && !_open.empty()) _open.pop_back();
    if (name == "true" || name == "false") add(name == "true" ? 1 : 0);
    if (name == "string") add(_scalar);
    if (name == "integer") add(std::atoi(_scalar.c_str()));
    if (name == "real") add(std::atof(_scalar.c_str()));
    if (name != "key") _scalar.clear();
}

void DictMaker::textHandler(std::string_view text) {
    if (_text == Text::Key) _key = text;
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

#include "base/legacy/__String.h"

#include <cstdarg>
#include <cstdlib>
#include <cstring>

#include "base/StringUtils.h"
#include "base/autoreleased.h"
#include "base/legacy/DataVisitor.h"
#include "base/legacy/__Array.h"
#include "base/utils.h"

namespace engine {

__String* __String::create(const std::string& text) {
    return autoreleased(new __String(text));
}

__String* __String::createWithData(const unsigned char* bytes, size_t length) {
    if (!bytes) return nullptr;
    const auto* text = reinterpret_cast<const char*>(bytes);
    return create(std::string(text, strnlen(text, length)));
}

__String* __String::createWithFormat(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    __String* string = create(StringUtils::formatList(format, arguments));
    va_end(arguments);
    return string;
}

bool __String::initWithFormat(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    _string = StringUtils::formatList(format, arguments);
    va_end(arguments);
    return true;
}

void __String::appendWithFormat(const char* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    _string += StringUtils::formatList(format, arguments);
    va_end(arguments);
}

bool __String::isEqual(const Ref* other) const {
    const auto* string = dynamic_cast<const __String*>(other);
    return string && string->_string == _string;
}

int __String::intValue() const {
    return std::atoi(getCString());
}

double __String::doubleValue() const {
    return utils::atof(getCString());
}

bool __String::boolValue() const {
    return !_string.empty() && _string != "0" && _string != "false";
}

__Array* __String::componentsSeparatedByString(const char* delimiter) const {
    __Array* parts = __Array::create();
    for (size_t start = 0; start < _string.size();) {
        const size_t end = std::min(_string.find_first_of(delimiter, start), _string.size());
        if (end > start) parts->addObject(create(_string.substr(start, end - start)));
        start = end + 1;
    }
    return parts;
}

void __String::acceptVisitor(DataVisitor& visitor) const {
    visitor.visit(*this);
}

}  // namespace engine

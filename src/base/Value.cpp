#include "base/Value.h"

#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "base/utils.h"

namespace engine {

namespace {

template <typename Number>
std::string withDecimals(Number value, int decimals) {
    char text[std::numeric_limits<double>::max_exponent10 + 24];
    const auto end = std::to_chars(text, std::end(text), value, std::chars_format::fixed, decimals).ptr;
    return {text, end};
}

template <typename Number>
bool nearlyEqual(Number a, Number b) {
    return std::abs(a - b) <= std::numeric_limits<float>::epsilon();
}

std::string keyText(const std::string& key) {
    return key;
}
std::string keyText(int key) {
    return std::to_string(key);
}

/// Whether the second map has all entries of the first.
template <typename Map>
bool includes(const Map& all, const Map& part) {
    for (const auto& [key, value] : part) {
        const auto found = all.find(key);
        if (found == all.end() || found->second != value) return false;
    }
    return true;
}

}  // namespace

Value::Value(std::string value) : _content(Owned(std::move(value))) {}
Value::Value(ValueVector value) : _content(Owned(std::move(value))) {}
Value::Value(ValueMap value) : _content(Owned(std::move(value))) {}
Value::Value(ValueMapIntKey value) : _content(Owned(std::move(value))) {}

void Value::reset(Type type) {
    static const Content empty[] = {std::monostate(),
                                    static_cast<unsigned char>(0),
                                    0,
                                    0.0f,
                                    0.0,
                                    false,
                                    Owned<std::string>(),
                                    Owned<ValueVector>(),
                                    Owned<ValueMap>(),
                                    Owned<ValueMapIntKey>()};
    if (type != getType()) _content = Content(empty[static_cast<size_t>(type)]);
}

const std::string* Value::text() const {
    const auto* owned = std::get_if<Owned<std::string>>(&_content);
    return owned ? &**owned : nullptr;
}

template <typename Number>
Number Value::asNumber() const {
    const auto convert = [](const auto& content) -> Number {
        if constexpr (std::is_arithmetic_v<std::decay_t<decltype(content)>>) return static_cast<Number>(content);
        return 0;
    };
    return std::visit(convert, _content);
}

int Value::asInt() const {
    return text() ? std::atoi(text()->c_str()) : asNumber<int>();
}

float Value::asFloat() const {
    return text() ? static_cast<float>(utils::atof(text()->c_str())) : asNumber<float>();
}

double Value::asDouble() const {
    return text() ? utils::atof(text()->c_str()) : asNumber<double>();
}

bool Value::asBool() const {
    return text() ? *text() != "0" && *text() != "false" : asNumber<bool>();
}

std::string Value::asString() const {
    switch (getType()) {
        case Type::BYTE:
            return std::string(1, static_cast<char>(asByte()));
        case Type::INTEGER:
            return std::to_string(asInt());
        case Type::FLOAT:
            return withDecimals(asFloat(), 7);
        case Type::DOUBLE:
            return withDecimals(asDouble(), 16);
        case Type::BOOLEAN:
            return asBool() ? "true" : "false";
        case Type::STRING:
            return *text();
        default:
            return {};
    }
}

template <typename T>
const T& Value::read(const T& otherwise) const {
    const auto* owned = std::get_if<Owned<T>>(&_content);
    return owned ? **owned : otherwise;
}

template <typename T>
T& Value::write() {
    if (!std::holds_alternative<Owned<T>>(_content)) _content = Owned<T>();
    return *std::get<Owned<T>>(_content);
}

const ValueVector& Value::asValueVector() const {
    return read(ValueVectorNull);
}
ValueVector& Value::asValueVector() {
    return write<ValueVector>();
}
const ValueMap& Value::asValueMap() const {
    return read(ValueMapNull);
}
ValueMap& Value::asValueMap() {
    return write<ValueMap>();
}
const ValueMapIntKey& Value::asIntKeyMap() const {
    return read(ValueMapIntKeyNull);
}
ValueMapIntKey& Value::asIntKeyMap() {
    return write<ValueMapIntKey>();
}

bool Value::operator==(const Value& other) const {
    if (this == &other) return true;
    if (getType() != other.getType()) return false;
    switch (getType()) {
        case Type::NONE:
            return true;
        case Type::BYTE:
        case Type::INTEGER:
        case Type::BOOLEAN:
            return asInt() == other.asInt();
        case Type::FLOAT:
            return nearlyEqual(asFloat(), other.asFloat());
        case Type::DOUBLE:
            return nearlyEqual(asDouble(), other.asDouble());
        case Type::STRING:
            return *text() == *other.text();
        case Type::VECTOR:
            return asValueVector() == other.asValueVector();
        case Type::MAP:
            return includes(other.asValueMap(), asValueMap());
        case Type::INT_KEY_MAP:
            return includes(other.asIntKeyMap(), asIntKeyMap());
    }
    return false;
}

std::string Value::getDescription() const {
    std::string text = "\n";
    describe(text, 0);
    return text;
}

void Value::describe(std::string& text, int depth) const {
    const auto startBlock = [&](const char* brace) {
        if (depth > 0) text += '\n';
        text.append(depth, '\t').append(brace);
    };
    const auto addEntry = [&](const std::string& key, const Value& value) {
        text.append(depth + 1, '\t').append(key).append(": ");
        value.describe(text, depth + 1);
    };
    const auto addMap = [&](const auto& map) {
        startBlock("{\n");
        for (const auto& [key, value] : map) addEntry(keyText(key), value);
        text.append(depth, '\t').append("}\n");
    };

    switch (getType()) {
        case Type::VECTOR: {
            startBlock("[\n");
            int index = 0;
            for (const Value& value : asValueVector()) addEntry(std::to_string(index++), value);
            text.append(depth, '\t').append("]\n");
            break;
        }
        case Type::MAP:
            return addMap(asValueMap());
        case Type::INT_KEY_MAP:
            return addMap(asIntKeyMap());
        default:
            text.append(asString()).append("\n");
    }
}

}  // namespace engine

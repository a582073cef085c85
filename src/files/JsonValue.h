#pragma once

#include <rapidjson/document.h>

#include <algorithm>
#include <cfloat>
#include <climits>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

/// A look at a place in a JSON document. What is missing, or of another type than asked for, gives the default.
class JsonValue {
public:
    JsonValue(const rapidjson::Value& value) : _value(&value) {}

    bool exists() const { return !_value->IsNull(); }
    bool isArray() const { return _value->IsArray(); }
    bool isNumber() const { return _value->IsNumber(); }
    bool isBool() const { return _value->IsBool(); }
    /// Also when the member is null.
    bool has(const char* key) const { return _value->IsObject() && _value->HasMember(key); }

    JsonValue operator[](const char* key) const {
        static const rapidjson::Value missing;
        if (!_value->IsObject()) return missing;
        const auto found = _value->FindMember(key);
        return found == _value->MemberEnd() ? missing : found->value;
    }
    std::span<const rapidjson::Value> items() const {
        return isArray() ? std::span(_value->Begin(), _value->Size()) : std::span<const rapidjson::Value>();
    }
    /// In the order of the document.
    std::vector<std::pair<std::string, JsonValue>> members() const {
        std::vector<std::pair<std::string, JsonValue>> members;
        if (!_value->IsObject()) return members;
        for (auto member = _value->MemberBegin(); member != _value->MemberEnd(); ++member) {
            members.emplace_back(JsonValue(member->name).text(), member->value);
        }
        return members;
    }

    float number(float otherwise = 0) const { return static_cast<float>(within(-FLT_MAX, FLT_MAX, otherwise)); }
    double preciseNumber(double otherwise = 0) const { return within(-DBL_MAX, DBL_MAX, otherwise); }
    int integer(int otherwise = 0) const { return static_cast<int>(within(INT_MIN, INT_MAX, otherwise)); }
    bool flag(bool otherwise) const { return integer(otherwise) != 0; }
    std::vector<float> numbers() const {
        std::vector<float> numbers;
        for (const JsonValue item : items()) numbers.push_back(item.number());
        return numbers;
    }
    std::vector<std::string> texts() const {
        std::vector<std::string> texts;
        for (const JsonValue item : items()) {
            if (const auto text = item.textIfAny()) texts.push_back(*text);
        }
        return texts;
    }
    std::optional<std::string> textIfAny() const {
        return _value->IsString() ? std::optional<std::string>(_value->GetString()) : std::nullopt;
    }
    std::string text(std::string_view otherwise = {}) const { return textIfAny().value_or(std::string(otherwise)); }

private:
    double within(double low, double high, double otherwise) const {
        if (_value->IsBool()) return _value->GetBool();
        return _value->IsNumber() ? std::clamp(_value->GetDouble(), low, high) : otherwise;
    }

    const rapidjson::Value* _value;
};

/// A null value for a broken text. It may nest as deep as it likes.
rapidjson::Document parseJson(std::string_view text);

}  // namespace engine

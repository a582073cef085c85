#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

class Value;
using ValueVector = std::vector<Value>;
using ValueMap = std::unordered_map<std::string, Value>;
using ValueMapIntKey = std::unordered_map<int, Value>;

/// One value of any kind that property lists and settings hold: a number, a text, or a container of further values.
/// Copies are deep.
class Value {
public:
    enum class Type { NONE, BYTE, INTEGER, FLOAT, DOUBLE, BOOLEAN, STRING, VECTOR, MAP, INT_KEY_MAP };

    static const Value Null;

    Value() = default;
    Value(unsigned char value) : _content(value) {}
    Value(int value) : _content(value) {}
    Value(float value) : _content(value) {}
    Value(double value) : _content(value) {}
    Value(bool value) : _content(value) {}
    /// Null stands for an empty text.
    Value(const char* value) : Value(std::string(value ? value : "")) {}
    Value(std::string value);
    Value(ValueVector value);
    Value(ValueMap value);
    Value(ValueMapIntKey value);
    Value(const Value& other) = default;
    Value(Value&& other) noexcept : _content(std::exchange(other._content, {})) {}
    ~Value() = default;
    // By value: the other may live inside this one.
    Value& operator=(Value other) noexcept {
        _content = std::move(other._content);
        return *this;
    }

    Type getType() const { return static_cast<Type>(_content.index()); }
    bool isNull() const { return getType() == Type::NONE; }
    /// Becomes an empty value of that type; one that has it already keeps its content.
    void reset(Type type);
    void clear() { _content = {}; }

    // A value that can't be converted gives 0, false or an empty text.
    unsigned char asByte() const { return static_cast<unsigned char>(asInt()); }
    int asInt() const;
    float asFloat() const;
    double asDouble() const;
    /// Every text but "0" and "false" is true.
    bool asBool() const;
    std::string asString() const;

    // A value of another type reads as an empty container, and becomes one when it may be changed.
    const ValueVector& asValueVector() const;
    ValueVector& asValueVector();
    const ValueMap& asValueMap() const;
    ValueMap& asValueMap();
    const ValueMapIntKey& asIntKeyMap() const;
    ValueMapIntKey& asIntKeyMap();

    /// The value as text for people, containers indented over several lines.
    std::string getDescription() const;

    /// Floats and doubles are equal up to rounding. A map equals one that has all its entries, and maybe more.
    bool operator==(const Value& other) const;

private:
    /// An object of its own on the heap, copied with its owner. An assignment changes the object, not its place.
    template <typename T>
    class Owned {
    public:
        Owned() : _object(std::make_unique<T>()) {}
        explicit Owned(T&& object) : _object(std::make_unique<T>(std::move(object))) {}
        Owned(const Owned& other) : _object(std::make_unique<T>(*other)) {}
        Owned(Owned&&) noexcept = default;
        Owned& operator=(Owned&& other) noexcept {
            _object->swap(*other);
            return *this;
        }
        T& operator*() const { return *_object; }

    private:
        std::unique_ptr<T> _object;
    };
    // In the order of Type.
    using Content = std::variant<std::monostate, unsigned char, int, float, double, bool, Owned<std::string>,
                                 Owned<ValueVector>, Owned<ValueMap>, Owned<ValueMapIntKey>>;

    const std::string* text() const;
    template <typename Number>
    Number asNumber() const;
    template <typename T>
    const T& read(const T& otherwise) const;
    template <typename T>
    T& write();
    void describe(std::string& text, int depth) const;

    Content _content;
};

inline const Value Value::Null;
inline const ValueVector ValueVectorNull;
inline const ValueMap ValueMapNull;
inline const ValueMapIntKey ValueMapIntKeyNull;

}  // namespace engine

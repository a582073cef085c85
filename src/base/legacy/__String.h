#pragma once

#include <string>

#include "base/Clonable.h"
#include "base/Ref.h"

namespace engine {

class DataVisitor;
class __Array;

/// A text that is an object.
class __String : public Ref, public Clonable {
public:
    std::string _string;

    __String() = default;
    explicit __String(const char* text) : _string(text) {}
    explicit __String(std::string text) : _string(std::move(text)) {}

    static __String* create(const std::string& text);
    /// Up to the first zero byte; null for null.
    static __String* createWithData(const unsigned char* bytes, size_t length);
    static __String* createWithFormat(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static __String* createWithContentsOfFile(const std::string& fileName);

    bool initWithFormat(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void appendWithFormat(const char* format, ...) __attribute__((format(printf, 2, 3)));
    void append(const std::string& text) { _string += text; }

    const char* getCString() const { return _string.c_str(); }
    size_t length() const { return _string.length(); }
    int compare(const char* text) const { return _string.compare(text); }
    virtual bool isEqual(const Ref* other) const;

    int intValue() const;
    unsigned uintValue() const { return static_cast<unsigned>(intValue()); }
    float floatValue() const { return static_cast<float>(doubleValue()); }
    double doubleValue() const;
    /// False for an empty text, "0" and "false".
    bool boolValue() const;

    /// The parts between any of the delimiter's characters, without empty ones.
    __Array* componentsSeparatedByString(const char* delimiter) const;

    virtual void acceptVisitor(DataVisitor& visitor) const;
    __String* clone() const override { return create(_string); }
};

}  // namespace engine

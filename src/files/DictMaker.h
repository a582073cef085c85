#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Value.h"
#include "files/SAXDelegator.h"

namespace engine {

/// Builds values from an XML property list, as far as its elements make sense.
class DictMaker : public SAXDelegator {
public:
    /// A MAP, a VECTOR, or NONE when there is neither.
    static Value valueOf(std::string_view plist);

    void startElement(const char* name, const char** attributes) override;
    void endElement(const char* name) override;
    void textHandler(std::string_view text) override;

private:
    enum class Text { None, Key, Scalar };

    void open(Value::Type type);
    Value* add(Value value);

    Value _root;
    std::vector<Value*> _open;  // the containers around the current element, the innermost last
    std::string _key;
    std::string _scalar;
    Text _text = Text::None;
};

}  // namespace engine

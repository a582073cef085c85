#pragma once

#include <string_view>

namespace engine {

/// Hears what an XML document consists of, in its order.
class SAXDelegator {
public:
    virtual ~SAXDelegator() = default;
    /// The attributes are name, value, name, value ... and a null at the end.
    virtual void startElement(const char* name, const char** attributes) = 0;
    virtual void endElement(const char* name) = 0;
    virtual void textHandler(std::string_view text) = 0;
};

}  // namespace engine

#pragma once

#include <string>
#include <string_view>

namespace engine {

class SAXDelegator;

/// Reads XML and tells a delegator of each element and text. A malformed document gives no events.
class SAXParser {
public:
    explicit SAXParser(SAXDelegator& delegator) : _delegator(delegator) {}

    /// False when there is no such file or it is empty.
    bool parseFile(const std::string& name, bool alreadyFullPath = false);
    bool parse(std::string_view text);

private:
    SAXDelegator& _delegator;
};

}  // namespace engine

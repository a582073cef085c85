#include "files/parseXml.h"

#include "base/log.h"

namespace engine {

bool parseXml(rapidxml::xml_document<>& document, char* text, const std::string& name) {
    try {
        document.parse<rapidxml::parse_default>(text);
        return true;
    } catch (const rapidxml::parse_error& error) {
        logError("%s:Parse ERROR: %s\n", name.c_str(), error.what());
        document.clear();
        return false;
    }
}

}  // namespace engine

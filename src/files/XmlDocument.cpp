#include "files/XmlDocument.h"

#include <tinyxml2.h>

#include "files/FileUtils.h"

namespace engine {

XmlDocument::XmlDocument() : _tree(std::make_shared<tinyxml2::XMLDocument>()) {}

bool XmlDocument::loadFile(const std::string& path) {
    const Data data = FileUtils::getInstance()->getDataFromFile(path);
    _tree = std::make_shared<tinyxml2::XMLDocument>();
    const std::string_view text = data.text();
    return _tree->Parse(text.data(), text.size()) == tinyxml2::XML_SUCCESS;
}

XmlElement* XmlDocument::firstChildElement(const char* name) const {
    return XmlElement::create(_tree, _tree->FirstChildElement(name));
}

}  // namespace engine

#include "files/XmlElement.h"

#include <tinyxml2.h>

namespace engine {

XmlElement* XmlElement::create(const Tree& tree, const tinyxml2::XMLElement* element) {
    if (!element) return nullptr;
    auto* result = new XmlElement;
    result->setElement(tree, element);
    return result;
}

void XmlElement::setElement(const Tree& tree, const tinyxml2::XMLElement* element) {
    _tree = tree;
    _element = element;
}

XmlElement* XmlElement::firstChildElement(const char* name) const {
    return _element ? create(_tree, _element->FirstChildElement(name)) : nullptr;
}

XmlElement* XmlElement::nextSiblingElement(const char* name) const {
    return _element ? create(_tree, _element->NextSiblingElement(name)) : nullptr;
}

const char* XmlElement::attribute(const char* name) const {
    return _element ? _element->Attribute(name) : nullptr;
}

const char* XmlElement::getText() const {
    return _element ? _element->GetText() : nullptr;
}

}  // namespace engine

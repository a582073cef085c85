#pragma once

#include <rapidxml/rapidxml.hpp>
#include <string>

namespace engine {

/// Parses a zero-terminated text in place, fast; the document's texts lie in it. A malformed text is logged with the
/// name and leaves the document empty.
bool parseXml(rapidxml::xml_document<>& document, char* text, const std::string& name);

/// Empty for an attribute that isn't there.
inline const char* attributeText(const rapidxml::xml_node<>& element, const char* name) {
    const rapidxml::xml_attribute<>* attribute = element.first_attribute(name);
    return attribute ? attribute->value() : "";
}

}  // namespace engine

#pragma once

#include <rapidxml/rapidxml.hpp>
#include <string>

namespace engine {

/// Parses a zero-terminated text in place, fast; the document's texts lie in it. A malformed text is logged with the
/// name and leaves the document empty.
bool parseXml(rapidxml::xml_document<>& document, char* text, const std::string& name);

}  // namespace engine

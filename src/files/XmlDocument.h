#pragma once

#include <string>

#include "files/XmlElement.h"

namespace engine {

/// An XML file as a tree, for scripts. Loading again leaves the elements of the old tree as they are.
class XmlDocument : public Ref {
public:
    XmlDocument();

    /// False for a missing or malformed file; the document is then empty.
    bool loadFile(const std::string& path);
    /// A new element that the caller owns, or null.
    XmlElement* firstChildElement(const char* name) const;

private:
    XmlElement::Tree _tree;
};

}  // namespace engine

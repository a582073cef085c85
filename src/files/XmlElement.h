#pragma once

#include <memory>

#include "base/Ref.h"

namespace tinyxml2 {
class XMLDocument;
class XMLElement;
}  // namespace tinyxml2

namespace engine {

/// One element of an XML document, whose tree it keeps alive. All its texts live as long as the tree.
class XmlElement : public Ref {
public:
    using Tree = std::shared_ptr<tinyxml2::XMLDocument>;

    XmlElement() = default;
    /// An element with one reference, which the caller owns; null for no node.
    static XmlElement* create(const Tree& tree, const tinyxml2::XMLElement* element);

    void setElement(const Tree& tree, const tinyxml2::XMLElement* element);
    const tinyxml2::XMLElement* getElement() const { return _element; }

    // New elements that the caller owns, or null.
    XmlElement* firstChildElement(const char* name) const;
    XmlElement* nextSiblingElement(const char* name) const;

    // Null when there is none.
    const char* attribute(const char* name) const;
    const char* getText() const;

private:
    Tree _tree;
    const tinyxml2::XMLElement* _element = nullptr;
};

}  // namespace engine

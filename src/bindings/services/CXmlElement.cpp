#include "bindings/services/serviceBindings.h"
#include "files/XmlElement.h"

namespace engine {

using Element = RefPtr<XmlElement>;

static constexpr ScriptMethod elementMethods[] = {
    method<"XmlElement", "firstChildElement",
           [](XmlElement& e, const char* name) { return Element::adopt(e.firstChildElement(name)); }>(
        "FirstChildElement(name)"),
    method<"XmlElement", "nextSiblingElement",
           [](XmlElement& e, const char* name) { return Element::adopt(e.nextSiblingElement(name)); }>(
        "NextSiblingElement(name)"),
    method<"XmlElement", "attribute", [](XmlElement& e, const char* name) { return e.attribute(name); }>(
        "Attribute(name)"),
    method<"XmlElement", "getText", [](XmlElement& e) { return e.getText(); }>("GetText"),
};

ScriptType cXmlElement{
    .name = "CXmlElement",
    .wraps = &scriptTypeOf<XmlElement>,
    .methods = elementMethods,
    .creator = plainCreator<XmlElement>,
};

}  // namespace engine

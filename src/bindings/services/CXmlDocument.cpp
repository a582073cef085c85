#include "bindings/services/serviceBindings.h"
#include "files/XmlDocument.h"

namespace engine {

static RefPtr<XmlElement> firstChildElement(XmlDocument& document, const char* name) {
    return RefPtr<XmlElement>::adopt(document.firstChildElement(name));
}

static constexpr ScriptMethod documentMethods[] = {
    method<"XmlDocument", "loadFile", [](XmlDocument& d, const char* path) { return d.loadFile(path); }>(
        "LoadFile(file)"),
    method<"XmlDocument", "firstChildElement", firstChildElement>("FirstChildElement(name)"),
};

ScriptType cXmlDocument{
    .name = "CXmlDocument",
    .wraps = &scriptTypeOf<XmlDocument>,
    .methods = documentMethods,
    .creator = plainCreator<XmlDocument>,
};

}  // namespace engine

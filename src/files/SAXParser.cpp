#include "files/SAXParser.h"

#include <tinyxml2.h>

#include <vector>

#include "files/FileUtils.h"
#include "files/SAXDelegator.h"

namespace engine {

namespace {

class XmlSaxHander : public tinyxml2::XMLVisitor {
public:
    explicit XmlSaxHander(SAXDelegator& delegator) : _delegator(delegator) {}

    bool VisitEnter(const tinyxml2::XMLElement& element, const tinyxml2::XMLAttribute* attribute) override {
        _attributes.clear();
        for (; attribute; attribute = attribute->Next()) {
            _attributes.push_back(attribute->Name());
            _attributes.push_back(attribute->Value());
        }
        _attributes.push_back(nullptr);
        _delegator.startElement(element.Name(), _attributes.data());
        return true;
    }
    bool VisitExit(const tinyxml2::XMLElement& element) override {
        _delegator.endElement(element.Name());
        return true;
    }
    bool Visit(const tinyxml2::XMLText& text) override {
        _delegator.textHandler(text.Value());
        return true;
    }

private:
    SAXDelegator& _delegator;
    std::vector<const char*> _attributes;
};

}  // namespace

bool SAXParser::parseFile(const std::string& name, bool alreadyFullPath) {
    const Data data = FileUtils::getInstance()->getDataFromFile(name, alreadyFullPath);
    return !data.isNull() && parse(data.text());
}

bool SAXParser::parse(std::string_view text) {
    tinyxml2::XMLDocument document;
    document.Parse(text.data(), text.size());
    XmlSaxHander handler(_delegator);
    return document.Accept(&handler);
}

}  // namespace engine

#include "files/UserDefault.h"

#include <tinyxml2.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>

#include "base/base64.h"
#include "base/log.h"
#include "base/utils.h"
#include "files/plainFiles.h"
#include "files/plist.h"
#include "files/replaceFile.h"
#include "platform/Host.h"

namespace engine {

/// The file of the older client, opened at one key.
class OldSettings {
public:
    explicit OldSettings(const std::string& key) {
        const std::string& path = UserDefault::getXMLFilePath();
        if (!UserDefault::isXMLFileExist()) return;
        const tinyxml2::XMLError error = _document.LoadFile(path.c_str());
        const tinyxml2::XMLElement* root = _document.RootElement();
        if (error == tinyxml2::XML_ERROR_EMPTY_DOCUMENT) {
            log("can not read xml file");
        } else if (error != tinyxml2::XML_SUCCESS || !root) {
            log("read root node error");
        } else if (!root->FirstChildElement()) {
            std::remove(path.c_str());
        } else {
            _element = const_cast<tinyxml2::XMLElement*>(root->FirstChildElement(key.c_str()));
        }
    }

    bool hasKey() const { return _element; }
    /// Null for an element without content.
    const char* text() const { return _element->FirstChild() ? _element->FirstChild()->Value() : nullptr; }

    void removeKey() {
        if (!_element) return;
        _document.DeleteNode(_element);
        _element = nullptr;
        tinyxml2::XMLPrinter printer;
        _document.Print(&printer);
        replaceFile(UserDefault::getXMLFilePath(), printer.CStr(), 0600);
    }

private:
    tinyxml2::XMLDocument _document;
    tinyxml2::XMLElement* _element = nullptr;
};

static std::unique_ptr<UserDefault>& instance() {
    static std::unique_ptr<UserDefault> object;
    return object;
}

UserDefault* UserDefault::getInstance() {
    if (!instance()) instance().reset(new UserDefault);
    return instance().get();
}

void UserDefault::destroyInstance() {
    instance().reset();
}

const std::string& UserDefault::getXMLFilePath() {
    static const std::string path = host::cachesFolder() + "UserDefault.xml";
    return path;
}

bool UserDefault::isXMLFileExist() {
    std::error_code error;
    return std::filesystem::is_regular_file(getXMLFilePath(), error);
}

// --- The file ---

static std::string settingsPath() {
    return host::configFolder() + "UserDefault.plist";
}

void UserDefault::load() {
    const Value content = readPlist(readPlainFile(settingsPath()).value_or(""));
    if (content.getType() == Value::Type::MAP) _values = content.asValueMap();
}

bool UserDefault::save() const {
    if (replaceFile(settingsPath(), plistText(_values), 0600)) return true;
    logError("The settings can't be saved: %s", settingsPath().c_str());
    return false;
}

bool UserDefault::store(const std::string& key, Value value) {
    load();  // another window of the game may have set something since
    _values[key] = std::move(value);
    return save();
}

void UserDefault::set(const std::string& key, Value value) {
    if (store(key, std::move(value))) OldSettings(key).removeKey();
}

void UserDefault::deleteValueForKey(const std::string& key) {
    load();
    if (_values.erase(key)) save();
}

const Value* UserDefault::find(const std::string& key, Value (*convert)(const std::string& oldText)) {
    OldSettings old(key);
    if (old.hasKey()) {
        // It leaves the old file only when it is safe in the new one.
        const Value value = old.text() ? convert(old.text()) : Value();
        if (!old.text() || (!value.isNull() && store(key, value))) old.removeKey();
    }
    const auto found = _values.find(key);
    return found == _values.end() ? nullptr : &found->second;
}

// --- Values of each type ---

static Value boolOf(const std::string& text) {
    return text == "true";
}
static Value integerOf(const std::string& text) {
    return std::atoi(text.c_str());
}
static Value realOf(const std::string& text) {
    return utils::strtod(text.c_str());
}
static Value textOf(const std::string& text) {
    return text;
}

static Value dataOf(const std::string& text) {
    return base64Decoded(text).isNull() ? Value() : Value(text);
}

bool UserDefault::getBoolForKey(const std::string& key, bool otherwise) {
    const Value* value = find(key, boolOf);
    return value ? value->asBool() : otherwise;
}
int UserDefault::getIntegerForKey(const std::string& key, int otherwise) {
    const Value* value = find(key, integerOf);
    return value ? value->asInt() : otherwise;
}
float UserDefault::getFloatForKey(const std::string& key, float otherwise) {
    const Value* value = find(key, realOf);
    return value ? value->asFloat() : otherwise;
}
double UserDefault::getDoubleForKey(const std::string& key, double otherwise) {
    const Value* value = find(key, realOf);
    return value ? value->asDouble() : otherwise;
}
std::string UserDefault::getStringForKey(const std::string& key, const std::string& otherwise) {
    const Value* value = find(key, textOf);
    return value ? value->asString() : otherwise;
}
Data UserDefault::getDataForKey(const std::string& key, const Data& otherwise) {
    const Value* value = find(key, dataOf);
    return value ? base64Decoded(value->asString()) : otherwise;
}

void UserDefault::setBoolForKey(const std::string& key, bool value) {
    set(key, value);
}
void UserDefault::setIntegerForKey(const std::string& key, int value) {
    set(key, value);
}
void UserDefault::setFloatForKey(const std::string& key, float value) {
    set(key, value);
}
void UserDefault::setDoubleForKey(const std::string& key, double value) {
    set(key, value);
}
void UserDefault::setStringForKey(const std::string& key, const std::string& value) {
    set(key, value);
}
void UserDefault::setDataForKey(const std::string& key, const Data& value) {
    char* text = nullptr;
    base64Encode(value.getBytes(), value.getSize(), &text);
    set(key, text);
    std::free(text);
}

}  // namespace engine

#include "files/Properties.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "base/log.h"
#include "base/utils.h"
#include "files/FileUtils.h"
#include "files/PropertiesReader.h"
#include "math/Mat4.h"
#include "math/Quaternion.h"
#include "math/Vec2.h"
#include "math/Vec3.h"
#include "math/Vec4.h"

namespace engine {

/// The name inside "${name}"; empty for any other text.
static std::string variableName(const std::string& text) {
    const bool isVariable = text.size() >= 4 && text.compare(0, 2, "${") == 0 && text.back() == '}';
    return isVariable ? text.substr(2, text.size() - 3) : std::string();
}

std::unique_ptr<Properties> Properties::createNonRefCounted(const std::string& url) {
    if (url.empty()) {
        logDebugError("Attempting to create a Properties object from an empty URL!");
        return nullptr;
    }
    const size_t mark = url.rfind('#');
    const Data data = FileUtils::getInstance()->getDataFromFile(url.substr(0, mark));
    auto root = std::unique_ptr<Properties>(new Properties(nullptr));
    PropertiesReader(data.text()).read(*root);
    root->resolveInheritance();
    if (mark == url.npos) return root;

    const Properties* block = root.get();
    for (size_t from = mark + 1; block && from <= url.size();) {
        const size_t end = std::min(url.find('/', from), url.size());
        block = block->findNamespace(url.substr(from, end - from), false, false);
        from = end + 1;
    }
    if (!block) {
        logDebug("Failed to load properties object from url.");
        logDebug("Failed to load properties from url '%s'.", url.c_str());
        return nullptr;
    }
    return block->clone();
}

Properties::Properties(const Properties& source, Properties* parent)
    : _namespace(source._namespace),
      _id(source._id),
      _parentId(source._parentId),
      _properties(source._properties),
      _directoryPath(source._directoryPath),
      _parent(parent) {
    for (Property& property : _properties) {
        if (const char* known = source.getVariable(variableName(property.value))) property.value = known;
    }
    for (const auto& child : source._namespaces) {
        _namespaces.push_back(std::unique_ptr<Properties>(new Properties(*child, this)));
    }
}

std::unique_ptr<Properties> Properties::clone() const {
    return std::unique_ptr<Properties>(new Properties(*this, nullptr));
}

void Properties::resolveInheritance() {
    for (const auto& child : _namespaces) {
        completeFromParent(*child);
        child->resolveInheritance();
    }
}

/// A block's inside must not be replaced while a block in there is being completed.
bool Properties::isInheriting() const {
    return _inheriting ||
           std::any_of(_namespaces.begin(), _namespaces.end(), [](const auto& child) { return child->isInheriting(); });
}

/// Puts what the heir's parent holds, a block found anywhere inside this one, under the heir's own values.
void Properties::completeFromParent(Properties& heir) {
    Properties* parent = heir._parentId.empty() ? nullptr : findNamespace(heir._parentId);
    if (!parent) return;
    if (heir.isInheriting()) {
        logDebugError("Error parsing properties file: '%s' inherits from itself.", heir._id.c_str());
        return;
    }
    heir._inheriting = true;
    completeFromParent(*parent);
    parent->resolveInheritance();
    heir._inheriting = false;

    // Both copies come first: the parent may stand inside the heir.
    const Properties overrides(heir, heir._parent);
    Properties inherited(*parent, nullptr);
    heir._properties = parent->_properties;
    heir._namespaces = std::move(inherited._namespaces);
    for (const auto& child : heir._namespaces) child->_parent = &heir;
    heir.rewind();
    heir.mergeWith(overrides);
}

void Properties::mergeWith(const Properties& overrides) {
    for (const Property& property : overrides._properties) {
        setString(property.name.c_str(), property.value.c_str());
    }
    for (const auto& child : overrides._namespaces) {
        bool merged = false;
        for (const auto& own : _namespaces) {
            if (own->_namespace != child->_namespace || own->_id != child->_id) continue;
            own->mergeWith(*child);
            merged = true;
        }
        if (merged) continue;
        _namespaces.push_back(std::unique_ptr<Properties>(new Properties(*child, this)));
    }
}

Properties* Properties::getNextNamespace() {
    if (_nextNamespace == _namespaces.size()) {
        _nextNamespace = 0;
        return nullptr;
    }
    return _namespaces[_nextNamespace++].get();
}

const char* Properties::getNextProperty() {
    if (_nextProperty == _properties.size()) {
        _nextProperty = 0;
        return nullptr;
    }
    return _properties[_nextProperty++].name.c_str();
}

void Properties::rewind() {
    _nextProperty = 0;
    _nextNamespace = 0;
}

Properties* Properties::findNamespace(const std::string& id, bool byKeyword, bool recurse) const {
    for (const auto& child : _namespaces) {
        if ((byKeyword ? child->_namespace : child->_id) == id) return child.get();
        if (!recurse) continue;
        if (Properties* found = child->findNamespace(id, byKeyword, true)) return found;
    }
    return nullptr;
}

const Properties::Property* Properties::find(const char* name) const {
    if (!name) return _nextProperty ? &_properties[_nextProperty - 1] : nullptr;
    const auto at = std::find_if(_properties.begin(), _properties.end(),
                                 [name](const Property& property) { return property.name == name; });
    return at == _properties.end() ? nullptr : &*at;
}

bool Properties::exists(const char* name) const {
    return name && find(name);
}

const char* Properties::getString(const char* name, const char* defaultValue) const {
    const std::string variable = variableName(name ? name : "");
    if (!variable.empty()) return getVariable(variable, defaultValue);
    const Property* property = find(name);
    if (!property) return defaultValue;
    const std::string inside = variableName(property->value);
    return inside.empty() ? property->value.c_str() : getVariable(inside, defaultValue);
}

bool Properties::setString(const char* name, const char* value) {
    auto* property = const_cast<Property*>(find(name));
    if (!property && !name) return false;
    if (!property) property = &_properties.emplace_back(Property{name, {}});
    property->value = value ? value : "";
    return true;
}

const char* Properties::getVariable(const std::string& name, const char* defaultValue) const {
    for (const Properties* block = this; block; block = block->_parent) {
        for (const Property& variable : block->_variables) {
            if (variable.name == name) return variable.value.c_str();
        }
    }
    return defaultValue;
}

void Properties::setVariable(const std::string& name, const std::string& value) {
    Property* outermost = nullptr;
    for (Properties* block = this; block; block = block->_parent) {
        for (Property& variable : block->_variables) {
            if (variable.name == name) outermost = &variable;
        }
    }
    if (!outermost) outermost = &_variables.emplace_back(Property{name, {}});
    outermost->value = value;
}

static bool isNumber(const char* text) {
    if (*text == '-') ++text;
    if (!std::isdigit(static_cast<unsigned char>(*text))) return false;
    text += std::strspn(text, "0123456789");
    if (*text == '.') ++text;
    return text[std::strspn(text, "0123456789")] == '\0';
}

Properties::Type Properties::getType(const char* name) const {
    const char* value = getString(name);
    if (!value) return NONE;
    switch (std::count(value, value + std::strlen(value), ',')) {
        case 0:
            return isNumber(value) ? NUMBER : STRING;
        case 1:
            return VECTOR2;
        case 2:
            return VECTOR3;
        case 3:
            return VECTOR4;
        case 15:
            return MATRIX;
        default:
            return STRING;
    }
}

bool Properties::getBool(const char* name, bool defaultValue) const {
    const char* value = getString(name);
    return value ? std::strcmp(value, "true") == 0 : defaultValue;
}

static void complain(const char* name, const char* kind) {
    logDebugError("Error attempting to parse property '%s' as %s.", name ? name : "", kind);
}

template <typename Integer>
static Integer readInteger(const char* name, const char* value, const char* format, const char* kind) {
    Integer number = 0;
    if (value && std::sscanf(value, format, &number) != 1) complain(name, kind);
    return number;
}

int Properties::getInt(const char* name) const {
    return readInteger<int>(name, getString(name), "%d", "an integer");
}
float Properties::getFloat(const char* name) const {
    const char* value = getString(name);
    float number = 0;
    if (value && utils::readNumbers(value, {&number, 1}) == 0) complain(name, "a float");
    return number;
}
long Properties::getLong(const char* name) const {
    return readInteger<long>(name, getString(name), "%ld", "a long integer");
}

static bool readAll(const char* text, std::span<float> numbers) {
    return text && utils::readNumbers(text, numbers) == numbers.size();
}

bool Properties::getMat4(const char* name, Mat4* out) const {
    const char* value = getString(name);
    float numbers[16];
    const bool done = readAll(value, numbers);
    if (value && !done) logDebugError("Error attempting to parse property '%s' as a matrix.", name ? name : "");
    if (!out) return done;
    out->setIdentity();
    if (done) std::copy(std::begin(numbers), std::end(numbers), out->m);
    return done;
}

template <size_t count, typename Vector>
static bool parseVector(const char* text, Vector* out, const char* kind) {
    float numbers[count];
    const bool done = readAll(text, numbers);
    if (text && !done) logDebug("Error attempting to parse property as %s: %s", kind, text);
    if (out) *out = done ? Vector(numbers) : Vector();
    return done;
}

bool Properties::parseVec2(const char* text, Vec2* out) {
    return parseVector<2>(text, out, "a two-dimensional vector");
}
bool Properties::parseVec3(const char* text, Vec3* out) {
    return parseVector<3>(text, out, "a three-dimensional vector");
}
bool Properties::parseVec4(const char* text, Vec4* out) {
    return parseVector<4>(text, out, "a four-dimensional vector");
}

bool Properties::parseAxisAngle(const char* text, Quaternion* out) {
    Vec4 turn;
    const bool done = parseVector<4>(text, &turn, "an axis-angle rotation");
    if (!out) return done;
    out->setIdentity();
    if (done) out->set(Vec3(turn.x, turn.y, turn.z), turn.w * 0.017453292f);
    return done;
}

template <size_t length, typename Vector>
static bool parseColorText(const char* text, Vector* out, const char* kind) {
    if (out) *out = Vector();
    if (!text) return false;
    if (std::strlen(text) != length || text[0] != '#') {
        logDebug("Error attempting to parse property as an %s color (not specified as a color string): %s", kind, text);
        return false;
    }
    unsigned color = 0;
    if (std::sscanf(text + 1, "%x", &color) != 1) {
        logDebug("Error attempting to parse property as an %s color: %s", kind, text);
        return false;
    }
    if (out) *out = Vector::fromColor(color);
    return true;
}

bool Properties::parseColor(const char* text, Vec3* out) {
    return parseColorText<7>(text, out, "RGB");
}
bool Properties::parseColor(const char* text, Vec4* out) {
    return parseColorText<9>(text, out, "RGBA");
}

bool Properties::getPath(const char* name, std::string* path) const {
    const char* value = getString(name);
    if (!value) return false;
    std::string found = value;
    bool exists = FileUtils::getInstance()->isFileExist(found);
    for (const Properties* block = this; block && !exists; block = block->_parent) {
        if (block->_directoryPath.empty()) continue;
        found = block->_directoryPath + value;
        exists = FileUtils::getInstance()->isFileExist(found);
    }
    if (exists && path) *path = found;
    return exists;
}

}  // namespace engine

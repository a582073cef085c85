#include "map/tmx/TMXObjectGroup.h"

#include "base/valueOf.h"

namespace engine {

Value TMXObjectGroup::getProperty(const std::string& name) const {
    return valueOf(_properties, name);
}

ValueMap TMXObjectGroup::getObject(const std::string& name) const {
    for (const Value& object : _objects) {
        if (valueOf(object.asValueMap(), "name").asString() == name) return object.asValueMap();
    }
    return {};
}

}  // namespace engine

#include "map/tmx/TMXObjectGroup.h"
#include "script/ScriptType.h"

namespace engine {

/// All but numbers become text, which is empty for a list of points.
static PyObject* flatValue(const Value& value) {
    if (value.getType() == Value::Type::INTEGER || value.getType() == Value::Type::BOOLEAN) {
        return toScript(value.asInt());
    }
    return value.getType() == Value::Type::FLOAT ? toScript(value.asFloat()) : toScript(value.asString());
}

static PyObject* dictionaryOf(const ValueMap& object) {
    PyOwned dictionary(PyDict_New());
    for (const auto& [key, value] : object) {
        const PyOwned item(flatValue(value));
        if (!dictionary || !item || PyDict_SetItemString(dictionary.get(), key.c_str(), item.get()) < 0) return nullptr;
    }
    return dictionary.take();
}

static PyObject* getObjectAtIndex(TMXObjectGroup& group, int index) {
    const ValueVector& objects = group.getObjects();
    return dictionaryOf(index >= 0 && index < std::ssize(objects) ? objects[index].asValueMap() : ValueMapNull);
}

static constexpr ScriptMethod objectGroupMethods[] = {
    method<"TMXObjectGroup", "GetObjectsNum", [](TMXObjectGroup& g) { return g.getObjects().size(); }>("GetObjectsNum"),
    method<"TMXObjectGroup", "GetObjectAtIndex", getObjectAtIndex>("GetObjectAtIndex"),
    method<"TMXObjectGroup", "GetObjectByName",
           [](TMXObjectGroup& g, const char* name) { return dictionaryOf(g.getObject(name)); }>("GetObjectByName"),
};

ScriptType cTMXObjectGroup{
    .name = "CTMXObjectGroup",
    .wraps = &scriptTypeOf<TMXObjectGroup>,
    .methods = objectGroupMethods,
    .creator = creator<[] { return (new TMXObjectGroup)->autorelease(); }>(),
};

}  // namespace engine

#include "base/valueOf.h"
#include "map/tmx/TMXObjectGroup.h"
#include "script/ScriptType.h"

namespace engine {

/// The corners of a polygon or a line.
static std::vector<std::tuple<int, int>> pointsOf(const Value& value) {
    std::vector<std::tuple<int, int>> points;
    for (const Value& point : value.asValueVector()) {
        const ValueMap& axes = point.asValueMap();
        points.emplace_back(valueOf(axes, "x").asInt(), valueOf(axes, "y").asInt());
    }
    return points;
}

static PyObject* itemOf(const Value& value) {
    switch (value.getType()) {
        case Value::Type::INTEGER:
        case Value::Type::BOOLEAN:
            return toScript(value.asInt());
        case Value::Type::FLOAT:
            return toScript(value.asFloat());
        case Value::Type::VECTOR:
            return toScript(pointsOf(value));
        default:
            return toScript(value.asString());
    }
}

static PyObject* dictionaryOf(const ValueMap& object) {
    PyOwned dictionary(PyDict_New());
    for (const auto& [key, value] : object) {
        const PyOwned item(itemOf(value));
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
    method<"TMXObjectGroup", "GetObjectAtIndex", getObjectAtIndex>("GetObjectAtIndex(index)"),
    method<"TMXObjectGroup", "GetObjectByName",
           [](TMXObjectGroup& g, const char* name) { return dictionaryOf(g.getObject(name)); }>(
        "GetObjectByName(name)"),
};

ScriptType cTMXObjectGroup{
    .name = "CTMXObjectGroup",
    .wraps = &scriptTypeOf<TMXObjectGroup>,
    .methods = objectGroupMethods,
    .creator = creator<[] { return (new TMXObjectGroup)->autorelease(); }>(),
};

}  // namespace engine

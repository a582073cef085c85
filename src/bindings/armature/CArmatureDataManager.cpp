#include "armature/data/ArmatureDataManager.h"
#include "script/ScriptType.h"

namespace engine {

using Manager = armature::ArmatureDataManager;

static constexpr ScriptMethod methods[] = {
    function<[] { return Manager::getInstance(); }>("GetInstance"),
    function<[] { Manager::destroyInstance(); }>("Destroy"),
    method<"ArmatureDataManager", "AddArmatureFileInfo",
           [](Manager& manager, const char* path) { manager.addArmatureFileInfo(path); }>("AddArmatureFileInfo"),
    method<"ArmatureDataManager", "AddArmatureFileInfoAsync",
           [](Manager& manager, const char* path, PyObject* callback, int argument) {
               manager.addArmatureFileInfoAsync(path, callback, argument);
           }>("AddArmatureFileInfoAsync"),
    method<"ArmatureDataManager", "AddArmatureXmlFileInfo",
           [](Manager& manager, const char* image, const char* plist, const char* path) {
               manager.addArmatureFileInfo(image, plist, path);
           }>("AddArmatureXmlFileInfo"),
    method<"ArmatureDataManager", "RemoveArmatureFileInfo",
           [](Manager& manager, const char* path) { manager.removeArmatureFileInfo(path); }>("RemoveArmatureFileInfo"),
};

extern ScriptType cArmatureDataManager;
ScriptType cArmatureDataManager{
    .name = "CArmatureDataManager",
    .wraps = &scriptTypeOf<Manager>,
    .methods = methods,
};

}  // namespace engine

#include "armature/data/ArmatureDataManager.h"
#include "script/ScriptType.h"

namespace engine {

using armature::ArmatureDataManager;

static constexpr ScriptMethod armatureDataMethods[] = {
    function<[] { return ArmatureDataManager::getInstance(); }>("GetInstance"),
    function<[] { ArmatureDataManager::destroyInstance(); }>("Destroy"),
    method<"ArmatureDataManager", "AddArmatureFileInfo",
           [](ArmatureDataManager& manager, const char* path) { manager.addArmatureFileInfo(path); }>(
        "AddArmatureFileInfo(file)"),
    method<"ArmatureDataManager", "AddArmatureFileInfoAsync",
           [](ArmatureDataManager& manager, const char* path, PyObject* callback, int argument) {
               manager.addArmatureFileInfoAsync(path, callback, argument);
           }>("AddArmatureFileInfoAsync(file, callback, argument)"),
    method<"ArmatureDataManager", "AddArmatureXmlFileInfo",
           [](ArmatureDataManager& manager, const char* image, const char* plist, const char* path) {
               manager.addArmatureFileInfo(image, plist, path);
           }>("AddArmatureXmlFileInfo(image, plist, file)"),
    method<"ArmatureDataManager", "RemoveArmatureFileInfo",
           [](ArmatureDataManager& manager, const char* path) { manager.removeArmatureFileInfo(path); }>(
        "RemoveArmatureFileInfo(file)"),
};

extern ScriptType cArmatureDataManager;
ScriptType cArmatureDataManager{
    .name = "CArmatureDataManager",
    .wraps = &scriptTypeOf<ArmatureDataManager>,
    .methods = armatureDataMethods,
};

}  // namespace engine

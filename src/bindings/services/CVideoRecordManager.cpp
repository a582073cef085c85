#include "bindings/services/serviceBindings.h"
#include "services/devices/VideoRecordManager.h"

namespace engine {

static constexpr ScriptMethod recordMethods[] = {
    idleMethod<"VideoRecordManager", "SetCallback", PyObject*>(),
    idleMethod<"VideoRecordManager", "startRecord", const char*>("StartRecord"),
    idleMethod<"VideoRecordManager", "stopRecord">("StopRecord"),
    idleMethod<"VideoRecordManager", "setRecordViewRect", float, float, float, float>("SetRecordViewRect"),
    idleMethod<"VideoRecordManager", "SetVideoFrameSize", int, int>(),
};

ScriptType cVideoRecordManager{
    .name = "CVideoRecordManager",
    .wraps = &scriptTypeOf<VideoRecordManager>,
    .methods = recordMethods,
    .creator = plainCreator<VideoRecordManager>,
};

}  // namespace engine

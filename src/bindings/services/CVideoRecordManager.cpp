#include "bindings/services/serviceBindings.h"
#include "services/devices/VideoRecordManager.h"

namespace engine {

static constexpr ScriptMethod recordMethods[] = {
    idleMethod<"VideoRecordManager", "SetCallback(callback)", PyObject*>(),
    idleMethod<"VideoRecordManager", "startRecord", const char*>("StartRecord(file)"),
    idleMethod<"VideoRecordManager", "stopRecord">("StopRecord"),
    idleMethod<"VideoRecordManager", "setRecordViewRect", float, float, float, float>(
        "SetRecordViewRect(x, y, width, height)"),
    idleMethod<"VideoRecordManager", "SetVideoFrameSize(width, height)", int, int>(),
};

ScriptType cVideoRecordManager{
    .name = "CVideoRecordManager",
    .wraps = &scriptTypeOf<VideoRecordManager>,
    .methods = recordMethods,
    .creator = plainCreator<VideoRecordManager>,
};

}  // namespace engine

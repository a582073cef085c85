#include "bindings/services/serviceBindings.h"
#include "services/devices/VideoManager.h"

namespace engine {

static void setVideoCallback(VideoManager& manager, PyObject* started, PyObject* finished) {
    manager.setCallback(ScriptCallback(started), ScriptCallback(finished));
}

static void playMovie(VideoManager& manager, const char*) {
    manager.playMovie();
}

static constexpr ScriptMethod videoMethods[] = {
    method<"VideoManager", "SetCallback", setVideoCallback>("SetCallback"),
    idleMethod<"VideoManager", "SetOnTouchCallback", PyObject*>(),
    method<"VideoManager", "playMovieWithFile", playMovie>("PlayMovieWithFile"),
    method<"VideoManager", "playMovieWithURL", playMovie>("PlayMovieWithURL"),
    idleMethod<"VideoManager", "cancelPlaying">("CancelPlaying"),
    idleMethod<"VideoManager", "CloseVideo">(),
    idleMethod<"VideoManager", "setAnimSkipBtn", const char*, float, float>("SetAnimSkipBtn"),
    idleMethod<"VideoManager", "SetViewRect", float, float, float, float>(),
    idleMethod<"VideoManager", "OpenIOSMoviePlayerView", const char*, Opt<bool>>("OpenIOSMoviePlayerView", "isNetURL"),
    idleMethod<"VideoManager", "SetSoundPlayableInMuteMode", bool>(),
    idleMethod<"VideoManager", "SetAutoClose", bool>(),
    idleMethod<"VideoManager", "OpenSysMoviePlayerView", const char*, Opt<bool>>("OpenSysMoviePlayerView", "isNetURL"),
};

ScriptType cVideoManager{
    .name = "CVideoManager",
    .wraps = &scriptTypeOf<VideoManager>,
    .methods = videoMethods,
    .creator = plainCreator<VideoManager>,
};

}  // namespace engine

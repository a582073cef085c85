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
    method<"VideoManager", "SetCallback", setVideoCallback>("SetCallback(started, finished)"),
    idleMethod<"VideoManager", "SetOnTouchCallback(callback)", PyObject*>(),
    method<"VideoManager", "playMovieWithFile", playMovie>("PlayMovieWithFile(file)"),
    method<"VideoManager", "playMovieWithURL", playMovie>("PlayMovieWithURL(url)"),
    idleMethod<"VideoManager", "cancelPlaying">("CancelPlaying"),
    idleMethod<"VideoManager", "CloseVideo">(),
    idleMethod<"VideoManager", "setAnimSkipBtn", const char*, float, float>("SetAnimSkipBtn(file, x, y)"),
    idleMethod<"VideoManager", "SetViewRect(x, y, width, height)", float, float, float, float>(),
    idleMethod<"VideoManager", "OpenIOSMoviePlayerView", const char*, Opt<bool>>("OpenIOSMoviePlayerView(file)",
                                                                                 "isNetURL"),
    idleMethod<"VideoManager", "SetSoundPlayableInMuteMode(enabled)", bool>(),
    idleMethod<"VideoManager", "SetAutoClose(enabled)", bool>(),
    idleMethod<"VideoManager", "OpenSysMoviePlayerView", const char*, Opt<bool>>("OpenSysMoviePlayerView(file)",
                                                                                 "isNetURL"),
};

ScriptType cVideoManager{
    .name = "CVideoManager",
    .wraps = &scriptTypeOf<VideoManager>,
    .methods = videoMethods,
    .creator = plainCreator<VideoManager>,
};

}  // namespace engine

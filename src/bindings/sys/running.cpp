#include <cstdlib>

#include "base/Configuration.h"
#include "base/log.h"
#include "bindings/sys/sysFunctions.h"
#include "network/link/CNetClient.h"
#include "platform/ApplicationProtocol.h"
#include "scene/Director.h"
#include "script/interpreter.h"
#include "services/game/gameCenter.h"

// The game's own running: restarts, frames, and what a developer looks at.

namespace engine {

static void restartGame(Opt<bool, false>, Opt<bool, false>, Opt<float, 1.0f>) {
    ReleaseMainLoop();
    GameCenterReset();
    gameDirector().pause();
    ApplicationProtocol::getInstance()->requestRestart();
}

static void testCrash(Opt<bool, false>) {
    log("ready to test crash");
    std::abort();
}

static constexpr ScriptMethod runningMethods[] = {
    function<restartGame>("RestartGame", "reCopyRes", "killProcess", "delayTime"),
    function<[](float seconds) { gameDirector().setExtraDeltaTime(seconds); }>("SetCustomAddDeltaTime(seconds)")
        .about("Added to the time of the next frame alone."),
    function<CNetClient::setCommandsPerCall>("SetProcessSvrCmdNumPerFrame(count)"),
    function<[](bool on) { Configuration::getInstance()->setDebugDrawEnabled(on); }>("EnableDebugDraw(enabled)"),
    function<testCrash>("TestEngineCrash", "forAndroidJava"),
};

std::span<const ScriptMethod> runningFunctions() {
    return runningMethods;
}

}  // namespace engine

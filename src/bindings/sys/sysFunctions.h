#pragma once

#include <span>

#include "script/ScriptMethod.h"

// The 230 functions of the module "C_sys", through which scripts reach the machine, the files and the player's device.
// Each family is a table at the end of a file of its own.

namespace engine {

class Director;
class GLView;

std::span<const ScriptMethod> systemFunctions();
std::span<const ScriptMethod> textFunctions();
std::span<const ScriptMethod> fontFunctions();
std::span<const ScriptMethod> archiveFunctions();
std::span<const ScriptMethod> downloadFunctions();
std::span<const ScriptMethod> networkFunctions();
std::span<const ScriptMethod> runningFunctions();
std::span<const ScriptMethod> windowFunctions();
std::span<const ScriptMethod> pictureFunctions();
std::span<const ScriptMethod> qrCodeFunctions();
std::span<const ScriptMethod> drawStateFunctions();
std::span<const ScriptMethod> sharedMemoryFunctions();
std::span<const ScriptMethod> deviceFunctions();
std::span<const ScriptMethod> playerServiceFunctions();
std::span<const ScriptMethod> notOnDesktopFunctions();

/// A script's thread waits here while the scene is drawn, as it does for a node.
Director& gameDirector();
/// Likewise. Raises an error in the script once the window is gone, as it is for what runs at the very end of a game.
GLView& gameWindow();

/// Calls what a script gave as a callback, once and now; anything that can't be called is passed over. The format and
/// the values are those of ScriptCallback::call.
template <typename... Values>
void answerNow(PyObject* callback, const char* format, Values... values) {
    if (callback) ScriptCallback::keeping(callback).call(format, values...);
}

}  // namespace engine

#pragma once

#include <cstdint>

#include "base/Ref.h"

// The life of the interpreter and of the game's scripts. Main thread only.

namespace engine {

/// Starts the interpreter and makes the engine's modules. Bit 0 of `typeGroups` adds the optional script types. The
/// main thread holds the interpreter afterwards.
void StartPython(int typeGroups);
/// Loads the scripts, calls their "Start", and gives the interpreter back.
void LaunchScripts();
/// Calls the scripts' "Loop" with the running script time in seconds; when it answers non-zero the game ends.
void CallMainLoop(double total);
/// No "Loop" is called from now on until the scripts are loaded again.
void ReleaseMainLoop();
/// Unloads every script module and loads the scripts again in the same interpreter.
void RestartScripts();
/// Forgets what is held of the scripts. The interpreter lives until the process ends, and the main thread keeps it:
/// threads of the scripts stand still while the program takes itself apart.
void StopPython();

/// The module "C_object", to which other rooms add their types.
PyObject* GetObjectModule();
/// Milliseconds since 1970.
int64_t GetTimeOfDayMs();

}  // namespace engine

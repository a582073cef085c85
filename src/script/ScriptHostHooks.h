#pragma once

namespace engine {

/// What the script host needs of the rooms that build on it; bindings/ fills it.
struct ScriptHostHooks {
    /// Makes the modules that scripts import.
    void (*makeModules)(int typeGroups);
    /// The scripts' "Loop" asked for the end.
    void (*endGame)();
    // At a restart, between two lives of the scripts.
    void (*tearDown)();
    void (*buildUp)();
};
extern const ScriptHostHooks scriptHostHooks;

}  // namespace engine

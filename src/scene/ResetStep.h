#pragma once

namespace engine {

/// What goes when a game ends or starts over, in this order.
enum class ResetStep {
    CAPTURES,   ///< pictures that were still to be drawn
    SCENES,     ///< all of them leave
    TIMERS,     ///< timers and actions
    EVENTS,     ///< who listens to events
    SCRIPTS,    ///< whatever else may call scripts; from here on nothing does
    WORKERS,    ///< they finish what they have begun
    SOUND,      ///< and voice
    RESOURCES,  ///< models, effects, fonts and the like
    CACHES,     ///< sprite frames and all that resources were made from
    TEXTURES,   ///< with programs and files
    PLUGINS,    ///< last, since all may ask them
};

}  // namespace engine

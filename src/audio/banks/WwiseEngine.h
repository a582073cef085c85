#pragma once

#include <chrono>
#include <memory>
#include <string>

#include "audio/banks/BankPlayer.h"
#include "base/Ref.h"

namespace engine {

/// Owns the life of the bank player. Nothing of it exists until a script asks for the engine; from then on it outlasts
/// the restarts of the scripts, with its banks and what they play.
class WwiseEngine : public Ref {
public:
    /// Makes it, and initialises it unless it is. It is given whether or not that succeeds.
    static WwiseEngine* getInstance();
    static bool hasInstance();
    /// Whoever else may hold it.
    static void destroyInstance();
    /// Null unless there is one and it is initialised.
    static WwiseEngine* running();

    // The application's two calls; without an engine they do nothing.
    static void onFrame();
    static void onShutdown();

    /// Switches on the lines that tell of success and of timings.
    static inline unsigned debugMode = 0;
    /// For the next initialisation, which refuses 0. The player takes its memory as it needs it.
    static inline unsigned maxPoolCount = 50;

    /// Makes heard what the calls since the last time have changed.
    void render();

    // These give -1 while it isn't initialised.
    int addBasePath(const std::string& path);
    int setCurrentLanguage(const std::string& language);
    /// Gives the bank's ID.
    int setInitBnk(const std::string& name);

    // Of a running engine.
    const wwise::BankFiles& files() const { return *_files; }
    wwise::BankLibrary& library() const { return *_library; }
    wwise::BankPlayer& player() const { return *_player; }

private:
    using Clock = std::chrono::steady_clock;

    WwiseEngine() = default;
    ~WwiseEngine() override { termWwise(); }

    bool init();
    /// The text of what failed, or an empty one.
    std::string initWwise();
    void termWwise();
    void followDevice();
    bool isInitialised() const { return _player != nullptr; }

    std::unique_ptr<wwise::BankFiles> _files;
    std::unique_ptr<wwise::BankLibrary> _library;
    std::unique_ptr<wwise::BankPlayer> _player;
    Clock::time_point _lastRender;
    bool _isShutDown = false;
};

}  // namespace engine

#pragma once

#include <array>
#include <memory>
#include <set>

#include "base/AsyncTaskPool.h"
#include "script/ScriptCallback.h"
#include "services/game/GameService.h"

namespace engine {

/// Takes the scripts' requests to the game service and its answers back, never before the request has returned. Each
/// kind of request has one callback: the newest, which hears the next answer of that kind and is then let go.
/// For the main thread; it must outlive the answers on their way.
class GameCenterManager {
public:
    explicit GameCenterManager(std::unique_ptr<GameService> service) : _service(std::move(service)) {}

    /// Drops the callbacks, and the answers to all requests so far. The requests themselves are still carried out.
    void resetManager();
    /// Waits until they are.
    void finishRequests();

    /// A process has one try.
    void authenticateLocalUser(bool canLogin, PyObject* callback);
    bool isAuthenticated() const { return _localPlayer.has_value(); }
    /// Only while one is signed in.
    const GamePlayer& getLocalPlayer() const { return *_localPlayer; }
    /// This callback stays.
    void registerForAuthenticationNotification(PyObject* callback);

    void reportScore(int score, const std::string& category, PyObject* callback);
    /// `playerScope` 1 is the friends; `timeScope` 0 is today, 1 the week.
    void retrieveTopRankPlayerScores(int playerScope, int timeScope, const std::string& category, int rangeMin,
                                     int rangeMax, PyObject* callback);

    void submitAchievement(const std::string& id, double percent, bool showBanner, PyObject* callback);
    void resetAchievements();
    void loadAchievements(PyObject* callback);
    void loadAchievementDescriptions(PyObject* callback);

    void retrieveFriends(PyObject* callback);
    void loadPlayerData(const std::vector<std::string>& ids, PyObject* callback);
    /// Of a player that the last loadPlayerData brought.
    void loadPlayerImage(const std::string& id, PyObject* callback, const std::string& savePath);

private:
    enum Kind {
        SIGN_IN,
        SIGN_IN_CHANGE,
        SCORE,
        RANKING,
        ACHIEVEMENT,
        ACHIEVEMENTS,
        DESCRIPTIONS,
        FRIENDS,
        PLAYERS,
        PHOTO,
        KIND_COUNT
    };

    void keep(Kind kind, PyObject* callback) { _callbacks[kind] = ScriptCallback::keeping(callback); }
    ScriptCallback take(Kind kind) { return std::move(_callbacks[kind]); }
    /// Runs the step with the next of the main thread's queue, unless a reset comes first.
    void later(std::function<void()> step);
    /// `request` runs on the worker; `answered` gets its result as `later` would.
    template <typename Request, typename Answered>
    void ask(Request request, Answered answered);
    template <typename Item>
    void tellList(Kind kind, const ServiceAnswer<std::vector<Item>>& answer, const char* success);
    void refuseUnauthenticated(Kind kind);
    void tellSignIn(const char* source, bool success, const std::string& message);
    void onSignInAnswer(const ServiceAnswer<GamePlayer>& answer, bool isAwaited);

    // The worker's.
    ServiceAnswer<GameService::Achievements> earnedAchievements();
    /// False as a value: the player had as much already.
    ServiceAnswer<bool> reportIfBetter(const EarnedAchievement& achievement, bool showBanner);

    std::array<ScriptCallback, KIND_COUNT> _callbacks;
    unsigned _resets = 0;
    bool _hasTriedAuthenticating = false;
    std::optional<GamePlayer> _localPlayer;
    std::set<std::string> _loadedPlayers;

    // Only the worker touches these, so that each request finds what the one before it left.
    const std::unique_ptr<GameService> _service;
    std::optional<GameService::Achievements> _earnedAchievementCache;
    AsyncTaskPool::ThreadTasks _worker;  // Last: it ends before the rest does.
};

}  // namespace engine

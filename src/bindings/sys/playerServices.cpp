#include "base/log.h"
#include "bindings/sys/sysFunctions.h"
#include "platform/GLView.h"
#include "services/devices/LocationManager.h"
#include "services/game/GameCenterManager.h"
#include "services/game/gameCenter.h"

// The player's scores and friends, and where the player is. The machine knows no place.

namespace engine {

static void authenticate(PyObject* callback, Opt<bool, true> canLogin) {
    if (!gameCenter()) return log("GameCenter:not init yet!, iAuthenticateLocalUser fail!");
    gameWindow().setCursorRevealed(true);
    gameCenter()->authenticateLocalUser(canLogin, callback);
}

static bool isAuthenticated() {
    if (!gameCenter()) log("GameCenter:not init yet!, func failed!");
    return gameCenter() && gameCenter()->isAuthenticated();
}

template <std::string GamePlayer::*text>
static const char* localPlayerText() {
    if (!gameCenter() || !gameCenter()->isAuthenticated()) return nullptr;
    const std::string& value = gameCenter()->getLocalPlayer().*text;
    return value.empty() ? nullptr : value.c_str();
}

template <void (GameCenterManager::*operation)(PyObject*)>
static void request(PyObject* callback) {
    if (gameCenter()) (gameCenter()->*operation)(callback);
}

static void submitAchievement(const std::string& id, float percent, PyObject* callback, Opt<bool> showBanner) {
    if (gameCenter()) gameCenter()->submitAchievement(id, percent, showBanner, callback);
}

static void submitScore(const std::string& category, int score, PyObject* callback) {
    if (gameCenter()) gameCenter()->reportScore(score, category, callback);
}

static void resetAchievements() {
    if (gameCenter()) gameCenter()->resetAchievements();
}

static void loadPlayerData(const std::vector<std::string>& ids, PyObject* callback) {
    if (gameCenter()) gameCenter()->loadPlayerData(ids, callback);
}

static void loadPlayerImage(const std::string& id, PyObject* callback, const std::string& savePath) {
    if (gameCenter()) gameCenter()->loadPlayerImage(id, callback, savePath);
}

static constexpr ScriptMethod playerServiceMethods[] = {

    function<GameCenterIsSupported>("IsSupportGameCenter"),
    function<GameCenterInit>("InitGameCenter"),
    function<authenticate>("AuthenticateLocalUser(callback)", "canLogin"),
    function<isAuthenticated>("IsGameCenterAuthenticated"),
    function<request<&GameCenterManager::registerForAuthenticationNotification>>(
        "RegisterAuthenticateChangeNotification(callback)"),
    function<localPlayerText<&GamePlayer::id>>("GetGameCenterLocalPlayerId"),
    function<localPlayerText<&GamePlayer::alias>>("GetGameCenterLocalPlayerName"),
    function<submitAchievement>("SubmitAchievement(achievement, percentage, callback)", "showBanner"),
    function<submitScore>("SubmitScore(category, score, callback)"),
    function<request<&GameCenterManager::loadAchievements>>("LoadAchievements(callback)"),
    function<request<&GameCenterManager::loadAchievementDescriptions>>("LoadAchievementDescriptions(callback)"),
    function<resetAchievements>("ResetAchievements"),
    function<request<&GameCenterManager::retrieveFriends>>("RetrieveGameCenterFriends(callback)"),
    function<loadPlayerData>("LoadGameCenterPlayerData(players, callback)"),
    function<loadPlayerImage>("LoadGameCenterPlayerImage(player, callback, file)"),

    function<[](PyObject* callback, bool) { LocationManager::requestGPSPermission(callback); }>(
        "RequestGPSPermission(callback, flag)"),
    function<LocationManager::isGPSEnabled>("IsGPSEnabled"),
    function<[](int, PyObject* callback, Opt<int>, Opt<float>, Opt<float>) {
        LocationManager::startUpdateLocations(callback);
    }>("StartUpdateLocations(kind, callback)", "accuracyType", "distanceFilter", "minTime"),
    function<[] {}>("StopUpdateLocations"),
};

std::span<const ScriptMethod> playerServiceFunctions() {
    return playerServiceMethods;
}

}  // namespace engine

#include "bindings/sys/missing.h"
#include "bindings/sys/sysFunctions.h"

// Purchases, the player's scores and friends, where the player is. Nothing is sold here, and the machine knows no
// place.

namespace engine {

static constexpr ScriptMethod functions[] = {
    function<[](int, const char*, const char*, const char*, const char*, PyObject*) {}>("InitPurchaseManager"),
    function<[](const std::vector<std::string>&, PyObject*) {}>("GetProductList"),
    function<[](const char*, PyObject*) {}>("GetOrderID"),
    function<[](const char*, const char*, const char*) {}>("PayForProduct"),
    function<[] {}>("GetAllUndonePayInfo"),

    missing<"IsSupportGameCenter", 0>,
    missing<"InitGameCenter">,
    missing<"AuthenticateLocalUser">,
    missing<"IsGameCenterAuthenticated", 0>,
    missing<"RegisterAuthenticateChangeNotification">,
    missing<"GetGameCenterLocalPlayerId">,
    missing<"GetGameCenterLocalPlayerName">,
    missing<"ShowLeaderboard">,
    missing<"SubmitAchievement">,
    missing<"SubmitScore">,
    missing<"LoadAchievements">,
    missing<"LoadAchievementDescriptions">,
    missing<"ResetAchievements">,
    missing<"RetrieveGameCenterFriends">,
    missing<"LoadGameCenterPlayerData">,
    missing<"LoadGameCenterPlayerImage">,
    function<[] {}>("ShowAchievement"),
    function<[](int, int, const char*, int, int, PyObject* callback) {
        answerNow(callback, "(BOO)", 0, Py_None, Py_None);
    }>("RetrieveTopRangePlayerScores"),

    function<[](PyObject* callback, bool) { answerNow(callback, "(i)", 1); }>("RequestGPSPermission"),
    function<[] { return 0; }>("IsGPSEnabled"),
    function<[](int, PyObject* callback, Opt<int>, Opt<float>, Opt<float>) {
        answerNow(callback, "(Bfffi)", 0, 0.0, 0.0, 0.0, 0);
    }>("StartUpdateLocations", "accuracyType", "distanceFilter", "minTime"),
    function<[] {}>("StopUpdateLocations"),
};

std::span<const ScriptMethod> playerServiceFunctions() {
    return functions;
}

}  // namespace engine

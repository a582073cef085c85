#include "services/game/GameCenterManager.h"

#include <algorithm>

#include "base/Scheduler.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "renderer/image/Image.h"
#include "renderer/textures/Texture2D.h"
#include "script/PythonHold.h"
#include "script/scriptResults.h"

namespace engine {

// --- What scripts see ---

static PyObject* toScript(const GamePlayer& player) {
    return makeTuple(player.id, player.alias, player.isFriend);
}

static PyObject* toScript(const EarnedAchievement& achievement) {
    return makeTuple(achievement.id, achievement.percent);
}

static PyObject* toScript(const AchievementDescription& description) {
    return makeTuple(description.id, description.title, description.unachieved, description.achieved,
                     description.points, PyBool_FromLong(description.hidden), PyBool_FromLong(description.replayable));
}

static PyObject* toScript(const RankedScore& score) {
    return makeTuple(score.player, score.category, score.rank, score.value, std::to_string(score.value), score.date);
}

template <typename T>
static PyObject* toScriptOrNone(const std::optional<T>& value) {
    if (!value) Py_RETURN_NONE;
    return toScript(*value);
}

template <typename T>
static const char* messageOf(const ServiceAnswer<T>& answer, const char* success) {
    return answer.value ? success : answer.error.c_str();
}

// --- The way there and back ---

void GameCenterManager::resetManager() {
    ++_resets;
    _callbacks = {};
}

void GameCenterManager::finishRequests() {
    _service->hurry();
    _worker.waitUntilIdle();
}

void GameCenterManager::later(std::function<void()> step) {
    Scheduler::getMain()->performFunctionInMainThread([this, resets = _resets, step = std::move(step)] {
        const PythonHold hold;
        if (resets == _resets) step();
    });
}

template <typename Request, typename Answered>
void GameCenterManager::ask(Request request, Answered answered) {
    const auto answer = std::make_shared<decltype(request())>();
    _worker.enqueue([answer, request] { *answer = request(); },
                    [this, resets = _resets, answer, answered] {
                        const PythonHold hold;
                        if (resets == _resets) answered(*answer);
                    });
}

template <typename Item>
void GameCenterManager::tellList(Kind kind, const ServiceAnswer<std::vector<Item>>& answer, const char* success) {
    if (const ScriptCallback callback = take(kind)) {
        callback.call("(isN)", answer.value.has_value(), messageOf(answer, success), toScriptOrNone(answer.value));
    }
}

void GameCenterManager::refuseUnauthenticated(Kind kind) {
    later([this, kind] { take(kind).call("(isO)", 0, "Not Authenticated!", Py_None); });
}

// --- Signing in ---

void GameCenterManager::authenticateLocalUser(bool canLogin, PyObject* callback) {
    keep(SIGN_IN, callback);
    if (std::exchange(_hasTriedAuthenticating, true)) {
        return later([this] { tellSignIn("GameCenterAuthCallback", false, "user has cancel authen"); });
    }
    // Not through `ask`: a reset drops the answer, but not the player.
    const auto answer = std::make_shared<ServiceAnswer<GamePlayer>>();
    _worker.enqueue([this, answer, canLogin] { *answer = _service->signIn(canLogin); },
                    [this, answer, resets = _resets] { onSignInAnswer(*answer, resets == _resets); });
}

void GameCenterManager::onSignInAnswer(const ServiceAnswer<GamePlayer>& answer, bool isAwaited) {
    _localPlayer = answer.value;
    if (isAwaited && !answer.value && answer.error.empty()) {
        tellSignIn("GameCenterAuthCallback", false, "no author");
    } else if (isAwaited) {
        tellSignIn("processGameCenterAuth", isAuthenticated(), messageOf(answer, "auth success!"));
    }
    if (isAuthenticated()) _callbacks[SIGN_IN_CHANGE].call("()");
}

void GameCenterManager::tellSignIn(const char* source, bool success, const std::string& message) {
    const ScriptCallback callback = take(SIGN_IN);
    if (callback) log("%s=%d,%s", source, success, message.c_str());
    callback.call("(is)", success, message.c_str());
}

void GameCenterManager::registerForAuthenticationNotification(PyObject* callback) {
    keep(SIGN_IN_CHANGE, callback);
}

// --- Scores ---

void GameCenterManager::reportScore(int score, const std::string& category, PyObject* callback) {
    keep(SCORE, callback);
    ask([=, this] { return _service->reportScore(category, score); },
        [this](const ServiceAnswer<int>& answer) {
            take(SCORE).call("(is)", answer.value.has_value(), messageOf(answer, "report success!"));
        });
}

static void tellRanking(const ScriptCallback& callback, const ServiceAnswer<Ranking>& answer) {
    if (!answer.value) {
        log("top range download failed!%s", answer.error.c_str());
        callback.call("(iOO)", 0, Py_None, Py_None);
        return;
    }
    log("top range users download success....");
    if (callback) callback.call("(iNN)", 1, toScript(answer.value->scores), toScriptOrNone(answer.value->own));
}

void GameCenterManager::retrieveTopRankPlayerScores(int playerScope, int timeScope, const std::string& category,
                                                    int rangeMin, int rangeMax, PyObject* callback) {
    using enum ScoreQuery::Time;
    keep(RANKING, callback);
    const int firstRank = std::max(rangeMin, 1);
    const ScoreQuery::Time time = timeScope == 0 ? TODAY : timeScope == 1 ? WEEK : ALL;
    const ScoreQuery query{category, playerScope == 1, time, firstRank, std::max(rangeMax, firstRank)};
    ask([this, query] { return _service->loadScores(query); },
        [this](const auto& answer) { tellRanking(take(RANKING), answer); });
}

// --- Achievements ---

ServiceAnswer<GameService::Achievements> GameCenterManager::earnedAchievements() {
    if (_earnedAchievementCache) return {_earnedAchievementCache};
    const auto answer = _service->loadAchievements();
    _earnedAchievementCache = answer.value;
    return answer;
}

ServiceAnswer<bool> GameCenterManager::reportIfBetter(const EarnedAchievement& achievement, bool showBanner) {
    const auto before = earnedAchievements();
    if (!before.value) return {std::nullopt, before.error};
    const auto known = std::ranges::find(*before.value, achievement.id, &EarnedAchievement::id);
    if (known != before.value->end() && known->percent >= achievement.percent) return {false};

    const auto after = _service->reportAchievement(achievement, showBanner);
    if (!after.value) return {std::nullopt, after.error};
    _earnedAchievementCache = after.value;
    return {true};
}

void GameCenterManager::submitAchievement(const std::string& id, double percent, bool showBanner, PyObject* callback) {
    keep(ACHIEVEMENT, callback);
    // Written so that what is no number becomes 0.
    const EarnedAchievement achievement{id, percent > 0 ? std::min(percent, 100.0) : 0};
    ask([=, this] { return reportIfBetter(achievement, showBanner); },
        [this, id](const ServiceAnswer<bool>& reported) {
            const bool wasNeedless = reported.value == false;
            take(ACHIEVEMENT)
                .call("(iss)", reported.value == true, wasNeedless ? "" : id.c_str(),
                      messageOf(reported, "submit success!"));
        });
}

void GameCenterManager::resetAchievements() {
    _worker.enqueue([this] { _earnedAchievementCache = _service->resetAchievements().value; });
}

void GameCenterManager::loadAchievements(PyObject* callback) {
    keep(ACHIEVEMENTS, callback);
    if (!isAuthenticated()) return refuseUnauthenticated(ACHIEVEMENTS);
    ask([this] { return earnedAchievements(); },
        [this](const auto& answer) { tellList(ACHIEVEMENTS, answer, "success"); });
}

void GameCenterManager::loadAchievementDescriptions(PyObject* callback) {
    keep(DESCRIPTIONS, callback);
    ask([this] { return _service->loadAchievementDescriptions(); },
        [this](const auto& answer) { tellList(DESCRIPTIONS, answer, "success"); });
}

// --- Other players ---

void GameCenterManager::retrieveFriends(PyObject* callback) {
    keep(FRIENDS, callback);
    if (!isAuthenticated()) return refuseUnauthenticated(FRIENDS);
    ask([this] { return _service->loadFriends(); },
        [this](const auto& answer) { tellList(FRIENDS, answer, "Success!"); });
}

void GameCenterManager::loadPlayerData(const std::vector<std::string>& ids, PyObject* callback) {
    _loadedPlayers.clear();
    keep(PLAYERS, callback);
    ask([this, ids] { return _service->loadPlayers(ids); },
        [this](const ServiceAnswer<std::vector<GamePlayer>>& answer) {
            for (const GamePlayer& player : answer.value.value_or(std::vector<GamePlayer>())) {
                _loadedPlayers.insert(player.id);
            }
            tellList(PLAYERS, answer, "Success!");
        });
}

static ServiceAnswer<RefPtr<Texture2D>> makePhotoTexture(const ServiceAnswer<std::string>& photo,
                                                         const std::string& savePath) {
    if (!photo.value) return {std::nullopt, photo.error};
    if (!FileUtils::getInstance()->isFileExist(*photo.value)) return {std::nullopt, "no photo"};
    const auto image = RefPtr<Image>::adopt(new Image);
    const auto texture = RefPtr<Texture2D>::adopt(new Texture2D);
    if (!image->initWithImageFile(*photo.value) || !texture->initWithImage(image)) {
        return {std::nullopt, "Texture init failed!"};
    }
    if (!savePath.empty()) {
        image->convertTo(PixelFormat::RGBA8888);  // Grey pictures can't be written as they are.
        if (!image->saveToFile(savePath, false, 75)) log("GameCenter:can't save %s", savePath.c_str());
    }
    return {texture};
}

void GameCenterManager::loadPlayerImage(const std::string& id, PyObject* callback, const std::string& savePath) {
    keep(PHOTO, callback);
    const auto tell = [this, id, savePath](const ServiceAnswer<std::string>& photo) {
        const auto texture = makePhotoTexture(photo, savePath);
        if (const ScriptCallback waiting = take(PHOTO)) {
            waiting.call("(Nss)", toScriptOrNone(texture.value), id.c_str(), messageOf(texture, "Success"));
        }
    };
    if (!_loadedPlayers.contains(id)) return later([tell] { tell({std::nullopt, "Player data not loaded!"}); });
    ask([this, id] { return _service->loadPhoto(id); }, tell);
}

}  // namespace engine

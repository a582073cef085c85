#include "services/game/LocalGameService.h"

#include <algorithm>

#include "files/JsonValue.h"
#include "files/plainFiles.h"
#include "files/replaceFile.h"
#include "services/sleepUnlessStopped.h"

namespace engine {

namespace {

/// Stands for an answer of any kind.
struct Failure {
    const char* error;
    template <typename T>
    operator ServiceAnswer<T>() const {
        return {std::nullopt, error};
    }
};

constexpr Failure notSignedIn{"not signed in"};
constexpr Failure unknownLeaderboard{"unknown leaderboard"};
constexpr Failure cannotSave{"can't save"};

constexpr double longestDelay = 24 * 60 * 60;

bool contains(const std::vector<std::string>& names, const std::string& name) {
    return std::ranges::find(names, name) != names.end();
}

/// False when what stands there is as good.
template <typename Number>
bool improve(std::map<std::string, Number>& best, const std::string& name, Number reached) {
    if (best.contains(name) && best[name] >= reached) return false;
    best[name] = reached;
    return true;
}

}  // namespace

std::unique_ptr<LocalGameService> LocalGameService::create(std::string_view description,
                                                           const std::string& progressPath) {
    const rapidjson::Document document = parseJson(description);
    return document.IsObject() ? std::make_unique<LocalGameService>(JsonValue(document), progressPath) : nullptr;
}

LocalGameService::LocalGameService(const JsonValue& description, std::string progressPath)
    : _progressPath(std::move(progressPath)),
      _player(description["player"].text("player")),
      _signInRule(description["signIn"].text("ok")),
      _delay(std::clamp(description["delay"].preciseNumber(), 0.0, longestDelay)),
      _friends(description["friends"].texts()),
      _leaderboards(description["leaderboards"].texts()) {
    for (const JsonValue player : description["players"].items()) {
        _profiles[player["id"].text()] = {player["alias"].text(), player["photo"].text()};
    }
    for (const JsonValue item : description["achievements"].items()) {
        _achievements.push_back({item["id"].text(), item["title"].text(), item["unachieved"].text(),
                                 item["achieved"].text(), item["points"].integer(), item["hidden"].flag(false),
                                 item["replayable"].flag(false)});
    }
}

bool LocalGameService::admit() const {
    sleepUnlessStopped(_delay, _hurry.get_token());
    return _signedIn;
}

bool LocalGameService::isFriend(const std::string& id) const {
    return contains(_friends, id);
}

GameProgress LocalGameService::readProgress() const {
    return GameProgress::fromJson(readPlainFile(_progressPath).value_or(""));
}

bool LocalGameService::save(const GameProgress& progress) const {
    return replaceFile(_progressPath, progress.toJson());
}

ServiceAnswer<GamePlayer> LocalGameService::signIn(bool mayAsk) {
    admit();
    if (_signInRule == "refuse") return Failure{"sign-in refused"};
    if (_signInRule == "ask" && !mayAsk) return {};
    _signedIn = true;
    const auto profile = _profiles.find(_player);
    return {GamePlayer{_player, profile == _profiles.end() ? "" : profile->second.alias}};
}

// --- Scores ---

ServiceAnswer<int> LocalGameService::reportScore(const std::string& category, int score) {
    if (!admit()) return notSignedIn;
    if (!contains(_leaderboards, category)) return unknownLeaderboard;
    GameProgress progress = readProgress();
    auto& best = progress.players[_player].scores;
    if (improve(best, category, score) && !save(progress)) return cannotSave;
    return {best[category]};
}

ServiceAnswer<Ranking> LocalGameService::loadScores(const ScoreQuery& query) {
    if (!admit()) return notSignedIn;
    const std::string& category = query.category.empty() && !_leaderboards.empty() ? _leaderboards[0] : query.category;
    if (!contains(_leaderboards, category)) return unknownLeaderboard;

    std::vector<RankedScore> all;
    for (const auto& [id, player] : readProgress().players) {
        if (!player.scores.contains(category) || (query.friendsOnly && id != _player && !isFriend(id))) continue;
        all.push_back({id, category, 0, player.scores.at(category), ""});
    }
    std::ranges::stable_sort(all, std::greater(), &RankedScore::value);
    Ranking ranking;
    for (int rank = 0; RankedScore & score : all) {
        score.rank = ++rank;
        if (score.player == _player) ranking.own = score;
        if (rank >= query.firstRank && rank - query.firstRank < query.count) ranking.scores.push_back(score);
    }
    return {ranking};
}

// --- Achievements ---

GameService::Achievements LocalGameService::earnedIn(GameProgress& progress) const {
    const auto& percents = progress.players[_player].achievements;
    Achievements earned;
    for (const AchievementDescription& known : _achievements) {
        if (percents.contains(known.id)) earned.push_back({known.id, percents.at(known.id)});
    }
    return earned;
}

ServiceAnswer<GameService::Achievements> LocalGameService::loadAchievements() {
    if (!admit()) return notSignedIn;
    GameProgress progress = readProgress();
    return {earnedIn(progress)};
}

ServiceAnswer<GameService::Achievements> LocalGameService::reportAchievement(const EarnedAchievement& achievement,
                                                                             bool) {
    if (!admit()) return notSignedIn;
    if (std::ranges::count(_achievements, achievement.id, &AchievementDescription::id) == 0) {
        return Failure{"unknown achievement"};
    }
    GameProgress progress = readProgress();
    auto& best = progress.players[_player].achievements;
    if (improve(best, achievement.id, achievement.percent) && !save(progress)) return cannotSave;
    return {earnedIn(progress)};
}

ServiceAnswer<GameService::Achievements> LocalGameService::resetAchievements() {
    if (!admit()) return notSignedIn;
    GameProgress progress = readProgress();
    progress.players[_player].achievements.clear();
    if (!save(progress)) return cannotSave;
    return {Achievements()};
}

ServiceAnswer<std::vector<AchievementDescription>> LocalGameService::loadAchievementDescriptions() {
    if (!admit()) return notSignedIn;
    return {_achievements};
}

// --- Other players ---

ServiceAnswer<std::vector<std::string>> LocalGameService::loadFriends() {
    if (!admit()) return notSignedIn;
    return {_friends};
}

ServiceAnswer<std::vector<GamePlayer>> LocalGameService::loadPlayers(const std::vector<std::string>& ids) {
    if (!admit()) return notSignedIn;
    std::vector<GamePlayer> players;
    for (const std::string& id : ids) {
        if (_profiles.contains(id)) players.push_back({id, _profiles.at(id).alias, isFriend(id)});
    }
    return {players};
}

ServiceAnswer<std::string> LocalGameService::loadPhoto(const std::string& playerId) {
    if (!admit()) return notSignedIn;
    const auto profile = _profiles.find(playerId);
    if (profile == _profiles.end() || profile->second.photo.empty()) return Failure{"no photo"};
    return {profile->second.photo};
}

}  // namespace engine

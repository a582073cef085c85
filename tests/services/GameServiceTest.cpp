#include <filesystem>

#include "services/ServiceTest.h"
#include "services/game/GameCenterManager.h"
#include "services/game/LocalGameService.h"
#include "support/damage.h"
#include "support/files.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

const std::string description = R"({"player": "p1", "friends": ["p2"], "leaderboards": ["level1"], "delay": 0.001,
    "players": [{"id": "p1", "alias": "One", "photo": "absent.png"}, {"id": "p2"}],
    "achievements": [{"id": "z", "title": "Z", "unachieved": "not yet", "achieved": "done", "points": 10, "hidden": true}, {"id": "a"}]})";

class GameServiceTest : public ServiceTest {
protected:
    void SetUp() override {
        ServiceTest::SetUp();
        hear = PyDict_GetItemString(names.get(), "hear");
        fs::remove_all(progress);
        open(description);
    }
    void open(const std::string& text) { manager.emplace(LocalGameService::create(text, progress)); }
    std::string answers() {
        manager->finishRequests();
        return heard();
    }
    void signIn() {
        manager->authenticateLocalUser(true, Py_None);
        answers();
    }
    std::string submit(const char* id, double percent) {
        manager->submitAchievement(id, percent, false, hear);
        return answers();
    }

    const std::string progress = tempFolder() + "GameProgress.json";
    PyObject* hear = nullptr;
    std::optional<GameCenterManager> manager;
};

}  // namespace

TEST_F(GameServiceTest, SignsInOnceAsTheGameDescribesIt) {
    const struct {
        const char* description;
        bool canLogin;
        const char* calls;
    } cases[] = {
        {"{}", false, "[(1, 'auth success!'), ()]"},
        {R"({"signIn": "ask"})", true, "[(1, 'auth success!'), ()]"},
        {R"({"signIn": "ask"})", false, "[(0, 'no author')]"},
        {R"({"signIn": "refuse"})", true, "[(0, 'sign-in refused')]"},
    };
    for (const auto& [text, canLogin, calls] : cases) {
        open(text);
        manager->registerForAuthenticationNotification(hear);
        manager->authenticateLocalUser(canLogin, hear);
        EXPECT_FALSE(manager->isAuthenticated());
        EXPECT_EQ(answers(), calls);
        manager->authenticateLocalUser(true, hear);
        EXPECT_EQ(answers(), "[(0, 'user has cancel authen')]");
    }
    for (const char* text : {"", "[]", "{"}) EXPECT_FALSE(LocalGameService::create(text, progress));
}

TEST_F(GameServiceTest, RefusesEverythingBeforeTheSignIn) {
    manager->loadAchievements(hear);
    manager->retrieveFriends(hear);
    manager->loadPlayerImage("p1", hear, "");
    manager->reportScore(1, "level1", hear);
    manager->submitAchievement("a", 1, false, hear);
    manager->loadAchievementDescriptions(hear);
    manager->loadPlayerData({"p1"}, hear);
    EXPECT_EQ(answers(),
              "[(0, 'Not Authenticated!', None), (0, 'Not Authenticated!', None), "
              "(None, 'p1', 'Player data not loaded!'), (0, 'not signed in'), (0, 'a', 'not signed in'), "
              "(0, 'not signed in', None), (0, 'not signed in', None)]");
}

TEST_F(GameServiceTest, KeepsTheBestAchievementsAndTriesAFailedOneAgain) {
    writeFile(progress, R"({"p1": {"achie)");
    signIn();
    EXPECT_EQ(submit("a", 50), "[(1, 'a', 'submit success!')]");
    EXPECT_EQ(readFile(progress), R"({"p1":{"scores":{},"achievements":{"a":50.0}}})");
    EXPECT_EQ(submit("a", 50), "[(0, '', 'submit success!')]");
    EXPECT_EQ(submit("b", 50), "[(0, 'b', 'unknown achievement')]");

    fs::remove(progress);
    fs::create_directory(progress);
    EXPECT_EQ(submit("a", 70), "[(0, 'a', \"can't save\")]");
    fs::remove(progress);
    EXPECT_EQ(submit("a", 70), "[(1, 'a', 'submit success!')]");

    submit("z", 250);
    manager->loadAchievements(hear);
    EXPECT_EQ(answers(), "[(1, 'success', [('z', 100.0), ('a', 70.0)])]");
    manager->resetAchievements();
    manager->submitAchievement("a", 5, false, Py_None);
    manager->loadAchievements(hear);
    EXPECT_EQ(answers(), "[(1, 'success', [('a', 5.0)])]");
}

TEST_F(GameServiceTest, ListsPlayersDescriptionsAndRanks) {
    writeFile(progress, R"({"p2": {"scores": {"level1": 7}}, "p3": {"scores": {"level1": 9}}})");
    signIn();
    manager->retrieveFriends(hear);
    manager->loadPlayerData({"p2", "nobody", "p1"}, hear);
    manager->loadAchievementDescriptions(hear);
    manager->reportScore(5, "level2", hear);
    EXPECT_EQ(answers(),
              "[(1, 'Success!', ['p2']), (1, 'Success!', [('p2', '', 1), ('p1', 'One', 0)]), (1, 'success', "
              "[('z', 'Z', 'not yet', 'done', 10, True, False), ('a', '', '', '', 0, False, False)]), "
              "(0, 'unknown leaderboard')]");
    for (const std::string id : {"p1", "p2"}) {
        manager->loadPlayerImage(id, hear, "");
        EXPECT_EQ(answers(), "[(None, '" + id + "', 'no photo')]");
    }
    manager->reportScore(5, "level1", Py_None);
    manager->retrieveTopRankPlayerScores(1, 2, "level1", 0, 1, hear);
    EXPECT_EQ(answers(), "[(1, [('p2', 'level1', 1, 7, '7', '')], ('p1', 'level1', 2, 5, '5', ''))]");
}

TEST_F(GameServiceTest, AnswersNoRequestFromBeforeARestart) {
    manager->authenticateLocalUser(true, hear);
    manager->reportScore(5, "level2", hear);
    manager->resetManager();
    manager->reportScore(5, "level1", hear);
    EXPECT_EQ(answers(), "[(1, 'report success!')]");
    EXPECT_TRUE(manager->isAuthenticated());
}

TEST_F(GameServiceTest, SurvivesDamagedFiles) {
    damage(description, [&](const std::string& bytes) { return LocalGameService::create(bytes, progress) != nullptr; });
    damage(R"({"p1": {"scores": {"level1": 1200}, "achievements": {"a": 50.0}}})",
           [](const std::string& bytes) { return GameProgress::fromJson(bytes).toJson() != "{}"; });
}

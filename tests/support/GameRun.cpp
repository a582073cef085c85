#include "support/GameRun.h"
#include "support/files.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <iterator>
#include <sstream>
#include <thread>

#include "support/VirtualDisplay.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

/// Takes away the indentation that all lines share, so that a script can stand indented in a test.
static std::string unindented(const std::string& text) {
    size_t common = std::string::npos;
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) {
        const size_t indentation = line.find_first_not_of(' ');
        if (indentation != std::string::npos) common = std::min(common, indentation);
    }
    std::string result;
    lines = std::istringstream(text);
    for (std::string line; std::getline(lines, line);) result += line.substr(std::min(common, line.size())) + "\n";
    return result;
}

/// The process leads a group of its own, which its helpers belong to.
static int spawn(const std::vector<std::string>& arguments, const std::vector<std::string>& variables,
                 const std::string& folder, int output, int errors) {
    const auto pointers = [](const std::vector<std::string>& texts) {
        std::vector<char*> list;
        for (const std::string& text : texts) list.push_back(const_cast<char*>(text.c_str()));
        list.push_back(nullptr);
        return list;
    };
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addchdir_np(&actions, folder.c_str());
    posix_spawn_file_actions_adddup2(&actions, output, STDOUT_FILENO);
    posix_spawn_file_actions_adddup2(&actions, errors, STDERR_FILENO);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP);
    pid_t process = 0;
    const int error = posix_spawnp(&process, arguments[0].c_str(), &actions, &attributes, pointers(arguments).data(),
                                   pointers(variables).data());
    posix_spawn_file_actions_destroy(&actions);
    posix_spawnattr_destroy(&attributes);
    EXPECT_EQ(error, 0) << "Can't start " << arguments[0];
    return error ? 0 : process;
}

static void end(int& process, int signal) {
    if (!process) return;
    kill(process, signal);
    waitpid(process, nullptr, 0);
    process = 0;
}

GameRun::GameRun(const std::string& mainScript) {
    std::string folder = (fs::temp_directory_path() / "game-XXXXXX").string();
    _folder = std::string(mkdtemp(folder.data())) + "/";
    fs::create_directories(this->folder());
    fs::create_directories(home());
    setting("WindowWidth", "320").setting("WindowHeight", "240").setting("FPS", "60");
    script("init", "").script("main", mainScript);
}

GameRun::~GameRun() {
    end(_process, SIGKILL);
    stopBeside();
    end(_displayProcess, SIGTERM);  // It has its display's lock to clean up.
    // Debug builds compare the engine's picture of GL with GL itself, in whatever a game draws.
    EXPECT_EQ(log().find("GL state: "), std::string::npos);
    if (testing::Test::HasFailure()) std::fprintf(stderr, "The game's log:\n%s\n", log().c_str());
    std::error_code error;
    fs::remove_all(_folder, error);
}

GameRun& GameRun::setting(const std::string& key, const std::string& value) {
    std::erase_if(_settings, [&](const auto& setting) { return setting.first == key; });
    if (!value.empty()) _settings.emplace_back(key, value);
    return *this;
}

GameRun& GameRun::script(const std::string& name, const std::string& text) {
    return resource("Script/" + name + ".py", unindented(text));
}

GameRun& GameRun::resource(const std::string& name, const std::string& content) {
    writeFile(resources() + name, content);
    return *this;
}

GameRun& GameRun::environment(const std::string& name, const std::string& value) {
    _environment.emplace_back(name, value);
    return *this;
}

GameRun& GameRun::timeOut(int seconds) {
    _timeOut = seconds;
    return *this;
}

GameRun& GameRun::useSample() {
    return environment("ENGINE_BUNDLE", SAMPLE_FOLDER);
}

GameRun& GameRun::run() {
    start();
    finish();
    return *this;
}

/// A display per game: the tests run side by side, and the keyboard belongs to one window alone.
void GameRun::startDisplay() {
    if (_displayProcess) return;  // A game that is played again.
    int ends[2];
    ASSERT_EQ(pipe2(ends, O_CLOEXEC), 0);
    std::vector<std::string> variables;
    for (char** variable = environ; *variable; ++variable) variables.push_back(*variable);
    const int messages = open((_folder + "display-log").c_str(), O_CREAT | O_WRONLY | O_CLOEXEC, 0600);
    // Xvfb writes the number of the display it found free.
    _displayProcess = spawn({"Xvfb", "-displayfd", "1", "-noreset", "-screen", "0", "1280x1024x24", "-nolisten", "tcp"},
                            variables, _folder, ends[1], messages);
    close(messages);
    close(ends[1]);
    std::string output;
    for (char letter; read(ends[0], &letter, 1) == 1 && letter != '\n';) output += letter;
    close(ends[0]);
    ASSERT_FALSE(output.empty()) << "Xvfb did not start";
    _display = ":" + output;
}

int GameRun::spawnBeside(const std::vector<std::string>& arguments) {
    startDisplay();
    const int messages = open((_folder + "beside-log").c_str(), O_CREAT | O_WRONLY | O_APPEND | O_CLOEXEC, 0600);
    const int process = spawn(arguments,
                              {"DISPLAY=" + _display, "PATH=" + std::string(std::getenv("PATH")), "HOME=" + home(),
                               "LANG=C.UTF-8", "GSETTINGS_BACKEND=memory"},
                              _folder, messages, messages);
    close(messages);
    return process;
}

bool GameRun::startBeside(const std::vector<std::string>& arguments) {
    if (std::system(("command -v " + arguments[0] + " >/dev/null").c_str()) != 0) return false;
    _besides.push_back(spawnBeside(arguments));
    return true;
}

bool GameRun::runBeside(const std::vector<std::string>& arguments) {
    int status = -1;
    waitpid(spawnBeside(arguments), &status, 0);
    return status == 0;
}

void GameRun::stopBeside() {
    for (int process : _besides) {
        kill(-process, SIGKILL);
        waitpid(process, nullptr, 0);
    }
    _besides.clear();
}

void GameRun::markDeadWindowManager() {
    startDisplay();
    VirtualDisplay(_display).markDeadWindowManager();
}

bool GameRun::isSelectionOwned(const std::string& selection) const {
    return VirtualDisplay(_display).isSelectionOwned(selection);
}

void GameRun::start() {
    std::string settings = "[Default]\n";
    for (const auto& [key, value] : _settings) settings += key + "=" + value + "\n";
    if (!_settings.empty()) resource("PlatformConfig.ini", settings);
    startDisplay();

    // Of two with the same name the first one counts.
    std::vector<std::string> variables;
    for (const auto& [name, value] : _environment) variables.push_back(name + "=" + value);
    variables.insert(variables.end(), {"ENGINE_BUNDLE=" + _folder + "Game.app", "HOME=" + home(), "DISPLAY=" + _display,
                                       "LANG=C.UTF-8", "ALSOFT_DRIVERS=null", "LP_NUM_THREADS=1"});
    for (const char* name : {"PATH", "ASAN_OPTIONS", "UBSAN_OPTIONS", "TSAN_OPTIONS", "TMPDIR"}) {
        if (const char* value = std::getenv(name)) variables.push_back(name + std::string("=") + value);
    }
    const int output = open((_folder + "log").c_str(), O_CREAT | O_WRONLY | O_APPEND | O_CLOEXEC, 0600);
    _process = spawn({CLIENT_PROGRAM}, variables, folder(), output, output);
    close(output);
}

bool GameRun::hasEnded() {
    if (!_process) return true;
    int status = 0;
    if (waitpid(_process, &status, WNOHANG) != _process) return false;
    _process = 0;
    _status = WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
    return true;
}

void GameRun::finish() {
    const auto deadline = Clock::now() + std::chrono::seconds(_timeOut);
    while (!hasEnded()) {
        if (Clock::now() > deadline) {
            ADD_FAILURE() << "The game was still running after " << _timeOut << " seconds";
            stop();
            return;
        }
        std::this_thread::sleep_for(5ms);
    }
}

void GameRun::stop() {
    end(_process, SIGKILL);
}

static int countIn(const std::string& all, const std::string& text) {
    int count = 0;
    for (size_t at = all.find(text); at != all.npos; at = all.find(text, at + 1)) ++count;
    return count;
}

bool GameRun::waitFor(const std::string& text, int times) {
    const auto deadline = Clock::now() + 30s;
    for (;;) {
        const bool ended = hasEnded();
        if (countIn(log(), text) >= times) return true;
        if (ended || Clock::now() > deadline) {
            ADD_FAILURE() << "The game never printed \"" << text << "\"";
            return false;
        }
        std::this_thread::sleep_for(5ms);
    }
}

void GameRun::play(std::vector<std::string> arguments) {
    arguments.insert(arguments.begin(), "xdotool");
    int process = spawn(arguments, {"DISPLAY=" + _display, "PATH=" + std::string(std::getenv("PATH"))}, _folder,
                        STDERR_FILENO, STDERR_FILENO);
    int status = 0;
    waitpid(process, &status, 0);
    EXPECT_EQ(status, 0) << "xdotool failed";
}

void GameRun::click(int x, int y, int button) {
    play({"mousemove", std::to_string(x), std::to_string(y), "click", std::to_string(button)});
}
void GameRun::moveMouse(int x, int y) {
    play({"mousemove", std::to_string(x), std::to_string(y)});
}
void GameRun::pressMouse(int button) {
    play({"mousedown", std::to_string(button)});
}
void GameRun::releaseMouse(int button) {
    play({"mouseup", std::to_string(button)});
}
void GameRun::type(const std::string& text) {
    play({"type", "--delay", "20", text});
}
void GameRun::key(const std::string& name) {
    play({"key", name});
}

void GameRun::holdKey(const std::string& name, int milliseconds) {
    play({"keydown", name, "sleep", std::to_string(milliseconds / 1000.0), "keyup", name});
}

void GameRun::pressCloseButton() {
    VirtualDisplay(_display).pressCloseButton();
}
void GameRun::resizeWindow(int width, int height) {
    VirtualDisplay(_display).resizeWindow(width, height);
}
Picture GameRun::screen() {
    return VirtualDisplay(_display).capture();
}

std::string GameRun::log() const {
    return readFile(_folder + "log");
}

Picture GameRun::picture(const std::string& name) const {
    return Picture::readPng(folder() + name);
}

#include "support/SoundServer.h"

#include <gtest/gtest.h>

#include <chrono>
#include <csignal>
#include <filesystem>
#include <thread>

#include "support/GameRun.h"
#include "support/files.h"

using namespace std::chrono_literals;

const std::vector<std::string> SoundServer::speakers{"module-null-sink sink_name=out rate=44100 norewinds=1"};

SoundServer::SoundServer(GameRun& game, std::vector<std::string> modules)
    : _folder(game.home()), _modules(std::move(modules)) {
    game.environment("PULSE_SERVER", "unix:" + _folder + "pulse.socket");
    start();
}

void SoundServer::start() {
    std::string command = "cd '" + _folder +
                          "'; HOME=$PWD XDG_RUNTIME_DIR=$PWD pulseaudio -n --daemonize=no --exit-idle-time=-1"
                          " --use-pid-file=no --disable-shm=yes";
    for (const std::string& module : _modules) command += " -L '" + module + "'";
    command += " -L 'module-native-protocol-unix auth-anonymous=1 socket=" + _folder + "pulse.socket'" +
               " >>pulse.log 2>&1 & echo $! >pulse.pid; read line; kill $!; wait";
    _process = popen(command.c_str(), "we");
    const auto deadline = std::chrono::steady_clock::now() + 30s;
    while (!std::filesystem::exists(_folder + "pulse.socket") && std::chrono::steady_clock::now() < deadline) {
        std::this_thread::sleep_for(10ms);
    }
    EXPECT_TRUE(std::filesystem::exists(_folder + "pulse.socket")) << "pulseaudio doesn't start";
}

void SoundServer::stop() {
    if (!_process) return;
    goOn();
    pclose(std::exchange(_process, nullptr));
    std::filesystem::remove(_folder + "pulse.socket");
}

void SoundServer::signal(int number) const {
    kill(std::stoi(readFile(_folder + "pulse.pid")), number);
}

void SoundServer::hang() {
    signal(SIGSTOP);
}

void SoundServer::goOn() {
    signal(SIGCONT);
}

bool SoundServer::comesTo(const std::function<bool(const Recording&)>& isWanted) const {
    const std::string command =
        "exec parec --server='unix:" + _folder + "pulse.socket' --device=out.monitor --raw" +
        " --latency-msec=20 --format=float32le --channels=2 --rate=" + std::to_string(Recording::rate) + " 2>/dev/null";
    FILE* ear = popen(command.c_str(), "re");
    Recording heard{std::vector<float>(2 * Recording::rate / 10)};
    bool isHeard = false;
    for (int turn = 0; turn < 200 && !isHeard; ++turn) {
        if (fread(heard.samples.data(), sizeof(float), heard.samples.size(), ear) < heard.samples.size()) break;
        isHeard = isWanted(heard);
    }
    pclose(ear);
    return isHeard;
}

std::string SoundServer::ask(const std::string& question) const {
    const std::string command = "pactl --server='unix:" + _folder + "pulse.socket' " + question;
    FILE* answer = popen(command.c_str(), "re");
    std::string text;
    for (int letter; (letter = fgetc(answer)) != EOF;) text += static_cast<char>(letter);
    pclose(answer);
    return text;
}

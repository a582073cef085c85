#include "support/Microphone.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "support/GameRun.h"

using namespace std::chrono_literals;

Microphone::Microphone(GameRun& game, int hertz) {
    const std::string socket = game.home() + "pulse.socket";
    const std::string command = "cd '" + game.home() + "'; HOME=$PWD XDG_RUNTIME_DIR=$PWD" +
                                " pulseaudio -n --daemonize=no --exit-idle-time=-1 --use-pid-file=no --disable-shm=yes"
                                " -L 'module-null-sink sink_name=mic rate=8000 channels=1 norewinds=1'"
                                " -L 'module-sine sink=mic frequency=" +
                                std::to_string(hertz) +
                                "'"
                                " -L 'module-native-protocol-unix auth-anonymous=1 socket=" +
                                socket +
                                "'"
                                " >pulse.log 2>&1 & read line; kill $!; wait";
    _server = popen(command.c_str(), "we");
    const auto deadline = std::chrono::steady_clock::now() + 30s;
    while (!std::filesystem::exists(socket) && std::chrono::steady_clock::now() < deadline) {
        std::this_thread::sleep_for(10ms);
    }
    EXPECT_TRUE(std::filesystem::exists(socket)) << "pulseaudio doesn't start";
    game.environment("PULSE_SERVER", "unix:" + socket).environment("PULSE_SOURCE", "mic.monitor");
}

Microphone::~Microphone() {
    if (_server) pclose(_server);
}

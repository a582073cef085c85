#include "support/WrittenMix.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

#include "support/GameRun.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace std::chrono_literals;

static constexpr size_t headerSize = 68;
static constexpr size_t frameSize = 2 * sizeof(float);
/// A block that was being mixed, one in the file's buffer, and one in which a change glides to its value.
static constexpr size_t framesOfDelay = 4096;

WrittenMix::WrittenMix(const std::string& folder) : _settingsFile(folder + "mix.conf"), _mixFile(folder + "mix.wav") {
    const std::string format = "channels=stereo\nsample-type=float32\nfrequency=" + std::to_string(Recording::rate);
    writeFile(_settingsFile, "[general]\n" + format + "\n[wave]\nfile=" + _mixFile + "\n");
}

WrittenMix::WrittenMix(GameRun& game, const std::string& drivers) : WrittenMix(game.home()) {
    game.environment("ALSOFT_DRIVERS", drivers).environment("ALSOFT_CONF", _settingsFile);
}

WrittenMix& WrittenMix::ofThisProcess() {
    static WrittenMix mix = [] {
        const WrittenMix made(tempFolder());
        setenv("ALSOFT_DRIVERS", "wave", true);
        setenv("ALSOFT_CONF", made._settingsFile.c_str(), true);
        return made;
    }();
    return mix;
}

size_t WrittenMix::framesWritten() const {
    std::error_code error;
    const size_t size = std::filesystem::file_size(_mixFile, error);
    return error || size < headerSize ? 0 : (size - headerSize) / frameSize;
}

Recording WrittenMix::read(size_t firstFrame, size_t frames) const {
    const auto deadline = std::chrono::steady_clock::now() + 30s;
    while (framesWritten() < firstFrame + frames) {
        if (std::chrono::steady_clock::now() > deadline) {
            ADD_FAILURE() << "Nothing more is written to the mix";
            return {};
        }
        std::this_thread::sleep_for(5ms);
    }
    Recording recording{std::vector<float>(2 * frames)};
    std::ifstream(_mixFile, std::ios::binary)
        .seekg(static_cast<std::streamoff>(headerSize + firstFrame * frameSize))
        .read(reinterpret_cast<char*>(recording.samples.data()), static_cast<std::streamsize>(frames * frameSize));
    return recording;
}

Recording WrittenMix::listen(double seconds) const {
    return read(framesWritten() + framesOfDelay, static_cast<size_t>(seconds * Recording::rate));
}

bool WrittenMix::comesTo(const std::function<bool(const Recording&)>& isWanted) const {
    constexpr size_t step = Recording::rate / 10;
    const size_t start = framesWritten();
    for (size_t first = start; first < start + 20 * Recording::rate; first += step) {
        const Recording heard = read(first, step);
        if (heard.samples.empty()) return false;
        if (isWanted(heard)) return true;
    }
    return false;
}

Recording WrittenMix::whole() const {
    return read(0, framesWritten());
}

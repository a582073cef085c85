// Playing a loaded effect beside the bare OpenAL calls, decoding Ogg beside the bare library, the start of short and
// long music, and a frame of the bank player among few and many objects. Times are the calling thread's own.

#include <benchmark/benchmark.h>
#include <sndfile.h>
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "audio/SimpleAudioEngine.h"
#include "audio/StreamPlayer.h"
#include "audio/banks/SoundEngine.h"
#include "audio/banks/WwiseEngine.h"
#include "audio/decoding/OggReader.h"
#include "audio/decoding/decodeEffect.h"
#include "files/FileUtils.h"
#include "script/PyOwned.h"
#include "script/interpreter.h"
#include "script/wrapRef.h"

using namespace engine;

namespace {

/// A resource folder that goes when the program ends.
struct Sounds {
    Sounds() {
        setenv("ALSOFT_DRIVERS", "null", true);
        char name[] = "/tmp/bench-XXXXXX";
        folder = std::string(mkdtemp(name)) + "/";
        StartPython(0);
        FileUtils::getInstance()->setResourceRootPath(folder);
    }
    ~Sounds() { std::filesystem::remove_all(folder); }

    /// The name of so many seconds of noise, written on first use.
    std::string noise(int64_t seconds, int rate = 44100) const {
        const std::string name = std::to_string(seconds) + "-" + std::to_string(rate) + ".ogg";
        if (std::filesystem::exists(folder + name)) return name;
        SF_INFO info{0, rate, 2, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 0, 0};
        SNDFILE* sound = sf_open((folder + name).c_str(), SFM_WRITE, &info);
        std::vector<short> second(2 * rate);
        std::generate(second.begin(), second.end(), [random = std::mt19937()]() mutable { return random() % 4096; });
        for (int64_t i = 0; i < seconds; ++i) sf_writef_short(sound, second.data(), rate);
        sf_close(sound);
        return name;
    }

    std::string folder;
};

const Sounds& sounds() {
    static const Sounds made;
    return made;
}

void playEffectFromScript(benchmark::State& state) {
    const std::string name = sounds().noise(1);
    SimpleAudioEngine::getInstance()->preloadEffect(name);
    const PyOwned arguments(Py_BuildValue("(s)", name.c_str()));
    const PyOwned audio(wrapRef(SimpleAudioEngine::getInstance()));
    const PyOwned play(PyObject_GetAttrString(audio.get(), "PlayEffect"));
    for (auto _ : state) PyOwned(PyObject_Call(play.get(), arguments.get(), nullptr));
    SimpleAudioEngine::end();
}

void playEffectBare(benchmark::State& state) {
    const PcmData pcm = OggDecoder_decode(sounds().noise(1));
    const AudioContext context = AudioDevice::context(AudioDevice::User::EFFECTS);
    alcMakeContextCurrent(context.get());
    ALuint sources[32], buffer;
    alGenSources(32, sources);
    alGenBuffers(1, &buffer);
    alBufferData(buffer, pcm.format(), pcm.bytes.data(), pcm.size(), pcm.rate);
    size_t turn = 0;
    for (auto _ : state) {
        const ALuint source = sources[turn++ % 32];
        alGetError();
        alSourceStop(source);
        alSourcei(source, AL_BUFFER, static_cast<ALint>(buffer));
        alGetError();
        alSourcef(source, AL_PITCH, 1);
        alSourcei(source, AL_LOOPING, 0);
        alSourcef(source, AL_GAIN, 1);
        alSource3f(source, AL_POSITION, 0, 0, 0);
        alGetError();
        alSourcePlay(source);
        alGetError();
    }
    alDeleteSources(32, sources);
    alDeleteBuffers(1, &buffer);
    alcMakeContextCurrent(nullptr);
}

void decodeOgg(benchmark::State& state) {
    const std::string name = sounds().noise(60);
    for (auto _ : state) benchmark::DoNotOptimize(OggDecoder_decode(name));
}

void decodeOggBare(benchmark::State& state) {
    const std::string path = sounds().folder + sounds().noise(60);
    for (auto _ : state) {
        OggVorbis_File stream;
        ov_fopen(path.c_str(), &stream);
        char piece[4096];
        while (ov_read(&stream, piece, sizeof(piece), 0, 2, 1, nullptr) > 0) benchmark::DoNotOptimize(piece);
        ov_clear(&stream);
    }
}

void startMusic(benchmark::State& state) {
    const std::string name = sounds().noise(state.range(0), 11025);
    std::unique_ptr<StreamPlayer> player;
    for (auto _ : state) {
        state.PauseTiming();
        player.reset();
        Data file = FileUtils::getInstance()->getDataFromFile(name);
        state.ResumeTiming();
        player = StreamPlayer::open(AudioDevice::User::MUSIC, std::move(file));
        player->play();
    }
}

void bankFrame(benchmark::State& state) {
    using namespace wwise::SoundEngine;
    std::ofstream(sounds().folder + "cars.bnk")
        << "soundbank 1\nevent drive\nplay " << sounds().noise(1) << " loop range 100 pitch speed 0 1 9 2";
    WwiseEngine::getInstance()->setInitBnk("cars");
    for (wwise::ObjectId object = 0; object < state.range(0); ++object) RegisterGameObj(object, "car");
    for (wwise::ObjectId object = 0; object < 10; ++object)
        PostEvent(wwise::GetIDFromString("drive"), object, nullptr, 0);
    int frame = 0;
    for (auto _ : state) {
        SetListenerPosition(0, {Vec3(static_cast<float>(++frame % 50), 0, 1)});
        WwiseEngine::onFrame();
    }
    WwiseEngine::destroyInstance();
}

}  // namespace

BENCHMARK(playEffectFromScript);
BENCHMARK(playEffectBare);
BENCHMARK(decodeOgg)->Unit(benchmark::kMillisecond);
BENCHMARK(decodeOggBare)->Unit(benchmark::kMillisecond);
BENCHMARK(startMusic)->Arg(10)->Arg(600)->Iterations(200)->Unit(benchmark::kMicrosecond);
BENCHMARK(bankFrame)->Arg(10)->Arg(10000);

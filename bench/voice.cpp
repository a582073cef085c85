// A minute of speech saved and decoded, each beside the codec alone.
#include <benchmark/benchmark.h>
#include <opencore-amrnb/interf_dec.h>
#include <opencore-amrnb/interf_enc.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <vector>

#include "voice/messages/AmrEncoder.h"
#include "voice/messages/voiceFiles.h"

using namespace engine;

namespace {

constexpr size_t blockSamples = 160;
constexpr size_t frameBytes = 32;

struct Minute {
    Minute() {
        for (int i = 0; i < 60 * speechRate; ++i) {
            samples.push_back(static_cast<short>(8000 * std::sin(i * 0.2) * std::sin(i * 0.003) + i * 37 % 500));
        }
    }
    ~Minute() {
        unlink(path.c_str());
        unlink(wavPath.c_str());
    }
    std::string_view pcm() const { return {reinterpret_cast<const char*>(samples.data()), 2 * samples.size()}; }

    std::vector<short> samples;
    const std::string path = std::filesystem::temp_directory_path() / ("voice-" + std::to_string(getpid()));
    const std::string wavPath = path + ".wav";
};

void save(benchmark::State& state) {
    const Minute minute;
    for (auto _ : state) saveMqzaVoiceFile(minute.pcm(), minute.path);
}

void encodeBare(benchmark::State& state) {
    const Minute minute;
    for (auto _ : state) {
        std::vector<short> samples = minute.samples;
        void* encoder = Encoder_Interface_init(0);
        unsigned char frame[64];
        for (size_t at = 0; at < samples.size(); at += blockSamples) {
            Encoder_Interface_Encode(encoder, MR122, &samples[at], frame, 0);
        }
        Encoder_Interface_exit(encoder);
    }
}

void decode(benchmark::State& state) {
    const Minute minute;
    saveMqzaVoiceFile(minute.pcm(), minute.path);
    for (auto _ : state) decodeVoiceFile(minute.path, minute.wavPath);
}

void decodeBare(benchmark::State& state) {
    const std::string amr = AmrEncoder(Minute().pcm()).stream();
    for (auto _ : state) {
        void* decoder = Decoder_Interface_init();
        short block[blockSamples];
        for (size_t at = amrMagic.size(); at < amr.size(); at += frameBytes) {
            Decoder_Interface_Decode(decoder, reinterpret_cast<const unsigned char*>(&amr[at]), block, 0);
        }
        Decoder_Interface_exit(decoder);
    }
}

}  // namespace

BENCHMARK(save)->Unit(benchmark::kMillisecond);
BENCHMARK(encodeBare)->Unit(benchmark::kMillisecond);
BENCHMARK(decode)->Unit(benchmark::kMillisecond);
BENCHMARK(decodeBare)->Unit(benchmark::kMillisecond);

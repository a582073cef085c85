#include "AudioTest.h"
#include "audio/decoding/AudioReader.h"
#include "audio/decoding/decodeEffect.h"
#include "support/damage.h"

using namespace engine;

namespace {

class DecodingTest : public AudioTest {
protected:
    PcmData decode(const std::string& name, const std::string& file) {
        resource(name, file);
        return decodeEffect(name);
    }
};

int loudest(const PcmData& pcm) {
    const auto* samples = reinterpret_cast<const int16_t*>(pcm.bytes.data());
    return *std::max_element(samples, samples + pcm.bytes.size() / 2);
}

}  // namespace

TEST_F(DecodingTest, EveryFormatGivesItsSamples) {
    const struct {
        const char* name;
        Tone tone;
        ALenum format;
    } cases[] = {
        {"mono.WAV", {}, AL_FORMAT_MONO16},
        {"bare", {.channels = 2, .rate = 22050}, AL_FORMAT_STEREO16},
        {"stereo.ogg", {.format = Tone::OGG, .channels = 2}, AL_FORMAT_STEREO16},
        {"shouted.OGG", {.format = Tone::OGG}, AL_FORMAT_MONO16},
        {"mono.mp3", {.format = Tone::MP3}, AL_FORMAT_MONO16},
        {"deep.flac", {.format = SF_FORMAT_FLAC | SF_FORMAT_PCM_24, .channels = 2}, AL_FORMAT_STEREO16},
        {"floats.caf", {.format = SF_FORMAT_CAF | SF_FORMAT_FLOAT}, AL_FORMAT_MONO16},
    };
    for (const auto& [name, tone, format] : cases) {
        SCOPED_TRACE(name);
        const PcmData pcm = decode(name, tone.file());
        ASSERT_FALSE(pcm.empty());
        EXPECT_EQ(pcm.format(), format);
        EXPECT_EQ(pcm.rate, tone.rate);
        EXPECT_NEAR(pcm.seconds(), 1, 0.001);
        EXPECT_NEAR(loudest(pcm), 8192, 900);
    }
}

TEST_F(DecodingTest, SamplesOfEightBitsStayAsTheyAre) {
    const std::string file = Tone{.format = SF_FORMAT_WAV | SF_FORMAT_PCM_U8, .channels = 2}.file();
    const PcmData pcm = decode("old.wav", file);
    EXPECT_EQ(pcm.format(), AL_FORMAT_STEREO8);
    EXPECT_EQ(pcm.size(), 88200);
    EXPECT_TRUE(file.ends_with(std::string(pcm.bytes.begin(), pcm.bytes.end())));
}

TEST_F(DecodingTest, ARefusalSaysWhy) {
    const struct {
        const char* name;
        std::string file;
        const char* reason;
    } cases[] = {
        {"deep.wav", Tone{.format = SF_FORMAT_WAV | SF_FORMAT_PCM_24}.file(), "must be 8 or 16 bit PCM"},
        {"big.wav", Tone{.format = Tone::WAV | SF_ENDIAN_BIG}.file(), "must be little-endian PCM"},
        {"six.wav", Tone{.format = SF_FORMAT_WAV | SF_FORMAT_PCM_24, .channels = 6}.file(), "greater than stereo"},
        {"six.ogg", Tone{.seconds = 0.1, .format = Tone::OGG, .channels = 6}.file(), "greater than stereo"},
        {"junk.ogg", "OggS and no more", "OggAnalyzer::decode, data_open_callbacks"},
        {"junk.flac", "no sound at all", "ExtAudioFileOpenURL FAILED"},
    };
    for (const auto& [name, file, reason] : cases) {
        testing::internal::CaptureStdout();
        const bool isRefused = decode(name, file).empty();
        EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr(reason));
        EXPECT_TRUE(isRefused) << name;
    }
}

TEST_F(DecodingTest, WhatTheFileHoldsCountsNotWhatItClaims) {
    EXPECT_EQ(decode("cut.wav", Tone{}.file().substr(0, 44 + 1001)).size(), 1000);

    std::string flac = Tone{.format = Tone::FLAC}.file();
    flac.replace(22, 4, "\x7F\xFF\xFF\xFF");  // The number of frames.
    EXPECT_EQ(decode("boasting.flac", flac).size(), 88200);

    const std::string chain = Tone{.format = Tone::OGG}.file() + Tone{.format = Tone::OGG, .channels = 2}.file();
    EXPECT_EQ(decode("chain.ogg", chain).size(), 88200) << "the stereo part would be noise";
}

TEST_F(DecodingTest, ADamagedPageOfAnOggFileIsSkipped) {
    std::string file = Tone{.seconds = 10, .format = Tone::OGG}.file();
    file[file.size() * 2 / 3] ^= 0x55;
    EXPECT_THAT(decode("scratched.ogg", file).seconds(), testing::AllOf(testing::Gt(7), testing::Lt(10)));
}

TEST_F(DecodingTest, AnyBytes) {
    for (const int format : {Tone::WAV, Tone::OGG, Tone::MP3, Tone::FLAC}) {
        damage(Tone{.seconds = 0.2, .format = format, .rate = 8000}.file(), [](const std::string& bytes) {
            const auto reader = AudioReader::open(bytes);
            return reader && !reader->readAll().empty() && reader->seek(100) && !reader->readAll().empty();
        });
    }
    damage(Tone{.seconds = 0.01}.file(),
           [this](const std::string& bytes) { return !decode("any.wav", bytes).empty(); });
}

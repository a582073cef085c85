#include <gtest/gtest.h>
#include <zlib.h>

#include <cmath>
#include <filesystem>

#include "files/MD5.h"
#include "support/damage.h"
#include "support/files.h"
#include "support/tempFolder.h"
#include "voice/messages/AmrEncoder.h"
#include "voice/messages/AmrReader.h"
#include "voice/messages/SimpleSpeechEngine.h"
#include "voice/messages/voiceFiles.h"

using namespace engine;
using namespace std::string_literals;
using std::filesystem::exists;

namespace {

std::string tone(size_t bytes) {
    std::vector<short> samples(bytes / 2 + 1);
    for (size_t i = 0; i < samples.size(); ++i) samples[i] = static_cast<short>(8000 * std::sin(i * 0.35));
    return {reinterpret_cast<const char*>(samples.data()), bytes};
}

std::string qzaFile(const std::string& name, const std::string& frames, const std::string& version = "\xE8\x03") {
    const uLong sum = crc32_z(0, reinterpret_cast<const Bytef*>(frames.data()), frames.size());
    const MD5::Digest check = MD5(name + "_" + std::to_string(sum)).digest();
    return "#!QZA2\n" + version + "......" + std::string(check.begin(), check.end()) + frames;
}

class VoiceFiles : public testing::Test {
protected:
    int decode(const std::string& bytes) {
        writeFile(path, bytes);
        return decodeVoiceFile(path, wav);
    }
    std::string saved(int (*save)(std::string_view, const std::string&)) {
        EXPECT_EQ(save(pcm, path), 0);
        return readFile(path);
    }
    std::vector<std::string> allForms() {
        return {saved(encodePcmToAmrFile), saved(saveKeyedVoiceFile), saved(saveMqzaVoiceFile),
                qzaFile("message", frames)};
    }

    const std::string path = tempFolder() + "message";
    const std::string wav = path + ".wav";
    const std::string pcm = tone(4001);
    const std::string amr = AmrEncoder(pcm).stream();
    const std::string frames = amr.substr(6);
};

TEST_F(VoiceFiles, EveryFormGivesTheSameStreamAndTheSameSound) {
    ASSERT_EQ(amr.size(), 390u);
    EXPECT_EQ(pcm, tone(4001));
    ASSERT_EQ(decode(amr), 0);
    const std::string sound = readFile(wav);
    EXPECT_EQ(sound.substr(0, 48),
              "RIFF\x28\x0F\0\0WAVEfmt \x14\0\0\0\1\0\1\0\x40\x1F\0\0\x80\x3E\0\0\2\0\x10\0\0\0\0\0data\0\x0F\0\0"s);
    for (const std::string& file : allForms()) {
        EXPECT_EQ(decode(file), 0);
        EXPECT_EQ(readFile(wav), sound);
        EXPECT_EQ(amrStreamOf(file, path), amr);
        EXPECT_EQ(platform_getFileLength(path), 240.375f);
    }
}

TEST_F(VoiceFiles, AreScrambledAsPeersExpect) {
    const std::string keyed = saved(saveKeyedVoiceFile);
    const std::string mqza = saved(saveMqzaVoiceFile);
    const size_t length = mqza[8];
    ASSERT_EQ(keyed.size(), 394u);
    ASSERT_EQ(mqza.size(), 399 + length);
    EXPECT_TRUE(mqza.starts_with("MQZA0001"));
    for (size_t i = 0; i < amr.size(); ++i) {
        ASSERT_EQ(keyed[4 + i] ^ keyed[i % 4], amr[i]);
        ASSERT_EQ(mqza[9 + length + i] ^ mqza[9 + (i + i / length) % length], amr[i]);
    }
}

TEST_F(VoiceFiles, StrayBytesAndACutFrameAreSkipped) {
    EXPECT_EQ(decode(amr.substr(0, 38) + "junk" + amr.substr(38, 32 + 31)), 0);
    EXPECT_EQ(readFile(wav).size(), 48u + 2 * 320);
}

TEST_F(VoiceFiles, SoundTheSameWhenTheyAreDecodedInPieces) {
    std::unique_ptr<AmrReader> reader;
    ASSERT_EQ(AmrReader::open(amr, reader), 0);
    const PcmData whole = reader->readAll();
    ASSERT_EQ(whole.bytes.size(), 12u * 320);

    ASSERT_EQ(AmrReader::open(amr, reader), 0);
    PcmData pieces;
    for (int16_t piece[77]; const size_t count = reader->read(piece, 77);)
        pieces.bytes.insert(pieces.bytes.end(), reinterpret_cast<uint8_t*>(piece),
                            reinterpret_cast<uint8_t*>(piece + count));
    EXPECT_EQ(pieces.bytes, whole.bytes);

    int16_t last[200];
    EXPECT_TRUE(reader->seek(12 * 160 - 5));
    EXPECT_EQ(reader->read(last, 200), 5u);
    EXPECT_FALSE(reader->seek(12 * 160 + 1));
}

/// They come from other players.
TEST_F(VoiceFiles, MoreThanTenMinutesAreRefused) {
    std::string longest = "#!AMR\n";  // In the mode with the shortest frames.
    for (int frame = 0; frame < 30000; ++frame) longest += "\4" + std::string(12, 'x');
    writeFile(path, longest);
    EXPECT_EQ(platform_getFileLength(path), 600000.375f);
    EXPECT_EQ(decode(longest + longest.substr(6, 13)), -15);
    EXPECT_EQ(decode("key!" + std::string(1 << 20, 'x')), -15);
}

TEST_F(VoiceFiles, ABadOneGivesItsCodeAndLeavesNoOldSound) {
    const std::pair<std::string, int> cases[] = {
        {"", -21},
        {"ab", -12},
        {"not a voice file", -12},
        {"#!AMR\n", -14},
        {amr.substr(0, 37), -14},
        {"#!AMR\n\x44" + frames, -14},
        {"MQZA0001\4short", -5},
        {"MQZA0001\0"s + amr, -5},
        {"MQZA0001\xFF" + amr.substr(0, 100), -5},
        {qzaFile("message", frames, "\xE7\x03"), -888},
        {qzaFile("renamed", frames), -17},
        {qzaFile("message", ""), -12},
    };
    for (const auto& [file, code] : cases) {
        writeFile(wav, "old");
        EXPECT_EQ(decode(file), code) << file.substr(0, 9);
        EXPECT_FALSE(exists(wav));
    }
}

TEST_F(VoiceFiles, WhatCannotBeWrittenOrReadIsReported) {
    EXPECT_EQ(saveKeyedVoiceFile(tone(4000), path), -11);
    EXPECT_EQ(saveMqzaVoiceFile(pcm, tempFolder() + "no/folder"), -12);
    std::filesystem::create_directory(path + "s");
    EXPECT_EQ(saveMqzaVoiceFile(pcm, path + "s"), -22);
    EXPECT_EQ(changePcm2Amr("", path), -101);
    EXPECT_EQ(changePcm2Amr(path + ".none", path), -102);
    writeFile(path, "");
    EXPECT_EQ(changePcm2Amr(path, wav), -103);
    writeFile(path, amr);
    EXPECT_EQ(changeMqza2Wav(path, tempFolder() + "no/folder"), -13);
}

TEST_F(VoiceFiles, SurviveDamage) {
    for (const std::string& file : allForms()) {
        damage(file, [this](const std::string& bytes) { return decode(bytes) == 0; });
    }
}

TEST_F(VoiceFiles, OneThatPlaysLongerThanItWasRecordedIsRefused) {
    ASSERT_EQ(saveKeyedVoiceFile(tone(32000), path), 0);
    EXPECT_TRUE(SimpleSpeechEngine::checkRecordFile(path, {RecordInfo::SAVED, 5000, 6001}));
    EXPECT_FALSE(SimpleSpeechEngine::checkRecordFile(path, {RecordInfo::SAVED, 5000, 5500}));
    EXPECT_TRUE(SimpleSpeechEngine::checkRecordFile(path, {}));
}

TEST(RecordMeter, CountsTheTimeAndFallsBackSlowlyFromALoudMoment) {
    const std::string silence(1280, 0);
    RecordMeter meter;
    meter.add(silence);
    EXPECT_EQ(meter.volume(), 0);
    meter.add(std::string(1280, 0x7F));
    EXPECT_EQ(meter.volume(), 96);
    meter.add(silence);
    EXPECT_EQ(meter.volume(), 32);
    meter.add(silence);
    EXPECT_EQ(meter.volume(), 0);
    EXPECT_EQ(meter.milliseconds(), 320);
}

}  // namespace

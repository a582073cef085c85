#include "voice/messages/voiceFiles.h"

#include <unistd.h>
#include <zlib.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <random>

#include "base/ByteReader.h"
#include "base/utils.h"
#include "files/FileUtils.h"
#include "files/MD5.h"
#include "files/plainFiles.h"
#include "files/replaceFile.h"
#include "voice/messages/AmrEncoder.h"
#include "voice/messages/AmrReader.h"

namespace engine {

static constexpr std::string_view qzaMagic = "#!QZA2\n";
static constexpr size_t qzaHeaderLength = 31;
static constexpr std::string_view mqzaMagic = "MQZA0001";
static constexpr size_t shortKeyLength = 4;
/// Ten minutes take less.
static constexpr size_t largestVoiceFile = 1 << 20;

namespace {

struct WavHeader {
    char riff[4] = {'R', 'I', 'F', 'F'};
    uint32_t riffLength;
    char waveFormat[8] = {'W', 'A', 'V', 'E', 'f', 'm', 't', ' '};
    uint32_t formatLength = 20;
    uint16_t formatTag = 1;
    uint16_t channels = 1;
    uint32_t sampleRate = speechRate;
    uint32_t byteRate = 2 * speechRate;
    uint16_t blockAlignment = 2;
    uint16_t bitsPerSample = 16;
    uint32_t extraSize = 0;
    char data[4] = {'d', 'a', 't', 'a'};
    uint32_t dataLength;
};
static_assert(sizeof(WavHeader) == 48);

}  // namespace

/// In "MQZA0001" the key moves on by a byte at each of its turns.
enum class KeyUse { REPEATED, SHIFTING };

/// Done twice, it gives the bytes back.
static std::string combinedWithKey(std::string_view bytes, std::string_view key, KeyUse use) {
    std::string result(bytes);
    for (size_t i = 0; i < result.size(); ++i) {
        const size_t shift = use == KeyUse::SHIFTING ? i / key.size() : 0;
        result[i] ^= key[(i + shift) % key.size()];
    }
    return result;
}

static std::string drawKey(size_t length) {
    std::random_device random;
    std::string key;
    while (key.size() < length) {
        const auto byte = static_cast<char>(random());
        key += byte ? byte : static_cast<char>(key.size() + 1);
    }
    return key;
}

static bool isInWritableFolder(const std::string& path) {
    return access((std::filesystem::path(path).parent_path() / ".").c_str(), W_OK) == 0;
}

static int save(const AmrEncoder& speech, const std::string& path, std::string (*wrap)(const std::string& amr)) {
    if (speech.pcmSize() <= 4000) return -11;
    const std::string& amr = speech.stream();
    std::fprintf(stderr, "\nFrame structure AMR MIME file storage format: %zu frames, %zu bytes.\n",
                 speech.pcmSize() / sizeof(SpeechBlock), amr.size());
    if (replaceFile(path, wrap(amr))) return 0;
    return isInWritableFolder(path) ? -22 : -12;
}

static std::string wrapWithShortKey(const std::string& amr) {
    const std::string key = drawKey(shortKeyLength);
    return key + combinedWithKey(amr, key, KeyUse::REPEATED);
}

static std::string wrapAsMqza(const std::string& amr) {
    const std::string key = drawKey(shortKeyLength * (1 + std::random_device()() % 4));
    return std::string(mqzaMagic) + static_cast<char>(key.size()) + key + combinedWithKey(amr, key, KeyUse::SHIFTING);
}

int encodePcmToAmrFile(std::string_view pcm, const std::string& path) {
    const int code = save(AmrEncoder(pcm), path, [](const std::string& amr) { return amr; });
    return code == -22 ? -12 : code;
}

int saveKeyedVoiceFile(std::string_view pcm, const std::string& path) {
    return save(AmrEncoder(pcm), path, wrapWithShortKey);
}

int saveMqzaVoiceFile(std::string_view pcm, const std::string& path) {
    return save(AmrEncoder(pcm), path, wrapAsMqza);
}

int saveRecording(const AmrEncoder& recording, const std::string& path) {
    return save(recording, path, voiceAudioVersion != 0 ? wrapAsMqza : wrapWithShortKey);
}

int platform_changePcmDataToEncAmrAndSave(std::string_view pcm, const std::string& path) {
    return saveRecording(AmrEncoder(pcm), path);
}

std::optional<VoiceFileFault> findVoiceFileFault(const std::string& path) {
    std::error_code ignored;
    if (access(path.c_str(), R_OK) != 0) return {{-2, "can not access file"}};
    if (std::filesystem::is_directory(path, ignored)) return {{-3, "file is directory"}};
    if (!std::filesystem::is_regular_file(path, ignored) || !std::ifstream(path)) return {{-4, "can not open file"}};
    if (std::filesystem::file_size(path, ignored) <= 10) return {{-5, "file too small"}};
    return {};
}

std::string readVoiceFile(const std::string& path) {
    if (std::optional<std::string> bytes = readPlainFile(path)) return std::move(*bytes);
    return std::string(FileUtils::getInstance()->getDataFromFile(path).text());
}

/// Its check value ties the frames to the file's name.
static int unwrapQza(std::string_view file, const std::string& path, std::string& amr) {
    ByteReader header(file.substr(qzaMagic.size()));
    if (header.read<uint16_t>() < 1000) return -888;
    header.skip(6);

    const std::string_view frames = file.substr(qzaHeaderLength);
    const uLong sum = crc32_z(0, reinterpret_cast<const Bytef*>(frames.data()), frames.size());
    if (header.read<MD5::Digest>() != MD5(GetFileNamePart(path) + "_" + std::to_string(sum)).digest()) {
        logAmrError("QzaCheck Failed");
        return -17;
    }
    std::puts("QzaCheck Succeed!");
    amr.assign(amrMagic).append(frames);
    return 0;
}

static int unwrapMqza(std::string_view body, std::string& amr) {
    ByteReader reader(body);
    const std::string_view key = reader.text(reader.read<uint8_t>());
    if (body.size() <= 17 || key.empty()) return -5;
    amr = combinedWithKey(body.substr(reader.position()), key, KeyUse::SHIFTING);
    return 0;
}

static int unwrapVoiceFile(std::string_view file, const std::string& path, std::string& amr) {
    if (file.empty()) return -21;
    if (file.size() > largestVoiceFile) {
        logAmrError("a voice message of more than ten minutes is refused");
        return -15;
    }
    if (file.size() > qzaHeaderLength && file.starts_with(qzaMagic)) return unwrapQza(file, path, amr);
    if (file.starts_with(mqzaMagic)) return unwrapMqza(file.substr(mqzaMagic.size()), amr);

    const std::string_view key = file.substr(0, shortKeyLength);
    amr = file.starts_with(amrMagic) ? std::string(file)
                                     : combinedWithKey(file.substr(key.size()), key, KeyUse::REPEATED);
    return 0;
}

std::string amrStreamOf(std::string_view file, const std::string& path) {
    std::string amr;
    return unwrapVoiceFile(file, path, amr) == 0 ? amr : "";
}

int openVoiceFile(const std::string& path, std::unique_ptr<AmrReader>& sound) {
    std::string amr;
    if (const int code = unwrapVoiceFile(readPlainFile(path).value_or(""), path, amr)) return code;
    const int code = AmrReader::open(amr, sound);
    if (code != 0) logAmrError("DecodeAMRFileToWAVEFile", code);
    return code;
}

static std::string decodeToWav(AmrReader& sound) {
    const PcmData pcm = sound.readAll();
    const auto dataLength = static_cast<uint32_t>(pcm.bytes.size());
    const WavHeader header{.riffLength = dataLength + 40, .dataLength = dataLength};
    std::string wav(reinterpret_cast<const char*>(&header), sizeof(header));
    return wav.append(pcm.bytes.begin(), pcm.bytes.end());
}

int decodeVoiceFile(const std::string& voicePath, const std::string& wavPath) {
    std::unique_ptr<AmrReader> sound;
    int code = openVoiceFile(voicePath, sound);
    if (code == 0 && !replaceFile(wavPath, decodeToWav(*sound))) {
        code = -13;
        logAmrError("DecodeAMRFileToWAVEFile", code);
    }
    if (code != 0 && wavPath != voicePath) unlink(wavPath.c_str());
    return code;
}

float platform_getFileLength(const std::string& voicePath) {
    std::unique_ptr<AmrReader> sound;
    if (const int code = openVoiceFile(voicePath, sound)) {
        logAmrError("platform_getFileLength err : %d", code);
        return 0;
    }
    // As if six bytes of a WAV file's header were sound: scripts know the lengths that this gives.
    return static_cast<float>(2 * sound->statedFrames() + 6) / 16;
}

int changePcm2Amr(const std::string& pcmPath, const std::string& voicePath) {
    if (pcmPath.empty() || voicePath.empty()) return -101;
    if (access(pcmPath.c_str(), R_OK) != 0) return -102;
    const std::optional<std::string> pcm = readPlainFile(pcmPath);
    if (!pcm) return -1086;
    return pcm->empty() ? -103 : platform_changePcmDataToEncAmrAndSave(*pcm, voicePath);
}

int changeMqza2Wav(const std::string& voicePath, const std::string& wavPath) {
    return voicePath.empty() || wavPath.empty() ? -101 : decodeVoiceFile(voicePath, wavPath);
}

}  // namespace engine

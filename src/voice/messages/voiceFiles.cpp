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
#include "voice/messages/amrCodec.h"

namespace engine {

static constexpr std::string_view qzaMagic = "#!QZA2\n";
static constexpr size_t qzaHeaderLength = 31;
static constexpr std::string_view mqzaMagic = "MQZA0001";
static constexpr size_t shortKeyLength = 4;

/// In "MQZA0001" the key moves on by a byte at each of its turns.
enum class KeyUse { REPEATED, SHIFTING };

/// Undoes itself.
static std::string scrambled(std::string_view bytes, std::string_view key, KeyUse use) {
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

static int save(std::string_view pcm, const std::string& path, std::string (*wrap)(const std::string& amr)) {
    if (pcm.size() <= 4000) return -11;
    if (replaceFile(path, wrap(encodeAmr(pcm)))) return 0;
    return isInWritableFolder(path) ? -22 : -12;
}

int encodePcmToAmrFile(std::string_view pcm, const std::string& path) {
    const int code = save(pcm, path, [](const std::string& amr) { return amr; });
    return code == -22 ? -12 : code;
}

int saveKeyedVoiceFile(std::string_view pcm, const std::string& path) {
    return save(pcm, path, [](const std::string& amr) {
        const std::string key = drawKey(shortKeyLength);
        return key + scrambled(amr, key, KeyUse::REPEATED);
    });
}

int saveMqzaVoiceFile(std::string_view pcm, const std::string& path) {
    return save(pcm, path, [](const std::string& amr) {
        const std::string key = drawKey(shortKeyLength * (1 + std::random_device()() % 4));
        return std::string(mqzaMagic) + static_cast<char>(key.size()) + key + scrambled(amr, key, KeyUse::SHIFTING);
    });
}

int platform_changePcmDataToEncAmrAndSave(std::string_view pcm, const std::string& path) {
    return voiceAudioVersion != 0 ? saveMqzaVoiceFile(pcm, path) : saveKeyedVoiceFile(pcm, path);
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
    amr = scrambled(body.substr(reader.position()), key, KeyUse::SHIFTING);
    return 0;
}

static int unwrapVoiceFile(std::string_view file, const std::string& path, std::string& amr) {
    if (file.empty()) return -21;
    if (file.size() > qzaHeaderLength && file.starts_with(qzaMagic)) return unwrapQza(file, path, amr);
    if (file.starts_with(mqzaMagic)) return unwrapMqza(file.substr(mqzaMagic.size()), amr);

    const std::string_view key = file.substr(0, shortKeyLength);
    amr = file.starts_with(amrMagic) ? std::string(file) : scrambled(file.substr(key.size()), key, KeyUse::REPEATED);
    return 0;
}

std::string amrStreamOf(std::string_view file, const std::string& path) {
    std::string amr;
    return unwrapVoiceFile(file, path, amr) == 0 ? amr : "";
}

static int writeAsWav(std::string_view amr, const std::string& wavPath) {
    std::string wav;
    int code = decodeAmr(amr, wav);
    if (code == 0 && !replaceFile(wavPath, wav)) code = -13;
    if (code != 0) logAmrError("DecodeAMRFileToWAVEFile", code);
    return code;
}

int decodeVoiceFile(const std::string& voicePath, const std::string& wavPath) {
    std::string amr;
    int code = unwrapVoiceFile(readPlainFile(voicePath).value_or(""), voicePath, amr);
    if (code == 0) code = writeAsWav(amr, wavPath);
    if (code != 0 && wavPath != voicePath) unlink(wavPath.c_str());
    return code;
}

float platform_getFileLength(const std::string& voicePath) {
    const std::string wavPath = wavPathOf(voicePath);
    if (const int code = decodeVoiceFile(voicePath, wavPath)) {
        logAmrError("platform_getFileLength err : %d", code);
        return 0;
    }
    std::error_code error;
    const uintmax_t size = std::filesystem::file_size(wavPath, error);
    // Six bytes of the header count as sound: scripts know the lengths that this gives.
    return error ? 0 : static_cast<float>(size - 42) / 16;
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

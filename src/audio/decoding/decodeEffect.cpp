#include "audio/decoding/decodeEffect.h"

#include <filesystem>

#include "audio/consoleLog.h"
#include "audio/decoding/OggReader.h"
#include "audio/decoding/SoundFileReader.h"
#include "base/log.h"
#include "files/FileUtils.h"
#include "files/lowerCase.h"

namespace engine {

static Data readEffect(const std::string& path) {
    Data file = FileUtils::getInstance()->getDataFromFile(path);
    if (file.isNull()) consoleLog("Audio::CDSoundEngine Could not find file!");
    return file;
}

static PcmData refuseFormat(const char* reason) {
    consoleLog("MyGetOpenALAudioData - Unsupported Format, %s", reason);
    return {};
}

static constexpr char tooManyChannels[] = "channel count is greater than stereo";

PcmData decodeEffect(const std::string& path) {
    consoleLog("loadBuffer path=%s", path.c_str());
    if (path.find(".ogg") == std::string::npos) return MyGetOpenALAudioData(path);
    PcmData pcm = OggDecoder_decode(path);
    consoleLog("OggDecoder_decode channel=%d; rate=%d; bit=%d, len=%d", pcm.channels, pcm.rate, pcm.bits, pcm.size());
    return pcm;
}

PcmData OggDecoder_decode(const std::string& path) {
    const Data file = readEffect(path);
    if (file.isNull()) return {};
    OggReader reader(file.text());
    if (reader.channels() == 0) {
        logError("OggAnalyzer::decode, data_open_callbacks");
        return {};
    }
    if (reader.channels() > 2) {
        logError("OggAnalyzer::decode, %s : %s", tooManyChannels, path.c_str());
        return {};
    }
    return reader.readAll();
}

PcmData MyGetOpenALAudioData(const std::string& path) {
    const Data file = readEffect(path);
    if (file.isNull()) return {};
    const std::string extension = lowerCase(std::filesystem::path(path).extension().string());
    const bool isWave = extension.empty() || extension == ".wav";

    SoundFileReader reader(file.text());
    if (reader.error()) {
        consoleLog("MyGetOpenALAudioData: %sAudioFileOpenURL FAILED, Error = %ld", isWave ? "" : "Ext", reader.error());
        return {};
    }
    if (reader.channels() > 2) return refuseFormat(tooManyChannels);
    if (!isWave) return reader.readAll();
    if (reader.storedBits() == 0) return refuseFormat("must be little-endian PCM");
    if (reader.storedBits() > 16) return refuseFormat("must be 8 or 16 bit PCM");
    return reader.readStored();
}

}  // namespace engine

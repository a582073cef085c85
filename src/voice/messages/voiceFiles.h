#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

class AmrEncoder;
class AmrReader;

// A voice file is an AMR stream in one of four forms; docs/voice.md has them, and the codes. Paths are those of the
// disk, and a code of 0 is success.

/// The form in which recordings are saved: 0 with a key of four bytes, any other as "MQZA0001".
inline int voiceAudioVersion = 0;

/// These refuse 4000 bytes of PCM and fewer. After a failure an older file is still there.
int saveRecording(const AmrEncoder& recording, const std::string& path);
int platform_changePcmDataToEncAmrAndSave(std::string_view pcm, const std::string& path);
int encodePcmToAmrFile(std::string_view pcm, const std::string& path);
int saveKeyedVoiceFile(std::string_view pcm, const std::string& path);
int saveMqzaVoiceFile(std::string_view pcm, const std::string& path);

struct VoiceFileFault {
    int code;  ///< From -2 to -5.
    const char* reason;
};
/// What keeps a file from being played or sent, without a look inside.
std::optional<VoiceFileFault> findVoiceFileFault(const std::string& path);

/// The bytes of a file to be sent: from the disk, where it was recorded, else of the resource of that name. Empty when
/// there is neither.
std::string readVoiceFile(const std::string& path);
/// The plain stream in the bytes of a file of any form, as recognition services want it; empty when it can't be had.
std::string amrStreamOf(std::string_view file, const std::string& path);
/// The sound of a voice file, not yet decoded.
int openVoiceFile(const std::string& path, std::unique_ptr<AmrReader>& sound);
/// Decodes all of it at once, to a WAV file. After a failure none is at `wavPath`, so that an old one can't pass for
/// the new.
int decodeVoiceFile(const std::string& voicePath, const std::string& wavPath);
/// In milliseconds, 0 for any failure.
float platform_getFileLength(const std::string& voicePath);

/// The file's bytes count as samples, whatever header they have.
int changePcm2Amr(const std::string& pcmPath, const std::string& voicePath);
int changeMqza2Wav(const std::string& voicePath, const std::string& wavPath);

}  // namespace engine

#include "voice/messages/amrCodec.h"

#include <opencore-amrnb/interf_dec.h>
#include <opencore-amrnb/interf_enc.h>

#include <array>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <memory>
#include <vector>

#include "base/log.h"

namespace engine {

using Block = std::array<short, 160>;
using CodecState = std::unique_ptr<void, void (*)(void*)>;

/// By mode, with the header byte.
static constexpr std::array<size_t, 8> frameLengths = {13, 14, 16, 18, 20, 21, 27, 32};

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

std::string encodeAmr(std::string_view pcm) {
    std::string amr(amrMagic);
    const size_t frameCount = pcm.size() / sizeof(Block);
    amr.reserve(amr.size() + frameCount * frameLengths[MR122]);
    const CodecState encoder(Encoder_Interface_init(0), Encoder_Interface_exit);
    std::fputs("Code compiled with VAD option: VAD1\n", stderr);
    for (; pcm.size() >= sizeof(Block); pcm.remove_prefix(sizeof(Block))) {
        // A copy: the encoder filters its input in place, whatever it declares.
        Block block;
        std::memcpy(block.data(), pcm.data(), sizeof(block));
        unsigned char frame[64];
        const int length = Encoder_Interface_Encode(encoder.get(), MR122, block.data(), frame, 0);
        amr.append(reinterpret_cast<const char*>(frame), length);
    }
    std::fprintf(stderr, "\nFrame structure AMR MIME file storage format: %zu frames, %zu bytes.\n", frameCount,
                 amr.size());
    return amr;
}

static std::vector<const char*> findFrames(std::string_view bytes) {
    if (bytes.empty()) {
        logAmrError("ReadAMRFrameFirst feof");
        return {};
    }
    const char header = bytes[0];
    const size_t mode = header >> 3 & 0x0F;
    if (mode >= frameLengths.size()) return {};

    const size_t length = frameLengths[mode];
    std::vector<const char*> frames;
    for (size_t at = 0; at != bytes.npos && bytes.size() - at >= length; at = bytes.find(header, at + length)) {
        frames.push_back(&bytes[at]);
    }
    if (frames.empty()) logAmrError("ReadAMRFrameFirst feof2");
    return frames;
}

int decodeAmr(std::string_view amr, std::string& wav) {
    if (!amr.starts_with(amrMagic)) return -12;
    const std::vector<const char*> frames = findFrames(amr.substr(amrMagic.size()));
    if (frames.empty()) return -14;

    const auto dataLength = static_cast<uint32_t>(frames.size() * sizeof(Block));
    const WavHeader header{.riffLength = dataLength + 40, .dataLength = dataLength};
    wav.assign(reinterpret_cast<const char*>(&header), sizeof(header));
    wav.reserve(sizeof(header) + dataLength);
    const CodecState decoder(Decoder_Interface_init(), Decoder_Interface_exit);
    for (const char* frame : frames) {
        Block block{};
        Decoder_Interface_Decode(decoder.get(), reinterpret_cast<const unsigned char*>(frame), block.data(), 0);
        wav.append(reinterpret_cast<const char*>(block.data()), sizeof(block));
    }
    return 0;
}

void logAmrError(const char* text) {
    logError("[Amr Error]%s", text);
}

void logAmrError(const char* text, int code) {
    logError("[Amr Error]%s, %d", text, code);
}

}  // namespace engine

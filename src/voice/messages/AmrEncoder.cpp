#include "voice/messages/AmrEncoder.h"

#include <opencore-amrnb/interf_enc.h>

#include <cstdio>
#include <cstring>

namespace engine {

AmrEncoder::AmrEncoder() : _encoder(Encoder_Interface_init(0), Encoder_Interface_exit) {
    std::fputs("Code compiled with VAD option: VAD1\n", stderr);
}

void AmrEncoder::add(std::string_view pcm) {
    _pcmSize += pcm.size();
    for (; pcm.size() >= sizeof(SpeechBlock); pcm.remove_prefix(sizeof(SpeechBlock))) {
        // A copy: the encoder filters its input in place, whatever it declares.
        SpeechBlock block;
        std::memcpy(block.data(), pcm.data(), sizeof(block));
        unsigned char frame[64];
        const int length = Encoder_Interface_Encode(_encoder.get(), MR122, block.data(), frame, 0);
        _stream.append(reinterpret_cast<const char*>(frame), length);
    }
}

}  // namespace engine

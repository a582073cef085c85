#include "network/ping/pingPackets.h"

#include <cstring>

namespace engine {

static void fillWithLetters(uint8_t* bytes, int length) {
    for (int i = 0; i < length; ++i) bytes[i] = static_cast<uint8_t>('a' + i % 23);
}

uint16_t internetChecksum(const void* bytes, int length) {
    if (!bytes || length <= 0) return 0;
    const auto* from = static_cast<const uint8_t*>(bytes);
    uint64_t sum = 0;
    for (; length > 1; length -= 2, from += 2) {
        uint16_t word;
        std::memcpy(&word, from, 2);
        sum += word;
    }
    if (length == 1) sum += *from;
    while (sum >> 16) sum = (sum & 0xFFFF) + (sum >> 16);
    return static_cast<uint16_t>(~sum);
}

void fillIcmpEchoRequest(uint8_t* packet, int length) {
    if (!packet || length < 9) return;
    const uint8_t echoRequest = 8;
    packet[0] = echoRequest;
    packet[1] = packet[2] = packet[3] = 0;
    packet[6] = packet[7] = 0;
    fillWithLetters(packet + 8, length - 8);
}

void fillPingPayload(uint8_t* packet, int length) {
    if (!packet || length < 5) return;
    std::memset(packet, 0, 4);
    fillWithLetters(packet + 4, length - 4);
}

bool readPingId(uint16_t& id, const void* packet, int length) {
    if (!packet || length < 4) return false;
    std::memcpy(&id, packet, sizeof(id));
    return true;
}

}  // namespace engine

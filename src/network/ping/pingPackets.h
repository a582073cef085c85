#pragma once

#include <cstdint>

namespace engine {

// What the client sends to measure the way to a server, and how it knows the answer. Buffers that are too short are
// left as they are.

/// The checksum of the Internet protocols over 16-bit words in the machine's byte order.
uint16_t internetChecksum(const void* bytes, int length);
/// An ICMP echo request of 9 bytes or more, its checksum still 0; the identifier at offset 4 is the caller's.
void fillIcmpEchoRequest(uint8_t* packet, int length);
/// Four zero bytes and letters.
void fillPingPayload(uint8_t* packet, int length);
/// False when the packet is too short to hold an id.
bool readPingId(uint16_t& id, const void* packet, int length);

}  // namespace engine

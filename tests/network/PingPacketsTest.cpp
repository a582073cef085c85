#include "network/ping/pingPackets.h"

#include <gtest/gtest.h>

#include <string>

using namespace engine;

TEST(PingPackets, AnEchoRequestSumsToNothingWithItsChecksum) {
    uint8_t packet[35] = {9, 9, 9, 9, 0x12, 0x34, 9, 9};
    fillIcmpEchoRequest(packet, sizeof(packet));
    EXPECT_EQ(std::string(packet, packet + 8), std::string("\x08\0\0\0\x12\x34\0\0", 8));
    EXPECT_EQ(std::string(packet + 8, packet + 35), "abcdefghijklmnopqrstuvwabcd");
    const uint16_t sum = internetChecksum(packet, sizeof(packet));
    packet[2] = static_cast<uint8_t>(sum);
    packet[3] = static_cast<uint8_t>(sum >> 8);
    EXPECT_EQ(internetChecksum(packet, sizeof(packet)), 0);
}

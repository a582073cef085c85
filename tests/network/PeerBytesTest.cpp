#include <gtest/gtest.h>

#include "base/utils.h"
#include "network/http/FileTransfer.h"
#include "network/link/GameFrameReader.h"
#include "network/link/ImFrameReader.h"
#include "network/link/recordFile.h"
#include "network/ping/PingTask.h"
#include "support/damage.h"

using namespace engine;
using namespace std::literals;
using Expansion = CLZWDecompress::Outcome;

static std::string packed(const std::vector<int>& codes) {
    std::string bytes((codes.size() * 11 + 7) / 8, '\0');
    for (size_t bit = 0; bit < codes.size() * 11; ++bit)
        bytes[bit / 8] |= (codes[bit / 11] >> (10 - bit % 11) & 1) << (7 - bit % 8);
    return bytes;
}

/// Whether the bytes hold commands and nothing broken.
template <typename Reader>
static bool readsWell(Reader& reader, const std::string& bytes) {
    ByteRing ring;
    ring.write(bytes);
    CServerCommand command;
    typename Reader::Outcome outcome;
    while ((outcome = reader.read(ring, command)) == Reader::Outcome::COMMAND)
        command.readPadded(command.readBigEndian(2));
    return command && outcome == Reader::Outcome::INCOMPLETE;
}

TEST(Keystream, BeginsAsTheProtocolSays) {
    for (const auto& [direction, expected] :
         {std::pair(Keystream::Direction::RECEIVE, "490F063B"), {Keystream::Direction::SEND, "2B9E3DF8"}}) {
        std::string bytes(4, '\0');
        Keystream(1, direction).ApplyKeystream(bytes);
        EXPECT_EQ(BytesToHex(bytes), expected);
    }
}

TEST(Expander, KeepsItsDictionaryFromFrameToFrame) {
    const struct {
        std::vector<int> codes;
        const char* text;  // Null for a broken frame.
    } frames[] = {
        {{'a', 'b', 256, 258}, "abababa"}, {{257, 2047, 'x'}, "ba"}, {{}, ""}, {{259}, nullptr},
        {{'a', 300, 301}, nullptr},
    };
    CLZWDecompress expander;
    for (const auto& [codes, text] : frames) {
        EXPECT_EQ(expander.Decompress(packed(codes)), text ? Expansion::EXPANDED : Expansion::BROKEN_CHAIN);
        if (!text) continue;
        EXPECT_EQ(expander.output(), text);
    }
}

TEST(Expander, RefusesBombsAndCircles) {
    std::vector<int> growing{'a'};
    for (int code = 256; code < 2047; ++code) growing.push_back(code);
    EXPECT_EQ(CLZWDecompress().Decompress(packed(growing)), Expansion::TOO_LONG);

    // The code that clears the dictionary becomes the prefix of its first new entry: here, of itself.
    std::vector<int> circle(1 + 1791 + 5001, 'a');
    circle.insert(circle.end(), {256, 'a'});
    CLZWDecompress expander;
    EXPECT_EQ(expander.Decompress(packed(circle)), Expansion::EXPANDED);
    EXPECT_EQ(expander.Decompress(packed({256})), Expansion::BROKEN_CHAIN);
}

TEST(PeerBytes, GameFrames) {
    damage("\x02\x07\x2A\0\xFF\x2C\x01"s + std::string(300, 'x'), [](const std::string& bytes) {
        GameFrameReader reader;
        return readsWell(reader, bytes);
    });
    const std::string body = packed({7, 'a', 'b', 257, 259, 258, 260, 'c', 262});
    const std::string frame = static_cast<char>(body.size()) + body;
    damage(frame + frame + frame, [](std::string bytes) {
        Keystream(1, Keystream::Direction::RECEIVE).ApplyKeystream(bytes);
        GameFrameReader reader;
        reader.secure(1);
        return readsWell(reader, bytes);
    });
}

TEST(PeerBytes, ImFrames) {
    damage("\0\x08\0\x01\0\x02hi\0\x04\0\x02"s, [](const std::string& bytes) {
        ImFrameReader reader;
        return readsWell(reader, bytes);
    });
}

TEST(PeerBytes, Recordings) {
    damage("\x05\x03\x09\0\0\0\x07\x02\0\0\0xy\x08\0\0\0\0"s,
           [](const std::string& bytes) { return readRecording(bytes).has_value(); });
}

TEST(PeerBytes, FileNames) {
    damage("HTTP/1.1 200\r\nContent-Disposition: attachment; filename=\"../a.zip\"\r\n\r\n",
           [](const std::string& bytes) {
               const std::string name = network::FileTransfer::nameInHeaders(bytes);
               EXPECT_TRUE(name.find('/') == name.npos && name != "..") << name;
               return name == "a.zip";
           });
}

TEST(PingTask, AveragesTheRepliesToItsOwnPacketsOnce) {
    PingTask task("host", {}, {5, 100ms, 3000ms});
    task.setAddress({});
    const PingTask::Clock::time_point start;
    auto now = start;
    for (const auto delay : {10ms, 20ms, 30ms, 41ms}) {
        ASSERT_TRUE(task.isDue(now));
        const std::string packet = task.nextPacket(now);
        EXPECT_FALSE(task.isDue(now + 99ms));
        task.takeReply(packet.substr(0, 3), now);
        task.takeReply(packet, now + delay);
        damage(packet, [&](const std::string& bytes) { return task.takeReply(bytes, now), true; });
        now += 100ms;
    }
    EXPECT_FALSE(task.isDone(start + 3000ms));
    EXPECT_TRUE(task.isDone(start + 3001ms));
    EXPECT_EQ(task.result(), "host,25,4");
}

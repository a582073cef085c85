#include "FilesTest.h"
#include "PakBuilder.h"
#include "base/ZipUtils.h"
#include "binaryPlist.h"
#include "files/CCEncryptFile.h"
#include "files/PakArchive.h"
#include "files/ZipFile.h"
#include "files/plist.h"
#include "packed.h"
#include "sampleZip.h"
#include "support/damage.h"

using namespace engine;

namespace {

using AnyBytesTest = FilesTest;

std::string someText() {
    std::string text;
    for (int i = 0; i < 100; ++i) text += "line " + std::to_string(i * i) + "\n";
    return text;
}

template <typename Unpack>
auto unpackWith(Unpack unpack) {
    return [unpack](const std::string& bytes) {
        unsigned char* buffer;
        const int64_t size = unpack(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), &buffer);
        free(buffer);
        return size > 0;
    };
}

}  // namespace

TEST_F(AnyBytesTest, EncipheredFiles) {
    for (const uint8_t mode : {1, 2, 4}) {
        damage(enciphered(someText(), mode), [](const std::string& bytes) {
            CCEncryptFile file;
            return file.OpenFromMemory(bytes.data(), bytes.size()) == 1;
        });
    }
}

TEST_F(AnyBytesTest, Archives) {
    const std::string text = someText();
    const std::string archive = PakBuilder()
                                    .add("a", text)
                                    .add("b", packed(text, 1), text.size(), PakIndexEntry::POSITION_CODED)
                                    .add("c", packed(text, 1), text.size(), PakIndexEntry::COMPRESSED)
                                    .bytes();
    damage(archive, [&](const std::string& bytes) {
        const std::string path = write("a.pak", bytes);
        PakArchive pak;
        bool read = pak.open(path);
        for (const char* name : {"a", "b", "c"}) {
            const PakIndexEntry* entry = pak.find(hashFileName(name));
            read = entry && !pak.load(*entry).isNull() && read;
        }
        std::filesystem::remove(path);
        return read;
    });
}

TEST_F(AnyBytesTest, ZipArchives) {
    damage(sampleZip(), [](const std::string& bytes) {
        const auto zip = ZipFile::createWithBuffer(bytes.data(), bytes.size());
        const auto read = [&](const char* name) {
            Data data;
            data.fastSet(zip ? zip->getFileData(name, nullptr) : nullptr, 0);
            return data.getBytes() != nullptr;
        };
        return read("a.txt") & read("images/b");
    });
}

TEST_F(AnyBytesTest, PropertyLists) {
    const ValueMap map = {{"a", Value(ValueVector{Value(1), Value(2.5), Value("text")})}, {"b", Value(true)}};
    const auto read = [](const std::string& bytes) { return !readPlist(bytes).isNull(); };
    damage(plistText(map), read);
    damage(binaryPlist({"\xD2\x01\x02\x03\x04", "\x51k", std::string("\x61\0l", 3), "\xA3\x01\x02\x04", "\x10\x05"}),
           read);
}

TEST_F(AnyBytesTest, CompressedData) {
    const std::string ccz("CCZ!\0\0\0\0\0\0\0\0\0\0\0\x04\x78\x9C\x2B\x49\x2D\x2E\x01\0\x04\x5D\x01\xC1", 28);
    damage(ccz, unpackWith(ZipUtils::inflateCCZBuffer));
    damage(ccz.substr(16), unpackWith(ZipUtils::inflateMemory));
}

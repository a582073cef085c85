#include "FilesTest.h"
#include "PakBuilder.h"
#include "app/workingCopy.h"
#include "base/ZipUtils.h"
#include "binaryPlist.h"
#include "files/CCEncryptFile.h"
#include "files/IniDocument.h"
#include "files/PakArchive.h"
#include "files/PakWriter.h"
#include "files/Properties.h"
#include "files/ZipFile.h"
#include "files/flsArchive.h"
#include "files/parseXml.h"
#include "files/plainFiles.h"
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

TEST_F(AnyBytesTest, ListsOfArchives) {
    const std::string archive = write("a.pak", PakBuilder().add("a", "text").bytes());
    damage("missing.pak\r\n\n" + archive + "\n", [&](const std::string& bytes) {
        PakElementHandle element;
        return loadPakList(write("list.txt", bytes), "folder") && PakSet::findElement("a", element);
    });
}

TEST_F(AnyBytesTest, VersionFiles) {
    damage("name=game\r\nversion=1.2.10\n", [&](const std::string& bytes) {
        const std::string path = write("version.ini", bytes);
        return IsVersionNewer(ReadIniValue(path, "version"), "1.2.9") && WriteIniValue(path, "version", "2");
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

TEST_F(AnyBytesTest, ScriptArchives) {
    const std::string archive = folder + "data.fls";
    const auto convert = [&](const std::string& bytes) { return ZipToFlsFile(write("a.zip", bytes), archive); };
    testing::internal::CaptureStdout();
    damage(sampleZip(), convert);
    convert(sampleZip());
    testing::internal::GetCapturedStdout();
    damage(readPlainFile(archive).value(), [&](const std::string& bytes) {
        const std::string path = write("damaged.fls", bytes);
        std::vector<FlsEntry> entries;
        bool read = readFlsDirectory(path, entries) == FlsError::NONE && !entries.empty();
        std::string content;
        for (const FlsEntry& entry : entries) read = readFlsEntry(path, entry, content) == FlsError::NONE && read;
        return read;
    });
}

TEST_F(AnyBytesTest, NameTablesOfArchives) {
    const std::string archive = folder + "a.pak";
    write("a.txt", someText());
    PakWriter writer;
    ASSERT_TRUE(writer.addFile(folder, "a.txt") && writer.save(archive));
    damage(readPlainFile(archive + ".txt").value(), [&](const std::string& bytes) {
        write("a.pak.txt", bytes);
        PakWriter::Elements elements;
        return PakWriter::readElements(archive, elements) && elements.begin()->second.name == "\\a.txt";
    });
}

TEST_F(AnyBytesTest, TextFormats) {
    damage("[Default]\r\nFPS=50\r\n[Other]\r\na=b=c\r\n", [&](const std::string& bytes) {
        IniDocument settings;
        return settings.load(write("a.ini", bytes)) && settings.getValue("Default", "FPS");
    });
    damage("${v} = 2\nmaterial a {\n pass p\n {\n  size = ${v}\n }\n}\n/*\n*/\nmaterial b : a {\n pass q : p { }\n}\n",
           [&](const std::string& bytes) {
               const auto pass = Properties::createNonRefCounted(write("a.material", bytes) + "#b/q");
               return pass && pass->getInt("size") == 2;
           });
    damage("<?xml version='1.0'?><a b=\"&amp;&#x41;\"><!-- c --><d/><![CDATA[e]]>f</a>", [](std::string bytes) {
        rapidxml::xml_document<> document;
        return parseXml(document, bytes.data(), "a.xml");
    });
}

#include "files/plist.h"

#include "FilesTest.h"
#include "binaryPlist.h"

using namespace engine;

namespace {

class PlistTest : public FilesTest {};

const std::string head = "<?xml version=\"1.0\" encoding=\"UTF-8\"?><plist version=\"1.0\">";

}  // namespace

TEST_F(PlistTest, ReadsEveryKindOfXmlValue) {
    write("a.plist",
          head +
              "<dict><key>text</key><string>a &amp; b</string><key>number</key><integer>-7</integer>"
              "<key>real</key><real>1.5</real><key>yes</key><true/><key>when</key>"
              "<date>2020-01-01T00:00:00Z</date><key>list</key><array><false/><dict/></array></dict></plist>");
    ValueMap map = files.getValueMapFromFile("a.plist");
    EXPECT_EQ(map.size(), 5u);
    EXPECT_EQ(map["text"], Value("a & b"));
    EXPECT_EQ(map["number"], Value(-7));
    EXPECT_EQ(map["real"], Value(1.5));
    EXPECT_EQ(map["yes"], Value(1));
    EXPECT_EQ(map["list"], Value(ValueVector{Value(0), Value(ValueMap())}));
    EXPECT_TRUE(files.getValueVectorFromFile("a.plist").empty());
    EXPECT_TRUE(files.getValueMapFromFile("missing.plist").empty());
}

TEST_F(PlistTest, ReadsCarelessLists) {
    const std::string careless = head +
                                 "<dict><key>a</key><integer>1</integer><key>b</key><what/><real>2</real>"
                                 "<key>c</key><array><string>x</string><true/></array></dict></plist>";
    const Value value = readPlist(careless);
    EXPECT_EQ(value,
              Value(ValueMap{{"a", Value(1)}, {"b", Value(2.0)}, {"c", Value(ValueVector{Value("x"), Value(1)})}}));
    EXPECT_TRUE(readPlist("<a><b></a>").isNull());
    EXPECT_TRUE(readPlist("<string>alone</string>").isNull());
}

TEST_F(PlistTest, WritesWhatItReads) {
    const ValueMap map = {{"flag", Value(true)},
                          {"float", Value(1.5f)},
                          {"byte", Value(static_cast<unsigned char>(1))},
                          {"<&>", Value(ValueVector{Value(-1), Value(ValueMap{{"k", Value("v")}})})}};
    EXPECT_TRUE(files.writeValueMapToFile(map, folder + "a.plist"));
    const ValueMap read = files.getValueMapFromFile("a.plist");
    EXPECT_EQ(Value(read), Value(ValueMap{{"flag", Value(1)}, {"float", Value(1.5)}, {"<&>", map.at("<&>")}}));
    EXPECT_FALSE(files.writeValueMapToFile(map, folder + "missing/a.plist"));
    EXPECT_FALSE(files.writeValueMapToFile(map, folder));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);
}

TEST_F(PlistTest, ReadsBinaryLists) {
    const std::string plist = binaryPlist({"\xD3\x01\x02\x03\x04\x05\x06", "\x51n", std::string("\x61\x00\xE9", 3),
                                           "\x51l", "\x13\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFE",
                                           std::string("\x23\x3F\xF8\0\0\0\0\0\0", 9), "\xA2\x01\x07", "\x09"});
    EXPECT_EQ(readPlist(plist),
              Value(ValueMap{{"n", Value(-2)}, {"é", Value(1.5)}, {"l", Value(ValueVector{Value("n"), Value(1)})}}));
}

TEST_F(PlistTest, HostileListsEndQuickly) {
    std::vector<std::string> doubling;
    for (char next = 1; next < 60; ++next) doubling.push_back({'\xA2', next, next});
    doubling.push_back("\x09");
    EXPECT_TRUE(readPlist(binaryPlist(doubling)).isNull());
    EXPECT_TRUE(readPlist(binaryPlist({std::string("\xA1\0", 2)})).isNull());  // holds itself

    std::string deep = head;
    for (int i = 0; i < 100000; ++i) deep += "<array>";
    write("deep.plist", deep);
    EXPECT_TRUE(files.getValueVectorFromFile("deep.plist").empty());
}

TEST_F(PlistTest, KnowsParticleSystems) {
    write("fire.plist", head + "<dict><key>maxParticles</key><integer>5</integer></dict></plist>");
    write("sheet.plist", head + "<dict><key>frames</key><dict><key>maxParticles</key><dict/></dict></dict></plist>");
    EXPECT_TRUE(IsParticlePlist("fire.plist"));
    EXPECT_FALSE(IsParticlePlist("sheet.plist") || IsParticlePlist("missing.plist"));
}

TEST_F(PlistTest, LookupDictionaryNamesOtherFiles) {
    write("new.txt", "new");
    write("names.plist",
          head +
              "<dict><key>metadata</key><dict><key>version</key><integer>1</integer></dict>"
              "<key>filenames</key><dict><key>old.txt</key><string>new.txt</string></dict></dict></plist>");
    files.loadFilenameLookupDictionaryFromFile("names.plist");
    EXPECT_EQ(files.getStringFromFile("old.txt"), "new");
    EXPECT_EQ(files.fullPathFromRelativeFile("old.txt", "a/b.txt"), "a/new.txt");
}

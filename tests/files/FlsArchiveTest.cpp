#include "files/flsArchive.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "files/MD5.h"
#include "platform/Host.h"
#include "sampleZip.h"
#include "support/files.h"
#include "support/tempFolder.h"

using namespace engine;

namespace {

/// An archive made by the ordinary tool, which adds extra fields and a comment of ours.
class FlsArchiveTest : public testing::Test {
protected:
    std::string make(const std::string& name, std::initializer_list<std::pair<const char*, std::string>> files) {
        const std::string source = folder + name;
        for (const auto& [file, text] : files) writeFile(source + "/" + file, text);
        const std::string zip = folder + name + ".zip";
        std::filesystem::remove(zip);
        const std::string before = std::filesystem::current_path();
        std::filesystem::current_path(source);
        EXPECT_TRUE(host::runProgram({"zip", "-qr", zip, "."}));
        std::filesystem::current_path(before);
        EXPECT_TRUE(ZipToFlsFile(zip));
        return folder + name + ".fls";
    }
    static std::string contents(const std::string& archive) {
        std::vector<FlsEntry> entries;
        std::string all;
        EXPECT_EQ(readFlsDirectory(archive, entries), FlsError::NONE);
        std::ranges::sort(entries, {}, &FlsEntry::name);
        for (const FlsEntry& entry : entries) {
            std::string content;
            EXPECT_EQ(readFlsEntry(archive, entry, content), FlsError::NONE) << entry.name;
            if (!content.empty()) all += entry.name + "=" + content.substr(0, 6) + " ";
        }
        return all;
    }

    std::string folder = tempFolder() + "/fls/";
};

}  // namespace

TEST_F(FlsArchiveTest, HoldsWhatTheZipHeld) {
    const std::string archive = make("a", {{"main.py", std::string(5000, 'm')}, {"pack/part.py", "part"}});
    const std::string all = contents(archive);
    EXPECT_NE(all.find("main.py=mmmmmm "), std::string::npos);
    EXPECT_NE(all.find("pack/part.py=part "), std::string::npos);
    EXPECT_EQ(readFile(archive).find("main.py"), std::string::npos) << "names aren't readable in the file";
}

TEST_F(FlsArchiveTest, MergesUpdates) {
    const std::string base = make("base", {{"a.py", "old a"}, {"b.py", "old b"}});
    const std::string update = make("update", {{"b.py", "new b"}, {"c.py", "new c"}});
    EXPECT_EQ(MergeFlsFiles(base, update, folder + "merged.fls"), 2);
    EXPECT_EQ(contents(folder + "merged.fls"), "a.py=old a b.py=new b c.py=new c ");
    EXPECT_EQ(MergeFlsFiles(base, base, folder + "none.fls"), 0);
    EXPECT_FALSE(std::filesystem::exists(folder + "none.fls"));
    EXPECT_EQ(MergeFlsFiles(folder + "gone", update, folder + "none.fls"), -1);
    EXPECT_EQ(MergeFlsFiles(base, folder + "gone", folder + "none.fls"), -2);
    EXPECT_EQ(MergeFlsFiles(folder, update, folder + "none.fls"), -1) << "a folder";

    std::string damaged = readFile(update);
    damaged[damaged.find("new b")] = 'N';
    writeFile(update, damaged);
    EXPECT_EQ(MergeFlsFiles(base, update, base), -2);
    EXPECT_EQ(contents(base), "a.py=old a b.py=old b ");
}

TEST_F(FlsArchiveTest, KeepsItsStoredForm) {
    writeFile(folder + "sample.zip", sampleZip());
    ASSERT_TRUE(ZipToFlsFile(folder + "sample.zip"));
    EXPECT_EQ(MD5(readFile(folder + "sample.fls")).toString(), "69b62ff40054b5a2dcadf3a3916a442c");
}

TEST_F(FlsArchiveTest, RefusesWhatIsDamaged) {
    const std::string whole = readFile(make("d", {{"main.py", std::string(300, 'x') + "yz"}}));
    const std::string zip = readFile(folder + "d.zip");
    const std::string broken = folder + "broken";
    // Cut or changed anywhere: an error or the right content, never anything else.
    for (size_t i = 0; i < whole.size(); ++i) {
        std::string changed = whole;
        changed[i] = static_cast<char>(changed[i] + 1);
        for (const std::string& bytes : {whole.substr(0, i), changed}) {
            writeFile(broken, bytes);
            std::vector<FlsEntry> entries;
            std::string content;
            if (readFlsDirectory(broken, entries) != FlsError::NONE || entries.empty()) continue;
            const bool isRead = readFlsEntry(broken, entries[0], content) == FlsError::NONE;
            EXPECT_TRUE(!isRead || content.size() == 302) << i;
        }
    }
    for (size_t i = 0; i < zip.size(); ++i) {
        writeFile(broken, zip.substr(0, i));
        EXPECT_FALSE(ZipToFlsFile(broken, folder + "never")) << i;
    }
    EXPECT_FALSE(ZipToFlsFile(folder, folder + "never")) << "a folder";
    std::string outside = zip;
    for (size_t at; (at = outside.find("main.py")) != std::string::npos;) outside.replace(at, 7, "../n.py");
    writeFile(broken, outside);
    EXPECT_FALSE(ZipToFlsFile(broken, folder + "never"));
    EXPECT_FALSE(std::filesystem::exists(folder + "never"));
}

TEST(MD5, GivesTheKnownDigests) {
    const std::pair<std::string, const char*> cases[] = {
        {"", "d41d8cd98f00b204e9800998ecf8427e"},
        {"abc", "900150983cd24fb0d6963f7d28e17f72"},
        {"12345678901234567890123456789012345678901234567890123456789012345678901234567890",
         "57edf4a22be3c955ac49da2e2107b67a"},
    };
    for (const auto& [text, digest] : cases) EXPECT_EQ(MD5(text).toString(), digest);
    for (size_t length : {55, 56, 63, 64, 65, 119, 120}) {
        MD5 pieces;
        for (size_t i = 0; i < length; ++i) {
            pieces.update("x");
            pieces.digest();  // More may follow.
        }
        EXPECT_EQ(pieces.toString(), MD5(std::string(length, 'x')).toString()) << length;
    }
}

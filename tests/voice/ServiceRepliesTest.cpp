#include <gtest/gtest.h>

#include "files/FileUtils.h"
#include "support/damage.h"
#include "support/files.h"
#include "support/tempFolder.h"
#include "voice/services/VoiceRecognitionEngine.h"
#include "voice/services/serviceReplies.h"

using namespace engine;

TEST(ServiceReplies, UploadsSurviveDamage) {
    damage(" 0,http://x/1,2", [](const std::string& bytes) {
        const std::optional<UploadReply> reply = readUploadReply(bytes);
        return reply && reply->status == 0 && reply->url == "http://x/1,2";
    });
}

TEST(ServiceReplies, TokensSurviveDamage) {
    damage(R"({"scope": ["a", {"b": 1e3}], "access_token": "24.ab-1", "expires_in": 2592000})",
           [](const std::string& bytes) { return readTokenReply(bytes) == "24.ab-1"; });
}

TEST(ServiceReplies, TheKeptTokenSurvivesDamage) {
    FileUtils::getInstance()->setResourceRootPath(tempFolder());
    damage("1700000000 24.ab-1", [](const std::string& bytes) {
        writeFile(tempFolder() + "ini/vrtoken2.ini", bytes);
        const VoiceRecognitionEngine& engine = *VoiceRecognitionEngine::getInstance();
        const bool isRead = engine.getTokenTime() == 1700000000 && engine.token == "24.ab-1";
        VoiceRecognitionEngine::destroyInstance();
        return isRead;
    });
    FileUtils::destroyInstance();
}

TEST(ServiceReplies, AnEndlessExponentBreaksTheReplyOnlyInANumber) {
    const std::string tiny = "0.00000000000000000001e-2147483639";
    EXPECT_EQ(readTokenReply(R"({"access_token": "a", "expires_in": )" + tiny + "}"), "");
    EXPECT_EQ(readTokenReply(R"({"expires_in": 1e-400, "access_token": "\")" + tiny + "\"}"), '"' + tiny);
}

TEST(ServiceReplies, RecognitionsSurviveDamage) {
    damage(R"({"err_no": 0, "err_msg": "success.", "result": ["\u4f60\ud83d\ude00, \"u\"", "other"]})",
           [](const std::string& bytes) { return readRecognitionReply(bytes).text == "你😀, \"u\""; });
    const std::string deep(1000000, '[');
    for (const char* reply : {deep.c_str(), "[]", R"({"result": ["a"]})", R"({"err_no": 0, "result": []})",
                              R"({"err_no": 0, "result": [1]})", R"({"err_no": 1e99, "result": ["a"]})"}) {
        EXPECT_FALSE(readRecognitionReply(reply).text);
    }
}

TEST(ServiceReplies, AnyDictationBecomesWellFormedJson) {
    damage("say \"hi\" \\ 你好\nworld\n", [](const std::string& bytes) {
        const std::optional<std::string> firstLine = readRecognitionReply(rebuildResult(bytes)).text;
        EXPECT_TRUE(firstLine && bytes.starts_with(*firstLine));
        return firstLine == "say \"hi\" \\ 你好";
    });
}

#include <gmock/gmock.h>

#include <filesystem>

#include "files/MD5.h"
#include "files/plainFiles.h"
#include "support/GameRun.h"
#include "support/HttpServer.h"
#include "support/Microphone.h"
#include "support/WrittenMix.h"

using testing::HasSubstr;
using testing::Not;

namespace {

const std::string voiceFile("#!AMR\nsome\0frames", 17);

/// The steps are the body of a generator, which lets a frame pass with each `yield`. "a.amr" is a voice file.
std::string withSteps(const HttpServer& server, const std::string& steps) {
    return "\n        url = '" + server.url() + "'" + R"(
        import os, C_object, C_speech
        carrier = C_speech.CSpeechHttpEngine.GetInstance()
        recognition = C_speech.CVoiceRecognitionEngine.GetInstance()
        path = 'a.amr'
        open(path, 'w').write('#!AMR\nsome\0frames')
        def Say(*values):
            print ' '.join(map(str, values))
        def Start():
            global scene
            scene = C_object.CScene()
            C_object.CDisplayLinkDirector.GetInstance().RunWithScene(scene)
        def Loop(time):
            return next(running, True)
        def Steps():)" +
           steps + "running = Steps()\n";
}

}  // namespace

TEST(VoiceServices, UploadsAndDownloadsEndInTheirStatus) {
    HttpServer server([](const HttpServer::Request& request) -> HttpServer::Reply {
        if (request.path.starts_with("/missing")) return {.status = 404};
        if (request.path == "/endless") return {.body = std::string((16 << 20) + 1, 'x')};
        if (request.method == "GET") return {.body = request.path};
        return {.body = request.path.substr(2, request.path.find('&') - 2)};
    });
    GameRun game(withSteps(server, R"(
            for address in '/?0,http://x/1', '/?3,x', '/?oops,x', '/?no-comma', '/missing?':
                carrier.Upload(path, url + address)
                while carrier.GetUploadStatus(path) == 1: yield
                Say('up', address, carrier.GetUploadStatus(path), repr(carrier.GetUploadUrl(path)))
            Say('unreadable', carrier.Upload('none', url), carrier.GetUploadStatus('none'), carrier.UploadEx('none', url))
            for target, address in (path, '/d/a?b'), (path, '/missing'), (path, '/endless'), ('no/folder', '/x'):
                carrier.Download(target, url + address)
                while carrier.GetDownloadStatus(target) == 1: yield
                Say('down', address, carrier.GetDownloadStatus(target), open(path).read())
        )"));
    game.run();
    for (const char* line :
         {"up /?0,http://x/1 100 'http://x/1'", "up /?3,x -1 ''", "up /?oops,x -1 ''", "up /?no-comma -1 ''",
          "up /missing? -2 ''", "unreadable 0 -1 -1002", "down /d/a?b 100 /d/a%3Fb", "down /missing -1001 /d/a%3Fb",
          "down /endless -1001 /d/a%3Fb", "down /x -1 "}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }

    const std::string key = engine::MD5(voiceFile).toString();
    const std::string line = std::string(29, '-') + "7da32cc300f0";
    const HttpServer::Request first = server.requests().at(0);
    EXPECT_EQ(first.path, "/?0,http://x/1&key=" + key);
    EXPECT_EQ(first.body, line + "\r\nContent-Disposition: form-data; name=\"tempFile\"; filename=\"" + key +
                              ".mqza\"\r\nContent-Type: text/plain\r\n\r\n" + voiceFile + "\r\n" + line +
                              "\r\nContent-Disposition: form-data; name=\"Submit\"\r\n\r\nupload\r\n" + line +
                              "--\r\n");
}

TEST(VoiceServices, ClearingTheHttpClientEndsEveryStatus) {
    HttpServer server([](const HttpServer::Request&) { return HttpServer::Reply{.body = "0,http://x/1"}; });
    GameRun game(withSteps(server, R"(
            recognition.SetClientUrl(url + '/?')
            recognition.StartVR(path)
            recognition.SetVrUrl(url)
            recognition.StartVR('./a.amr')
            recognition.SetVrUrl('')
            carrier.Upload(path, url + '/?')
            carrier.Download('b.amr', url)
            C_object.CHttpRequestObject.ClearHttpClient()
            Say('ended', carrier.GetUploadStatus(path), carrier.GetDownloadStatus('b.amr'),
                recognition.GetVRStatus(path), recognition.GetVRStatus('./a.amr'), 'again', recognition.StartVR(path))
            yield
        )"));
    EXPECT_THAT(game.run().log(), HasSubstr("ended -2 -1001 14 14 again 1"));
}

TEST(VoiceServices, AnUploadWaitsForItsRecording) {
    HttpServer server([](const HttpServer::Request&) { return HttpServer::Reply{.body = "0,http://x/1"}; });
    GameRun game(withSteps(server, R"(
            speech = C_speech.CSpeechEngine.GetInstance()
            # An older file at that path isn't sent in place of a recording without sound.
            speech.StartRecord(path)
            carrier.Upload(path, url + '/?')
            recognition.StartVR(path)
            speech.EndRecord()
            recognition.GetVRStatus(path)
            Say('a tap gives', carrier.GetUploadStatus(path), recognition.GetVRStatus(path))

            speech.StartRecord(path)
            carrier.Upload(path, url + '/?')
            seen = [carrier.GetUploadStatus(path)]
            while speech.GetRecordTime() < 500: yield
            speech.EndRecord()
            while seen[-1] in (0, 1):
                yield
                for status in carrier.GetUploadStatus(path), carrier.GetUploadStatus(path):
                    if status != seen[-1]: seen.append(status)
            Say(seen, carrier.GetUploadUrl(path))
        )"));
    const Microphone microphone(game);
    const WrittenMix mix(game, "wave,pulse");
    game.run();
    EXPECT_THAT(game.log(), HasSubstr("a tap gives -1 14\n"));
    EXPECT_THAT(game.log(), HasSubstr("[0, 1, 100] http://x/1"));
}

TEST(VoiceServices, RecognitionFetchesItsTokenKeepsItSecretAndAlwaysEnds) {
    std::vector<HttpServer::Reply> replies = {
        {.status = 500},
        {.body = R"({"expires_in": 5, "access_token": "first-secret"})"},
        {.body = R"({"result": ["bus, \u4f60\u597d", "other"], "err_msg": "success.", "err_no": 0})"},
        {.body = "<html>"},
        {.body = R"({"err_no": 3401})"},
        {.body = R"({"access_token": "second-secret"})"},
        {.body = R"({"err_no": 0, "result": ["again"]})"},
        {.body = "say \"hi\"\nworld"},
    };
    HttpServer server([&, next = size_t(0)](const HttpServer::Request&) mutable { return replies.at(next++); });
    GameRun game(withSteps(server, R"(
            os.link(path, 'a.pcm')
            for step, file in enumerate([path] * 4 + ['a.pcm', 'none', path]):
                if step == 6: recognition.SetVrSelect(2)
                started = recognition.StartVR(file)
                while recognition.GetVRStatus(file) == -2: yield
                Say('step', step, started, recognition.GetVRStatus(file), '<%s>' % recognition.GetVRResult(file))
        )"));
    game.resource("Resources/ini/voice.ini",
                  "[Default]\nUrl=" + server.url("/vr") + "\nClientUrl=" + server.url("/token") +
                      "\nDictationUrl=" + server.url("/dictation") +
                      "\nClientId=id\nClientSecret=client-secret\nAppId=app\nAppKey=app-secret\n");
    game.run();
    for (const char* line :
         {"step 0 1 14 <>", "step 1 1 12 <bus, 你好>", "step 2 0 14 <>", "step 3 0 14 <>", "step 4 1 12 <again>",
          "step 5 -1 14 <>", R"(step 6 0 12 <{"err_msg":"success.","err_no":0,"result":["say \"hi\"","world"]}>)"}) {
        EXPECT_THAT(game.log(), HasSubstr(line));
    }
    EXPECT_THAT(game.log(), Not(HasSubstr("-secret")));

    const auto requests = server.requests();
    ASSERT_EQ(requests.size(), replies.size());
    EXPECT_EQ(requests[1].path, "/token?grant_type=client_credentials&client_id=id&client_secret=client-secret");
    EXPECT_EQ(requests[2].path, "/vr?lan=zh&cuid=9991pizgon&token=first-secret");
    EXPECT_EQ(requests[2].body, voiceFile);
    EXPECT_EQ(requests[6].header("Content-Type"), "audio/pcm; rate=8000");
    EXPECT_EQ(requests[6].body, voiceFile);
    EXPECT_EQ(requests[7].path, "/dictation?appId=app&appKey=app-secret&id=0000000001");
    const std::string tokenFile = game.resources() + "Resources/ini/vrtoken2.ini";
    EXPECT_THAT(engine::readPlainFile(tokenFile).value_or(""), testing::EndsWith(" second-secret"));
    EXPECT_EQ(std::filesystem::status(tokenFile).permissions(), std::filesystem::perms(0600));
}

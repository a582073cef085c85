#include <gmock/gmock.h>

#include "NetworkTest.h"
#include "files/FileUtils.h"
#include "network/http/HttpClient.h"
#include "platform/Host.h"
#include "support/HttpServer.h"
#include "support/files.h"

using namespace engine;
using namespace engine::network;

namespace {

HttpServer::Reply answer(const HttpServer::Request& request) {
    if (request.path == "/hang") return {.body = "late", .cutAfter = 0, .hangs = true};
    if (request.path == "/moved") return {.status = 302, .headers = {"Location: /there"}};
    if (request.path == "/secret") return {.status = 302, .headers = {"Location: file:///etc/passwd"}};
    if (request.path == "/204" || request.path == "/404") return {.status = std::stoi(request.path.substr(1))};
    return {.body = request.method + " " + request.path + " " + request.header("Mark") + request.body,
            .headers = {"Set-Cookie: seen=1"}};
}

class HttpTest : public NetworkTest {
protected:
    void SetUp() override {
        NetworkTest::SetUp();
        set("url", PyString_FromString(server.url().c_str()));
        play(R"(
            request = C_object.CHttpRequestObject()
            request.SetCallback(lambda *values: calls.append(values))
            def ask(address, method='GET', body='', headers=[], meanwhile=lambda: None, **options):
                request.SendRequest(address, headers, body, 30, method, 'tag', **options)
                meanwhile()
                until(lambda: calls)
                return taken()[0]
        )");
    }
    void TearDown() override {
        HttpClient::destroyInstance();
        NetworkTest::TearDown();
    }

    HttpServer server{answer};
};

}  // namespace

TEST_F(HttpTest, SendsEachMethodAndTellsWhatCameOfIt) {
    play(R"(
        for arguments, success, text, code in [
            (('/a', 'target', 'unsent', ['', 'Mark: m']), 1, 'GET /a m', 200),
            (('/a', 'Post', '\0zero'), 1, 'POST /a \0zero', 200),
            (('/a', 'POST', ''), 1, 'POST /a ', 200),
            (('/a', 'put', 'x'), 1, 'PUT /a x', 200),
            (('/moved', 'DELETE'), 1, 'DELETE /there ', 200),
            (('/moved', 'POST'), 0, '', 302),
            (('/204',), 0, '', 204),
            (('/404',), 0, 'The requested URL returned error: 404', -1),
        ]:
            check(ask(url + arguments[0], *arguments[1:]), (success, text, 'tag', code))
        for address in 'file:///etc/passwd', url + '/secret':
            assert 'Protocol "file"' in ask(address)[1]
        assert 'timed out' in ask(url + '/hang', readTimeOut=1)[1]
        request.SetReturnHeader(1)
        assert 'Set-Cookie: seen=1\r\n' in ask(url + '/a')[3]
    )");
    EXPECT_EQ(eval("request.SendRequest(url, None, '', 1, 'GET', '')"), "TypeError");
    EXPECT_EQ(eval("request.SendRequest(url, [1], '', 1, 'GET', '')"), "TypeError");
}

TEST_F(HttpTest, FallsBackOnAnAddressAndKeepsNameAndPort) {
    play(R"(
        webPort = url.split(':')[2]
        check(ask('http://%s:%s/a' % (unknownHost, webPort), ip='127.0.0.1')[0], 1)
        check(ask('http://%s/a' % unknownHost, ip='127.0.0.1:' + webPort)[0], 1)
        check(ask(url + '/a', ip='127.0.0.2:1')[0], 1)
        check(ask('http://%s/a' % unknownHost, proxy=url)[1], 'GET http://%s/a ' % unknownHost)
    )");
    ASSERT_EQ(server.requests().size(), 4u);
    EXPECT_THAT(server.requests()[0].header("Host"), testing::EndsWith(".invalid:" + std::to_string(server.port())));
}

TEST_F(HttpTest, TheFifthRequestAtOnceWaitsInTheQueueAndClearingDropsAll) {
    play(R"(
        import weakref
        def hang(count):
            for i in range(count): request.SendRequest(url + '/hang', [], '', 30, 'GET', 'hang')
        hang(4)
        for tag in 'abcdef': request.SendRequest(url + '/a', [], '', 30, 'GET', tag)
        until(lambda: len(calls) == 6)
        check([call[2] for call in taken()], list('abcdef'))

        hang(2)
        callback = note('dropped')
        request.SetCallback(callback)
        callback, request = weakref.ref(callback), None
        assert callback()
        C_object.CHttpRequestObject.ClearHttpClient()
        check(callback(), None)

        request = C_object.CHttpRequestObject()
        request.SetCallback(lambda *values: calls.append(values) or request.ClearHttpClient())
        check(ask(url + '/a', simultaneous=1)[0], 1)
    )");
}

TEST_F(HttpTest, KeepsCookiesInTheFileItIsGiven) {
    HttpClient::getInstance()->setCookieFile((folder + "cookies").c_str());
    play(" ask(url + '/a'); ask(url + '/b')");
    EXPECT_EQ(server.requests().at(1).header("Cookie"), "seen=1");
}

TEST_F(HttpTest, TrustsOnlyKnownCertificatesForTheRightName) {
    host::runProgram({"openssl", "req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:prime256v1", "-nodes",
                      "-subj", "/CN=localhost", "-keyout", folder + "key", "-out", folder + "certificate"});
    play(R"(
        import ssl
        def serve():
            try:
                peer = ssl.wrap_socket(accept(), folder + 'key', folder + 'certificate', server_side=True)
                if peer.recv(4096): peer.sendall('HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nhi')
            except socket.error:
                pass
        def trusted(host, **options):
            return ask('https://%s:%d/' % (host, port), meanwhile=serve, **options)[0]
        check([trusted('localhost'), trusted('127.0.0.1', sslVerify=0),
               trusted('localhost', sslCAFilename=folder + 'certificate')], [0, 1, 1])
    )");
    writeFile(folder + "ini/certificates.pem", readFile(folder + "certificate"));
    FileUtils::getInstance()->addSearchPath(folder);
    EXPECT_EQ(eval("trusted('localhost'), trusted('127.0.0.1')"), "(1, 0)");
    FileUtils::destroyInstance();
}

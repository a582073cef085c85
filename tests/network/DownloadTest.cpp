#include "NetworkTest.h"
#include "support/HttpServer.h"

namespace {

/// The path's first part says how the server behaves.
HttpServer::Reply serveFile(const HttpServer::Request& request) {
    std::string content;
    for (int i = 0; i < 1000; ++i) content += std::to_string(1000 + i);
    const auto is = [&](const char* kind) { return request.path.starts_with(kind); };
    if (is("/missing/")) return {.status = 404};
    if (is("/choices/")) return {.status = 300, .body = "a page"};
    if (is("/empty/")) return {};
    if (is("/cut/")) return {.body = content, .cutAfter = 1000};
    if (is("/hang/")) return {.body = content, .cutAfter = 1000, .hangs = true};
    if (is("/named/"))
        return {.body = content, .headers = {"Content-Disposition: attachment; filename=" + request.header("Name")}};

    const std::string range = request.header("Range");
    if (range.empty() || is("/whole/")) return {.body = content};
    const size_t start = std::stoul(range.substr(6));
    if (start >= content.size()) return {.status = 416};
    return {206, content.substr(start), {"Content-Range: bytes " + std::to_string(start) + "-3999/4000"}};
}

class DownloadTest : public NetworkTest {
protected:
    void SetUp() override {
        NetworkTest::SetUp();
        set("url", PyString_FromString(server->url().c_str()));
        play(R"(
            content = ''.join(map(str, range(1000, 2000)))
            def files():
                return dict((name, open(folder + name).read()) for name in os.listdir(folder))
            def leave(files):
                for name in os.listdir(folder): os.remove(folder + name)
                for name, data in files.items(): open(folder + name, 'w').write(data)

            progress = []
            downloader = C_object.CDownloader()
            downloader.SetCallbackFunc(note('done'), note('failed'), lambda *values: progress.append(values))
            def download(path, **options):
                downloader.PerformDownload(url + path, folder[:-1], **options)
                until(lambda: calls)
                return taken()[0]

            def queue(paths, mark='', **options):
                C_sys.DownLoadByQueue([url + path for path in paths], note('done' + mark), note('end' + mark),
                                      note('failed' + mark), progress.append, folder, **options)
        )");
    }

    std::optional<HttpServer> server{serveFile};
};

}  // namespace

TEST_F(DownloadTest, GoesOnWhereItStopped) {
    play(R"(
        check(download('/cut/a.dat')[:2], ('failed', 'a.dat.tmp'))
        check(files(), {'a.dat.tmp': content[:1000]})
        check(download('/file/a.dat'), ('done', 'a.dat'))
        check((files(), progress[-1][0], progress[-1][1] > 1000), ({'a.dat': content}, 4000, True))
    )");
    EXPECT_EQ(server->requests().at(1).header("Range"), "bytes=1000-");
}

TEST_F(DownloadTest, StartsAnewWhenWhatIsThereIsOfNoUse) {
    play(R"(
        for path, name, size in [('/whole/a.dat', 'a.dat', 1000), ('/whole/a.dat', 'a.dat', 4000),
                                 ('/file/a.dat', 'a.dat', 4000), ('/file/get?id=5', 'download.temp', 1000)]:
            leave({name + '.tmp': '?' * size})
            check((download(path), files()), (('done', name), {name: content}))
    )");
}

TEST_F(DownloadTest, TheServerNamesTheFileButNeverItsFolder) {
    play(R"(
        for offered, given, name in [('"real.bin"; size=1', '', 'real.bin'), ('../../x', '', 'x'), (r'..\y', '', 'y'),
                                     ('..', '', 'a.zip'), ('/', '', 'a.zip'), ('real.bin', 'mine', 'mine')]:
            leave({})
            check(download('/named/a.zip', saveFileName=given, headerList=['Name: ' + offered]), ('done', name))
            check(files(), {name: content})
    )");
}

TEST_F(DownloadTest, SucceedsOnlyWithTheFileInItsPlace) {
    play(R"(
        check(download('/missing/a.dat'), ('failed', 'a.dat.tmp', 'The requested URL returned error: 404', 404))
        check(download('/choices/a.dat', headerList=None)[::3], ('failed', 300))
        check((download('/empty/b.dat'), files()), (('done', 'b.dat'), {'b.dat': ''}))
        os.mkdir(folder + 'c.dat')
        check(download('/file/c.dat')[:3], ('failed', 'c.dat.tmp', "Can't save c.dat: Is a directory"))
        check(download('/file/d.dat', saveFileName='no/folder')[0], 'failed')
    )");
}

TEST_F(DownloadTest, ARunningDownloadKeepsItsOwnDownloaderAndTakesANewSpeed) {
    play(R"(
        check(downloader.SetMaxDownloadSpeed(5000), 0)
        downloader.PerformDownload(url + '/hang/a.dat', folder)
        other = C_object.CDownloader()
        other.SetCallbackFunc(None, None, note('other'))
        until(lambda: progress)
        check([progress[0][0], downloader.SetMaxDownloadSpeed(0), downloader.SetMaxDownloadSpeed(5000)], [4000, 0, 1])
        del downloader
    )");
    server.reset();
    play(" until(lambda: calls); check([call[0] for call in calls], ['failed'])");
}

TEST_F(DownloadTest, QueuesTakeTurnsAndStopAtTheirFirstFailure) {
    play(R"(
        leave({'good.dat': 'old', 'first.tmp': 'stale'})
        queue(['/file/a.dat', '/file/b.dat', '/cut/good.dat', '/file/never.dat'], fileNameList=['first'])
        queue([], '2')
        C_sys.DownLoadByQueueBackground([url + '/missing/c.dat'], None, note('end3'), note('failed3'), None, folder,
                                        1, '', '', '', '', '')
        until(lambda: ('end3',) in calls)
        check([call[:2] + call[3:] for call in calls],
              [('done', 'first'), ('done', 'b.dat'), ('failed', 'good.dat', -1), ('end',), ('end2',),
               ('failed3', 'c.dat', 404), ('end3',)])
        check(files(), {'first': content, 'b.dat': content, 'good.dat': 'old', 'good.dat.tmp': content[:1000]})
        assert progress == sorted(progress) and 0 < progress[0] <= 0.25 and 0.5 < progress[-1] < 0.75, progress
    )");
    EXPECT_EQ(eval("C_sys.DownLoadByQueue(None, 0, 0, 0, 0, folder)"), "TypeError");
}

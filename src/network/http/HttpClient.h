#pragma once

#include <string>

#include "network/Errand.h"
#include "network/http/HttpResponse.h"
#include "network/http/WorkerQueue.h"

namespace engine::network {

/// Performs requests on other threads and calls their callbacks on the main thread, which is also the only one that
/// may use it. It ends with the scripts.
class HttpClient {
public:
    static HttpClient* getInstance();
    /// Requests under way are released without their callback, unless they need an answer; their transfers end by
    /// themselves.
    static void destroyInstance();

    /// After those sent before.
    void send(HttpRequest* request);
    /// At once, unless four such requests are under way: then as `send` does.
    void sendOnOwnThread(HttpRequest* request);

    /// Cookies are kept in this file from now on; null names "cookieFile.txt" in the writable folder.
    void setCookieFile(const char* path);
    const std::string& getCookieFile() const { return _cookieFile; }

private:
    std::function<void()> makeTask(HttpRequest& request, bool onOwnThread);
    void deliver(HttpResponse& response, bool fromOwnThread);

    Errands<RefPtr<HttpRequest>> _underWay;
    WorkerQueue _queue;
    int _ownThreads = 0;
    std::string _cookieFile;
};

}  // namespace engine::network

#pragma once

#include <map>
#include <string>

#include "base/Ref.h"
#include "script/PyOwned.h"

namespace engine {

namespace network {
struct HttpResponse;
}

/// Carries voice files to a voice server and back. Scripts poll a status for each local path. Main thread.
class SimpleSpeechHttpEngine : public Ref {
public:
    enum Status {
        WAITING = 0,  ///< For the recording to be saved; also the answer for an unknown path.
        UNDER_WAY = 1,
        DONE = 100,
        FAILED = -1,
        UPLOAD_BROKE = -2,
        DOWNLOAD_BROKE = -1001,
    };

    static SimpleSpeechHttpEngine* getInstance();
    static void destroyInstance();
    ~SimpleSpeechHttpEngine() override;

    /// Refuses a file that plays longer than it was recorded.
    bool upload(const std::string& path, const std::string& url);
    /// 0, or why the file can't be sent.
    int uploadEx(const std::string& path, const std::string& url);
    /// Starts an upload whose recording has been saved meanwhile.
    int getUploadStatus(const std::string& path);
    void clearUploadStatus(const std::string& path) { _uploads.erase(path); }
    /// Once it is done: where the server keeps the file.
    std::string getUploadUrl(const std::string& path) const;

    /// The two differ in what they log.
    void download(const std::string& path, const std::string& url);
    void downloadEx(const std::string& path, const std::string& url);
    /// Starts a download over whose status was cleared.
    int getDownloadStatus(const std::string& path);
    void clearDownloadStatus(const std::string& path);

    /// Seconds for a whole download.
    int getOutTime() const { return _outTime; }
    void setOutTime(int seconds) { _outTime = seconds; }
    /// Kept for the scripts; nothing of it is called.
    void registerCallbackObj(PyObject* object) { _callbackObject = PyOwned::share(object); }

private:
    struct Transfer {
        int status = WAITING;
        std::string url = {};
    };

    bool waitForRecording(const std::string& path, const std::string& url);
    bool startUpload(const std::string& path, const std::string& url);
    void onUpload(const std::string& path, const network::HttpResponse& response);
    void startDownload(const std::string& path, const std::string& url);
    void onDownload(const std::string& path, int status);

    std::map<std::string, Transfer> _uploads, _downloads;
    int _outTime = 60000;
    PyOwned _callbackObject;
};

}  // namespace engine

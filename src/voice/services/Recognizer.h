#pragma once

#include <optional>
#include <string>

#include "base/Ref.h"
#include "network/http/HttpResponse.h"

namespace engine {

/// A web service that turns a voice file into text. Whatever fails, each start is answered once, to
/// SimpleVoiceRecognitionEngine; at once when nothing can be sent. Main thread.
class Recognizer : public Ref {
public:
    /// 0 when the file is sent, -1 when it can't be, above 0 while it waits.
    virtual int startVR(const std::string& path) = 0;

    std::string url;
    /// Who asks.
    std::string cuid;
    std::string language;
    /// Seconds for a whole request.
    int timeLimit = 60;

protected:
    /// A file whose name ends in "pcm" is sent as it is; of any other, the bare AMR stream.
    static bool isPcm(const std::string& path) { return path.ends_with("pcm"); }
    /// For the log.
    static std::string withoutSecrets(const std::string& address);
    /// Without a text it has failed.
    static void report(const std::string& path, const std::optional<std::string>& text);

    /// A new label for a request, as the log shows it.
    std::string nextTag(const std::string& path);
    /// Returns as `startVR` does.
    int post(const std::string& path, const std::string& address, std::vector<std::string> headers);
    /// The text of a reply, or none. `name` is the file's, for the log.
    virtual std::optional<std::string> onVRResult(const std::string& name, const network::HttpResponse& response) = 0;

private:
    int _sequence = 0;
};

}  // namespace engine

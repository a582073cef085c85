#pragma once

#include <map>
#include <optional>
#include <string>

#include "base/Ref.h"

namespace engine {

class Recognizer;

/// Has voice files turned into text by the selected service, once they are saved. Scripts poll a status for each path.
/// Main thread.
class SimpleVoiceRecognitionEngine : public Ref {
public:
    enum Status { UNKNOWN = -3, SENT = -2, WAITING = -1, RECOGNISED = 12, FAILED = 14 };
    static constexpr int DICTATION = 2, WHOLE_REPLY = 1;
    /// DICTATION, or anything else for the cloud service.
    static inline int vrSelect = 0;
    /// WHOLE_REPLY, or anything else for the text in it.
    static inline int vrType = 0;

    static SimpleVoiceRecognitionEngine* getInstance();
    static void destroyInstance();
    static Recognizer& getSelected();

    /// -1 for a refused file, 0 for one that waits for its recording, else what the service's start gives.
    int startVR(const std::string& path);
    /// Sends a file whose recording has been saved meanwhile.
    int getVRStatus(const std::string& path);
    std::string getVRResult(const std::string& path);
    /// The answers that came since one of the three above was last called.
    const std::string& getVRError() const { return _logText; }
    void removeVR(const std::string& path) { _requests.erase(path); }

    /// A service's answer; without a text it has failed.
    void onResult(const std::string& path, const std::optional<std::string>& text);

private:
    struct Request {
        Status status = UNKNOWN;
        std::string text;
    };

    int sendWhenSaved(const std::string& path);

    std::map<std::string, Request> _requests;
    std::string _logText;
};

}  // namespace engine

#pragma once

#include "voice/services/Recognizer.h"

namespace engine {

/// The dictation service, which takes an application's id and key and answers in plain lines. They are handed on in
/// the JSON of the cloud service. It lives as long as the process.
class NuanceEngine : public Recognizer {
public:
    static NuanceEngine* getInstance();

    int startVR(const std::string& path) override;

    std::string appId, appKey;

private:
    NuanceEngine();
    std::optional<std::string> onVRResult(const std::string& name, const network::HttpResponse& response) override;
};

}  // namespace engine

#include "voice/services/Recognizer.h"

#include "base/utils.h"
#include "network/http/HttpClient.h"
#include "voice/messages/voiceFiles.h"
#include "voice/services/SimpleVoiceRecognitionEngine.h"

namespace engine {

using namespace network;

std::string Recognizer::withoutSecrets(const std::string& address) {
    const size_t query = address.find('?');
    return query == address.npos ? address : address.substr(0, query) + "?***";
}

void Recognizer::report(const std::string& path, const std::optional<std::string>& text) {
    SimpleVoiceRecognitionEngine::getInstance()->onResult(path, text);
}

std::string Recognizer::nextTag(const std::string& path) {
    _sequence = (_sequence + 1) % 9999;
    return GetFileNamePart(std::to_string(10000 + _sequence).substr(1) + path);
}

int Recognizer::post(const std::string& path, const std::string& address, std::vector<std::string> headers) {
    const std::string file = readVoiceFile(path);
    const auto request = RefPtr<HttpRequest>::adopt(new HttpRequest);
    request->data = isPcm(path) ? file : amrStreamOf(file, path);
    if (request->data.empty() || address.empty() || address.starts_with('?')) {
        report(path, {});
        return -1;
    }

    request->type = HttpRequest::Type::POST;
    request->url = address;
    request->headers = std::move(headers);
    request->connectTimeOut = request->readTimeOut = timeLimit;
    request->needsAnswer = true;
    request->callback = [self = RefPtr(this), path](HttpClient*, HttpResponse* response) {
        report(path, self->onVRResult(GetFileNamePart(path), *response));
    };
    HttpClient::getInstance()->send(request);
    return 0;
}

}  // namespace engine

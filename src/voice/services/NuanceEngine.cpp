#include "voice/services/NuanceEngine.h"

#include "base/log.h"
#include "base/utils.h"
#include "voice/services/serviceReplies.h"
#include "voice/voiceSetting.h"

namespace engine {

NuanceEngine* NuanceEngine::getInstance() {
    static auto* const instance = new NuanceEngine;
    return instance;
}

NuanceEngine::NuanceEngine() : appId(voiceSetting("AppId")), appKey(voiceSetting("AppKey")) {
    url = voiceSetting("DictationUrl");
    cuid = "0000000001";
    language = "cn_MA";
}

int NuanceEngine::startVR(const std::string& path) {
    const auto query = [&](const std::string& key) { return "?appId=" + appId + "&appKey=" + key + "&id=" + cuid; };
    log("NuanceEngine::startVR=%s", GetFileNamePart(path).c_str());
    log("NuanceEngine::startVR tag=%s", nextTag(path).c_str());
    log("NuanceEngine::startVR url=%s", (withoutSecrets(url) + query("***")).c_str());
    return post(path, url + query(appKey),
                {"Accept-Language: " + language, "Accept: application/xml", "Accept-Topic: Dictation",
                 "Transfer-Encoding: chunked",
                 isPcm(path) ? "Content-Type: audio/x-wav;codec=pcm;bit=16;rate=8000" : "Content-Type: audio/amr"});
}

std::optional<std::string> NuanceEngine::onVRResult(const std::string& name, const network::HttpResponse& response) {
    if (response.code == 200) {
        log("NuanceEngine::onVRResult=%s,%s", name.c_str(), response.data.c_str());
        return rebuildResult(response.data);
    }
    log("NuanceEngine::onVRResult=%s,%ld", name.c_str(), response.code);
    log("NuanceEngine::onVRResult x =%s,%s", name.c_str(), response.succeeded ? response.data.c_str() : "fail");
    return {};
}

}  // namespace engine

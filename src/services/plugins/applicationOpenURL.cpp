#include "services/plugins/applicationOpenURL.h"

#include "scene/Director.h"
#include "services/plugins/PluginShare.h"

namespace engine {

bool applicationOpenURL(const std::string& url, const std::string& source) {
    return plugin::PluginShare::handleOpenURL(url, source) ||
           Director::getInstance()->getScriptHooks().openUrl(url, source);
}

bool applicationOpenURL(const plugin::PluginParam& application, const std::string& url, const std::string& source,
                        const plugin::PluginParam& annotation) {
    return plugin::PluginShare::handleOpenURL(application, url, source, annotation) ||
           Director::getInstance()->getScriptHooks().openUrl(url, source);
}

}  // namespace engine

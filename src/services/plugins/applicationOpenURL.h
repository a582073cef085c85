#pragma once

#include <string>

#include "services/plugins/PluginParam.h"

// Where an address arrives that the game was opened with. The sharing plug-ins are asked first, since it may be their
// service's answer; the scripts' hook hears of the rest, and may refuse it.

namespace engine {

bool applicationOpenURL(const std::string& url, const std::string& source);
bool applicationOpenURL(const plugin::PluginParam& application, const std::string& url, const std::string& source,
                        const plugin::PluginParam& annotation);

}  // namespace engine

#include "voice/voiceSetting.h"

#include "files/FileUtils.h"
#include "files/IniDocument.h"

namespace engine {

std::string voiceSetting(const char* key) {
    IniDocument settings;
    settings.load(FileUtils::getInstance()->getResourceRootPath() + "ini/voice.ini");
    const std::string* value = settings.getValue("Default", key);
    return value ? *value : "";
}

}  // namespace engine

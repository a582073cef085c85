#include "voice/messages/amrFormat.h"

#include "base/log.h"

namespace engine {

void logAmrError(const char* text) {
    logError("[Amr Error]%s", text);
}

void logAmrError(const char* text, int code) {
    logError("[Amr Error]%s, %d", text, code);
}

}  // namespace engine

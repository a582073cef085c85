#include "platform/MessageBox.h"

#include <cstdlib>
#include <thread>

#include "platform/Host.h"
#include "platform/WindowListener.h"

namespace engine {

void MessageBox(const std::string& message, const std::string& title) {
    if (windowListener().isGameWindowOpen()) {
        std::thread([message, title] { host::alert(message, title); }).detach();
        return;
    }
    host::alert(message, title);
    std::exit(EXIT_FAILURE);
}

}  // namespace engine

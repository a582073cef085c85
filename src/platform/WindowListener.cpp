#include "platform/WindowListener.h"

namespace engine {

static WindowListener nobody;
static WindowListener* current = &nobody;

WindowListener& windowListener() {
    return *current;
}
void setWindowListener(WindowListener* listener) {
    current = listener ? listener : &nobody;
}

}  // namespace engine

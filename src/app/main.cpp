#include <cstdio>

#include "app/AppDelegate.h"
#include "audio/AudioDevice.h"
#include "base/freedMemory.h"
#include "base/mainThread.h"

int main() {
    // A log that goes to a file or another program arrives line by line, and whole when the game crashes.
    std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);
    engine::setMainThread();
    engine::keepFreedMemory();
    engine::AudioDevice::configure();
    engine::AppDelegate application;
    return application.run();
}

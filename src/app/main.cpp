#include <cstdio>

#include "app/AppDelegate.h"

int main() {
    // A log that goes to a file or another program arrives line by line, and whole when the game crashes.
    std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);
    engine::AppDelegate application;
    return application.run();
}

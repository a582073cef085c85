#pragma once

#include <random>

namespace engine {

/// Holds the one random engine of the process. Draw from it on the main thread only.
class RandomHelper {
public:
    static std::mt19937& getEngine() {
        static std::mt19937 engine{std::random_device("/dev/urandom")()};
        return engine;
    }
};

}  // namespace engine

#include "audio/NotificationCenter.h"

namespace engine {

NotificationCenter& NotificationCenter::getInstance() {
    static NotificationCenter center;
    return center;
}

void NotificationCenter::addObserver(const void* observer, const std::string& name, std::function<void()> callback) {
    _callbacks[name][observer] = std::move(callback);
}

void NotificationCenter::removeObserver(const void* observer) {
    for (auto& [name, observers] : _callbacks) observers.erase(observer);
}

void NotificationCenter::post(const std::string& name) {
    const auto& present = _callbacks[name];
    const auto observers = present;  // A callback may remove any of them.
    for (const auto& [observer, callback] : observers) {
        if (present.contains(observer)) callback();
    }
}

}  // namespace engine

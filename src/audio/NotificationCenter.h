#pragma once

#include <functional>
#include <map>
#include <string>

namespace engine {

inline constexpr char kCDN_BadAlContext[] = "kCDN_BadAlContext";
inline constexpr char kCDN_AsynchLoadComplete[] = "kCDN_AsynchLoadComplete";
inline constexpr char kCDN_AudioManagerInitialised[] = "kCDN_AudioManagerInitialised";
inline constexpr char audioDeviceOpened[] = "AudioDeviceOpened";
// The application posts these.
inline constexpr char applicationWillResignActiveNotification[] = "UIApplicationWillResignActiveNotification";
inline constexpr char applicationDidBecomeActiveNotification[] = "UIApplicationDidBecomeActiveNotification";
inline constexpr char applicationWillTerminateNotification[] = "UIApplicationWillTerminateNotification";

/// News by name, for those who want to hear of effects and music. Main thread only.
class NotificationCenter {
public:
    static NotificationCenter& getInstance();

    /// The observer only names the callback, for its removal.
    void addObserver(const void* observer, const std::string& name, std::function<void()> callback);
    void removeObserver(const void* observer);
    void post(const std::string& name);

private:
    std::map<std::string, std::map<const void*, std::function<void()>>> _callbacks;
};

}  // namespace engine

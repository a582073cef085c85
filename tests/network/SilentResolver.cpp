#include "SilentResolver.h"

#include <dlfcn.h>
#include <netdb.h>

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <string_view>

static std::mutex mutex;
static std::condition_variable changed;
static bool isSilent = false;

SilentResolver::SilentResolver() {
    const std::lock_guard lock(mutex);
    isSilent = true;
}

SilentResolver::~SilentResolver() {
    const std::lock_guard lock(mutex);
    isSilent = false;
    changed.notify_all();
}

/// Stands before the C library's. A caller that may not wait is let go after ten seconds, as by the real one.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* hints, addrinfo** result) {
    static const auto real = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    const bool isAnswered = !host || !std::string_view(host).ends_with(".silent") || hints->ai_flags & AI_NUMERICHOST;
    if (isAnswered) return real(host, service, hints, result);
    std::unique_lock lock(mutex);
    changed.wait_for(lock, std::chrono::seconds(10), [] { return !isSilent; });
    return EAI_AGAIN;
}

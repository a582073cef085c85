#include "platform/machine.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/statvfs.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <vector>

#include "base/log.h"
#include "files/MD5.h"
#include "files/lowerCase.h"

namespace engine::machine {

namespace fs = std::filesystem;

static std::string firstLine(const std::string& path) {
    std::ifstream file(path);
    std::string line;
    std::getline(file, line);
    line.erase(std::min(line.size(), line.find('\0')));  // The firmware's own texts end with one.
    return line;
}

std::string systemVersion() {
    std::string name;
    std::ifstream file("/etc/os-release");
    for (std::string line; std::getline(file, line);) {
        if (line.starts_with("PRETTY_NAME=")) name = line.substr(12);
    }
    std::erase(name, '"');
    utsname kernel;
    if (uname(&kernel) != 0) return name;
    return name + (name.empty() ? "" : ", ") + kernel.sysname + " " + kernel.release;
}

std::string model() {
    for (const char* path : {"/sys/class/dmi/id/product_name", "/proc/device-tree/model"}) {
        const std::string name = firstLine(path);
        if (!name.empty()) return name;
    }
    utsname kernel;
    return uname(&kernel) == 0 ? kernel.machine : "";
}

std::string hostName() {
    utsname kernel;
    return uname(&kernel) == 0 ? kernel.nodename : "";
}

std::string identity() {
    // The machine's own number is a secret between it and its programs: what leaves here can't be traced back to it.
    const std::string number = firstLine("/etc/machine-id");
    return number.empty() ? "" : MD5("zuZezi machine " + number).toString();
}

std::string processNames() {
    std::vector<int> processes;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator("/proc", error)) {
        const std::string name = entry.path().filename();
        if (std::ranges::all_of(name, [](char letter) { return letter >= '0' && letter <= '9'; })) {
            processes.push_back(std::stoi(name));
        }
    }
    if (error) log("GetProcessName failed! sysctl error :%s", error.message().c_str());
    std::ranges::sort(processes);
    std::string names;
    for (const int process : processes) {
        const std::string folder = "/proc/" + std::to_string(process);
        // The system's own threads stand there too, but were never started with a command.
        if (firstLine(folder + "/cmdline").empty()) continue;
        const std::string name = firstLine(folder + "/comm");
        if (!name.empty()) names += (names.empty() ? "" : ";") + lowerCase(name);
    }
    return names;
}

std::string filesInPath(const std::string& folder) {
    std::string names;
    std::error_code error;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) {
        names += entry.path().filename().string() + "\n";
    }
    if (error) log("GetFilesInPath err:%s", error.message().c_str());
    return names;
}

uint64_t usedMemory() {
    std::ifstream file("/proc/self/statm");
    uint64_t total = 0, resident = 0;
    file >> total >> resident;
    return resident * sysconf(_SC_PAGESIZE);
}

uint64_t availableMemory() {
    std::ifstream file("/proc/meminfo");
    for (std::string line; std::getline(file, line);) {
        // Free pages alone would be next to nothing: the rest caches files and is given up on demand.
        uint64_t kilobytes;
        if (std::sscanf(line.c_str(), "MemAvailable: %lu", &kilobytes) == 1) return kilobytes * 1024;
    }
    std::printf("get available memory error!\n");
    return 0;
}

uint64_t physicalMemory() {
    return static_cast<uint64_t>(std::max(0L, sysconf(_SC_PHYS_PAGES))) * sysconf(_SC_PAGESIZE);
}

uint64_t freeDiskSpace() {
    struct statvfs disk;
    return statvfs("/var", &disk) == 0 ? static_cast<uint64_t>(disk.f_bavail) * disk.f_frsize : 0;
}

/// The interface of the default route; empty without one.
static std::string outwardInterface() {
    std::ifstream routes("/proc/net/route");
    std::string best;
    unsigned long bestMetric = 0;
    for (std::string line; std::getline(routes, line);) {
        char name[IFNAMSIZ];
        unsigned long destination, metric, mask;
        if (std::sscanf(line.c_str(), "%15s %lx %*x %*x %*d %*d %lu %lx", name, &destination, &metric, &mask) != 4)
            continue;
        if (destination != 0 || mask != 0 || (!best.empty() && metric >= bestMetric)) continue;
        best = name;
        bestMetric = metric;
    }
    if (!best.empty()) return best;

    std::ifstream newerRoutes("/proc/net/ipv6_route");
    for (std::string line; std::getline(newerRoutes, line);) {
        std::istringstream words(line);
        std::string destination, prefix, word, name;
        words >> destination >> prefix;
        while (words >> word) name = word;
        // Machines without a way out have such a route to nowhere.
        if (prefix == "00" && destination.find_first_not_of('0') == std::string::npos && name != "lo") return name;
    }
    return "";
}

bool isOnline() {
    return !outwardInterface().empty();
}

std::string hardwareAddress() {
    const std::string name = outwardInterface();
    std::string address = name.empty() ? "" : firstLine("/sys/class/net/" + name + "/address");
    if (name.empty()) log("Error: if_nametoindex error/n");
    std::erase(address, ':');
    return address;
}

std::string localAddress() {
    const std::string name = outwardInterface();
    ifaddrs* interfaces = nullptr;
    if (name.empty() || getifaddrs(&interfaces) != 0) return "0.0.0.0";
    std::string addresses[2];
    for (const ifaddrs* entry = interfaces; entry; entry = entry->ifa_next) {
        if (!entry->ifa_addr || name != entry->ifa_name || !(entry->ifa_flags & IFF_UP)) continue;
        const int family = entry->ifa_addr->sa_family;
        const void* bytes = family == AF_INET ? &reinterpret_cast<sockaddr_in*>(entry->ifa_addr)->sin_addr
                            : family == AF_INET6
                                ? static_cast<void*>(&reinterpret_cast<sockaddr_in6*>(entry->ifa_addr)->sin6_addr)
                                : nullptr;
        char text[INET6_ADDRSTRLEN];
        if (bytes && inet_ntop(family, bytes, text, sizeof text)) addresses[family == AF_INET6] = text;
    }
    freeifaddrs(interfaces);
    if (!addresses[0].empty()) return addresses[0];
    return addresses[1].empty() ? "0.0.0.0" : addresses[1];
}

}  // namespace engine::machine

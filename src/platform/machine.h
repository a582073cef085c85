#pragma once

#include <cstdint>
#include <string>

/// Facts about the machine and this process that scripts ask for. A text that nobody knows is empty, a number 0.
namespace engine::machine {

/// Such as "Debian GNU/Linux 12 (bookworm), Linux 6.1.0-13".
std::string systemVersion();
/// What its maker calls it, else its kind of processor.
std::string model();
std::string hostName();
/// 32 hexadecimal digits that stay the same on this machine, and that no other program knows it by.
std::string identity();
/// Of all running processes, in small letters, with ";" between them.
std::string processNames();
/// What the folder holds, each name followed by "\n".
std::string filesInPath(const std::string& folder);

// In bytes.
uint64_t usedMemory();  // By this process.
uint64_t availableMemory();
uint64_t physicalMemory();
uint64_t freeDiskSpace();

// Of the network interface that leads out.
bool isOnline();
/// 12 small hexadecimal digits.
std::string hardwareAddress();
/// An IPv4 address if there is one, else an IPv6 address, else "0.0.0.0".
std::string localAddress();

}  // namespace engine::machine

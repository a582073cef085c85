#pragma once

#include <functional>
#include <string>

namespace engine {

/// Where a log file of this name lies; empty while the folder for log files isn't known.
std::string logFilePath(const std::string& name);

/// Runs slow work on log files off the calling thread, and returns when it is done.
void performOnLogWorker(const std::function<void()>& work);

}  // namespace engine

#pragma once

#include <cstdio>
#include <functional>
#include <string>

namespace engine {

/// Where a log file of this name lies; empty while the folder for log files isn't known.
std::string logFilePath(const std::string& name);
/// Without `append` it starts empty, unless somebody writes into it. Says on the terminal when it can't be opened.
std::FILE* openLogFile(const std::string& path, bool append);

/// Runs slow work on log files off the calling thread, and returns when it is done.
void performOnLogWorker(const std::function<void()>& work);

}  // namespace engine

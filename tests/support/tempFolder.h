#pragma once

#include <string>

/// A folder for the files of this process alone, with a "/" at the end. Tests run side by side, so a fixed name in the
/// common folder would be written by several. It goes when the process ends.
const std::string& tempFolder();

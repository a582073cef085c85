#pragma once

#include <string>

/// "hero": the bone "body" shows "body.png" of "sheet.plist"; its "walk" loops in 31 frames from x 0 to 100, where it
/// tells of a "step", and back.
extern const std::string heroJson;

/// The same figures in the format of the extension. For ".csb" the JSON must have its keys in the order that the format
/// fixes. ".xml" takes only names, displays, pivots, and the times, positions and events of key frames from version 0.3
/// on.
std::string armatureFile(const std::string& json, const std::string& extension);
/// A plain ".csb" with its body compressed.
std::string compressedCsb(const std::string& plain);
/// A sheet whose picture has the sheet's name, with one frame of 8 x 8 pixels.
std::string sheetOfOneFrame(const std::string& frameName);

#pragma once

#include <string>
#include <vector>

/// What the machine and the game's bundle give: folders, languages, alerts, opening addresses.
namespace engine::host {

/// Where the running program lies.
std::string programFolder();
/// The folder that holds "Contents": ENGINE_BUNDLE, else the first such folder above the program. No slash at the end.
const std::string& bundleFolder();
/// A text of the bundle's "Contents/Info.plist", such as "CFBundleVersion"; empty when there is none.
std::string bundleInfo(const std::string& key);

std::string homeFolder();
/// Made on first use, for the files of the game that runs; the names end in "/".
std::string documentsFolder();
std::string cachesFolder();
std::string configFolder();

/// The player's preferred languages as codes ("de", "zh"), best first; never empty.
std::vector<std::string> preferredLanguages();
/// The first of them, and for Chinese how it is written: "zh-Hans" or "zh-Hant".
std::string languageTag();
/// Two capital letters, such as "AT"; empty when the player's settings name no country.
std::string countryCode();

/// What the game shall take the machine for, as its configuration says.
struct PretendedDevice {
    bool isIpad = false;
    bool isIphone5 = false;
};
inline PretendedDevice pretendedDevice;

/// Shows a message to the player, also on standard error, and waits until it is read.
void alert(const std::string& message, const std::string& title);
/// Lets the player choose a file, of these endings if any are given; empty when they don't.
std::string chooseFile(const std::string& title, const std::vector<std::string>& endings);
/// Hands an http, https or mailto address to the player's own program, without waiting for that; false for any other.
bool openAddress(const std::string& address);

/// Starts a program with an argument list, never through a shell; true when it ended with status 0. What it prints goes
/// into `output`, if there is one.
bool runProgram(const std::vector<std::string>& arguments, std::string* output = nullptr);

}  // namespace engine::host

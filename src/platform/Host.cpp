#include "platform/Host.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <thread>

#include "base/gbk.h"
#include "base/log.h"
#include "base/unicode.h"
#include "files/lowerCase.h"
#include "files/plist.h"

namespace engine::host {

namespace fs = std::filesystem;

static std::string environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

std::string programFolder() {
    std::error_code error;
    return fs::read_symlink("/proc/self/exe", error).parent_path().string();
}

static std::string findBundle() {
    std::error_code error;
    const std::string named = environment("ENGINE_BUNDLE");
    if (!named.empty()) return fs::absolute(named, error).lexically_normal().string();
    for (fs::path folder = programFolder(); folder.has_relative_path(); folder = folder.parent_path()) {
        if (fs::is_directory(folder / "Contents", error)) return folder.string();
    }
    return programFolder();
}

const std::string& bundleFolder() {
    static const std::string folder = [] {
        std::string found = findBundle();
        while (found.size() > 1 && found.back() == '/') found.pop_back();
        return found;
    }();
    return folder;
}

std::string bundleInfo(const std::string& key) {
    std::ifstream file(bundleFolder() + "/Contents/Info.plist", std::ios::binary);
    const std::string text((std::istreambuf_iterator<char>(file)), {});
    const Value info = readPlist(text);
    if (info.getType() != Value::Type::MAP) return "";
    const auto entry = info.asValueMap().find(key);
    return entry != info.asValueMap().end() && entry->second.getType() == Value::Type::STRING ? entry->second.asString()
                                                                                              : "";
}

std::string homeFolder() {
    const std::string home = environment("HOME");
    return home.empty() ? "/tmp" : home;
}

/// What tells this game from the others on the machine, as the name of a folder.
static const std::string& gameName() {
    static const std::string name = [] {
        std::string identifier = bundleInfo("CFBundleIdentifier");
        std::replace(identifier.begin(), identifier.end(), '/', '-');
        if (identifier.empty() || identifier.starts_with('.')) identifier = fs::path(bundleFolder()).filename();
        return identifier.empty() ? "game" : identifier;
    }();
    return name;
}

static std::string ownFolder(const char* variable, const char* fallback) {
    const std::string base = environment(variable);
    const fs::path folder = fs::path(base.empty() ? homeFolder() + fallback : base) / "zuZezi" / gameName();
    std::error_code error;
    fs::create_directories(folder, error);
    return folder.string() + "/";
}

std::string documentsFolder() {
    return ownFolder("XDG_DATA_HOME", "/.local/share");
}
std::string cachesFolder() {
    return ownFolder("XDG_CACHE_HOME", "/.cache");
}
std::string configFolder() {
    return ownFolder("XDG_CONFIG_HOME", "/.config");
}

/// The player's languages as the environment names them, without the encoding: "de_AT", "en".
static std::vector<std::string> locales(const std::string& names) {
    std::vector<std::string> result;
    for (size_t from = 0; from < names.size();) {
        const size_t end = std::min(names.find(':', from), names.size());
        const std::string name = names.substr(from, std::min(names.find_first_of(".@:", from), end) - from);
        if (!name.empty() && name != "C" && name != "POSIX") result.push_back(name);
        from = end + 1;
    }
    return result;
}

static std::vector<std::string> preferredLocales() {
    return locales(environment("LANGUAGE") + ":" + environment("LC_ALL") + ":" + environment("LC_MESSAGES") + ":" +
                   environment("LANG"));
}

std::vector<std::string> preferredLanguages() {
    std::vector<std::string> result;
    for (const std::string& name : preferredLocales()) result.push_back(name.substr(0, name.find('_')));
    if (result.empty()) result.push_back("en");
    return result;
}

std::string languageTag() {
    const std::vector<std::string> names = preferredLocales();
    const std::string name = names.empty() ? "en" : names.front();
    if (!name.starts_with("zh")) return name.substr(0, 2);
    for (const char* traditional : {"Hant", "TW", "HK", "MO"}) {
        if (name.find(traditional) != std::string::npos) return "zh-Hant";
    }
    return "zh-Hans";
}

std::string countryCode() {
    for (const std::string& name : locales(environment("LC_ALL") + ":" + environment("LANG"))) {
        const size_t mark = name.rfind('_');
        if (mark != std::string::npos) return name.substr(mark + 1);
    }
    return "";
}

// --- Other programs ---

/// 0 when the program can't be started. It gets none of the game's files and connections, and `output` to print to.
static pid_t startProgram(const std::vector<std::string>& arguments, int output = STDOUT_FILENO) {
    std::vector<char*> list;
    for (const std::string& argument : arguments) list.push_back(const_cast<char*>(argument.c_str()));
    list.push_back(nullptr);

    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, output, STDOUT_FILENO);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    pid_t process = 0;
    const int error = posix_spawnp(&process, list[0], &actions, nullptr, list.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (error) log("Can't start %s: %s", list[0], std::strerror(error));
    return error ? 0 : process;
}

static bool endsWell(pid_t process) {
    int status = 0;
    return process && TEMP_FAILURE_RETRY(waitpid(process, &status, 0)) == process && WIFEXITED(status) &&
           WEXITSTATUS(status) == 0;
}

bool runProgram(const std::vector<std::string>& arguments, std::string* output) {
    if (!output) return endsWell(startProgram(arguments));
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return false;
    const pid_t process = startProgram(arguments, ends[1]);
    close(ends[1]);
    char piece[4096];
    for (ssize_t count; (count = TEMP_FAILURE_RETRY(read(ends[0], piece, sizeof piece))) > 0;) {
        output->append(piece, count);
    }
    close(ends[0]);
    return endsWell(process);
}

/// The dialog program doesn't open at all for a text that isn't UTF-8, and what servers send is GBK.
static std::string showable(const std::string& text) {
    return utf8StringLength(text) > 0 ? text : GBKToUTF8(text);
}

void alert(const std::string& message, const std::string& title) {
    std::fprintf(stderr, "%s%s%s\n", title.c_str(), title.empty() ? "" : ": ", message.c_str());
    if (environment("DISPLAY").empty() && environment("WAYLAND_DISPLAY").empty()) return;
    runProgram({"zenity", "--warning", "--no-markup", "--title=" + showable(title), "--text=" + showable(message)});
}

/// The dialog tells capitals from small letters, and cameras write "JPG".
static std::string patternOfEnding(const std::string& ending) {
    std::string pattern = "*.";
    for (const char letter : lowerCase(ending)) {
        if (letter >= 'a' && letter <= 'z') {
            pattern += {'[', letter, static_cast<char>(letter + 'A' - 'a'), ']'};
        } else {
            pattern += letter;
        }
    }
    return pattern;
}

std::string chooseFile(const std::string& title, const std::vector<std::string>& endings) {
    std::vector<std::string> arguments{"zenity", "--file-selection", "--title=" + showable(title)};
    std::string name, patterns;
    for (const std::string& ending : endings) {
        name += "*." + ending + " ";
        patterns += " " + patternOfEnding(ending);
    }
    if (!endings.empty()) arguments.push_back("--file-filter=" + name + "|" + patterns);
    std::string path;
    if (!runProgram(arguments, &path)) return "";
    if (path.ends_with('\n')) path.pop_back();
    return path;
}

bool openAddress(const std::string& address) {
    const std::string scheme = lowerCase(address.substr(0, address.find(':') + 1));
    if (scheme != "http:" && scheme != "https:" && scheme != "mailto:") {
        // The rest of an address may hold the player's session.
        log("Only http, https and mailto addresses are opened, not \"%.20s...\"", scheme.c_str());
        return false;
    }
    // It may live as long as the browser that it starts.
    const pid_t process = startProgram({"xdg-open", address});
    if (process) std::thread(endsWell, process).detach();
    return process != 0;
}

}  // namespace engine::host

#include "platform/Host.h"

#include <fcntl.h>
#include <plist/plist.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace engine::host {

namespace fs = std::filesystem;

static std::string environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

static std::string findBundle() {
    std::error_code error;
    const std::string named = environment("ENGINE_BUNDLE");
    if (!named.empty()) return fs::absolute(named, error).lexically_normal().string();
    const fs::path program = fs::read_symlink("/proc/self/exe", error);
    for (fs::path folder = program.parent_path(); folder.has_relative_path(); folder = folder.parent_path()) {
        if (fs::is_directory(folder / "Contents", error)) return folder.string();
    }
    return program.parent_path().string();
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
    plist_t root = nullptr;
    plist_from_memory(text.data(), static_cast<uint32_t>(text.size()), &root);
    std::string result;
    plist_t value = root && plist_get_node_type(root) == PLIST_DICT ? plist_dict_get_item(root, key.c_str()) : nullptr;
    if (value && plist_get_node_type(value) == PLIST_STRING) {
        char* string = nullptr;
        plist_get_string_val(value, &string);
        if (string) result = string;
        std::free(string);
    }
    if (root) plist_free(root);
    return result;
}

std::string homeFolder() {
    const std::string home = environment("HOME");
    return home.empty() ? "/tmp" : home;
}

static std::string ownFolder(const char* variable, const char* fallback) {
    const std::string base = environment(variable);
    const fs::path folder = fs::path(base.empty() ? homeFolder() + fallback : base) / "zuZezi";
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
    return locales(environment("LANGUAGE") + ":" + environment("LC_ALL") + ":" + environment("LANG"));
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

bool runProgram(const std::vector<std::string>& arguments, std::string* output) {
    std::vector<char*> list;
    for (const std::string& argument : arguments) list.push_back(const_cast<char*>(argument.c_str()));
    list.push_back(nullptr);

    int ends[2] = {-1, -1};
    if (output && pipe2(ends, O_CLOEXEC) != 0) return false;
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    if (output) posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    pid_t process = 0;
    const bool started = posix_spawnp(&process, list[0], &actions, nullptr, list.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&actions);
    if (output) {
        close(ends[1]);
        char piece[4096];
        for (ssize_t count; (count = read(ends[0], piece, sizeof piece)) > 0;) output->append(piece, count);
        close(ends[0]);
    }
    int status = 0;
    return started && waitpid(process, &status, 0) == process && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

void alert(const std::string& message, const std::string& title) {
    const bool display = !environment("DISPLAY").empty() || !environment("WAYLAND_DISPLAY").empty();
    if (display && runProgram({"zenity", "--warning", "--no-markup", "--title=" + title, "--text=" + message})) return;
    std::fprintf(stderr, "%s%s%s\n", title.c_str(), title.empty() ? "" : ": ", message.c_str());
}

std::string chooseFile(const std::string& title, const std::vector<std::string>& endings) {
    std::vector<std::string> arguments{"zenity", "--file-selection", "--title=" + title};
    std::string patterns;
    for (const std::string& ending : endings) patterns += " *." + ending;
    if (!patterns.empty()) arguments.push_back("--file-filter=" + patterns.substr(1));
    std::string path;
    if (!runProgram(arguments, &path)) return "";
    if (path.ends_with('\n')) path.pop_back();
    return path;
}

bool openAddress(const std::string& address) {
    for (const char* scheme : {"http://", "https://", "mailto:"}) {
        if (address.rfind(scheme, 0) == 0) return runProgram({"xdg-open", address});
    }
    return false;
}

}  // namespace engine::host

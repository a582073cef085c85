#include "app/Console.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>

#include "app/consoleCommands.h"
#include "base/log.h"

namespace engine {

/// Of an upload's line, and of replies that a client doesn't read.
static constexpr size_t mostWaitingBytes = 64 << 20;

Console::Console() {
    addCommand("help", "Print this message", [this](const std::string&) { return help(); });
    addConsoleCommands(*this);
    const char* setting = std::getenv("ENGINE_CONSOLE");
    const int port = setting ? std::atoi(setting) : 0;
    if (port > 0 && port <= UINT16_MAX) listen(port);
}

void Console::stop() {
    for (const Client& client : _clients) close(client.socket);
    _clients.clear();
    if (_socket >= 0) close(_socket);
    _socket = -1;
}

void Console::listen(int port) {
    _socket = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int reuse = 1;
    setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof reuse);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const bool bound = bind(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
    if (bound && ::listen(_socket, 4) == 0) return;
    logError("The console can't use port %d", port);
    stop();
}

void Console::addCommand(const std::string& name, const std::string& help, Command command) {
    _commands[name] = {help, std::move(command)};
}

std::string Console::help() const {
    std::string text = "\nAvailable commands:\n";
    for (const auto& [name, command] : _commands) {
        text += "\t" + name + std::string(3 - name.size() / 8, '\t') + command.first + "\n";
    }
    return text;
}

// --- Clients ---

void Console::queueDebugString(const std::string& text) {
    if (!_sendDebugStrings) return;
    for (Client& client : _clients) client.unsent += text;
}

void Console::update() {
    if (_socket < 0) return;
    acceptClients();
    for (auto client = _clients.begin(); client != _clients.end();) {
        if (serve(*client)) {
            ++client;
        } else {
            close(client->socket);
            client = _clients.erase(client);
        }
    }
}

void Console::acceptClients() {
    for (;;) {
        const int client = accept4(_socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (client < 0) return;
        _clients.push_back({.socket = client, .received = {}, .unsent = "> "});
    }
}

static bool mustWait(ssize_t count) {
    return count < 0 && (errno == EAGAIN || errno == EINTR);
}

static std::string withoutEndSpace(std::string line) {
    return line.erase(line.find_last_not_of(" \t\r") + 1);
}

bool Console::serve(Client& client) {
    while (!client.isLeaving) {
        char bytes[65536];
        const ssize_t count = recv(client.socket, bytes, sizeof bytes, 0);
        if (mustWait(count)) break;
        client.isLeaving = count <= 0;
        if (count > 0) client.received.append(bytes, count);
        if (count > 0 && std::memchr(bytes, '\n', count)) answer(client);
        if (client.received.size() + client.unsent.size() > mostWaitingBytes) return false;
    }
    while (!client.unsent.empty()) {
        const ssize_t count = send(client.socket, client.unsent.data(), client.unsent.size(), MSG_NOSIGNAL);
        if (count < 0) return mustWait(count);
        client.unsent.erase(0, count);
    }
    return !client.isLeaving;
}

void Console::answer(Client& client) {
    for (size_t end = 0; !client.isLeaving && (end = client.received.find('\n')) != std::string::npos;) {
        const std::string line = withoutEndSpace(client.received.substr(0, end));
        client.received.erase(0, end + 1);
        // Any web page can make a browser send a request to this machine, with commands for its body.
        const bool isBrowser = line.ends_with(" HTTP/1.1");
        client.isLeaving = line == "exit" || isBrowser;
        if (!client.isLeaving) client.unsent += run(line) + "> ";
    }
}

std::string Console::run(const std::string& line) {
    const size_t nameEnd = line.find(' ');
    const auto found = _commands.find(line.substr(0, nameEnd));
    if (found == _commands.end()) return "Unknown command. Type 'help' for options\n";
    return found->second.second(nameEnd == std::string::npos ? "" : line.substr(nameEnd + 1));
}

}  // namespace engine

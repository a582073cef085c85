#include "app/Console.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cctype>
#include <cstdlib>

#include "app/consoleCommands.h"
#include "base/log.h"

namespace engine {

/// Uploads are the longest lines.
static constexpr size_t longestLine = 64 << 20;

Console::Console() {
    addCommand("help", "Print this message", [this](const std::string&) { return help(); });
    addConsoleCommands(*this);
    if (const char* port = std::getenv("ENGINE_CONSOLE")) listen(std::atoi(port));
}

Console::~Console() {
    for (const Client& client : _clients) close(client.socket);
    if (_socket >= 0) close(_socket);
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
    close(_socket);
    _socket = -1;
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

static bool sendText(int socket, const std::string& text) {
    // One that doesn't read its replies is let go.
    return send(socket, text.data(), text.size(), MSG_NOSIGNAL | MSG_DONTWAIT) == static_cast<ssize_t>(text.size());
}

void Console::acceptClients() {
    for (;;) {
        const int client = accept4(_socket, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (client < 0) return;
        sendText(client, "> ");
        _clients.push_back({client, {}});
    }
}

bool Console::serve(Client& client) {
    char bytes[65536];
    ssize_t count = 0;
    while ((count = recv(client.socket, bytes, sizeof bytes, 0)) > 0) {
        client.received.append(bytes, count);
        if (client.received.size() > longestLine) return false;
    }
    const bool isOpen = count < 0 && (errno == EAGAIN || errno == EINTR);
    for (size_t end = 0; (end = client.received.find('\n')) != std::string::npos;) {
        const std::string line = client.received.substr(0, end);
        client.received.erase(0, end + 1);
        if (line == "exit" || line == "exit\r") return false;
        if (!sendText(client.socket, run(line) + "> ")) return false;
    }
    return isOpen;
}

std::string Console::run(const std::string& line) {
    const auto isSpace = [](unsigned char c) { return std::isspace(c) != 0; };
    size_t end = line.size();
    while (end > 0 && isSpace(line[end - 1])) --end;
    const size_t nameEnd = std::min(line.find(' '), end);
    const auto found = _commands.find(line.substr(0, nameEnd));
    if (found == _commands.end()) return "Unknown command. Type 'help' for options\n";
    return found->second.second(nameEnd < end ? line.substr(nameEnd + 1, end - nameEnd - 1) : "");
}

}  // namespace engine

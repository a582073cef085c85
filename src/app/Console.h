#pragma once

#include <functional>
#include <list>
#include <map>
#include <string>

namespace engine {

/// A text console over the network, to look into a running game and to steer it: one command a line, "help" lists them.
/// It serves programs on this machine only, and only while the environment variable ENGINE_CONSOLE names a port:
/// whoever connects may do everything. The main loop runs it, so commands see the game between two frames.
class Console {
public:
    /// Gives the reply to a command's arguments.
    using Command = std::function<std::string(const std::string& arguments)>;

    Console();
    ~Console() { stop(); }
    Console(const Console&) = delete;
    Console& operator=(const Console&) = delete;

    void listen(int port);
    /// Hangs up on everybody and listens no more. Not from inside a command.
    void stop();
    void addCommand(const std::string& name, const std::string& help, Command command);
    /// Answers what has come in since the last call.
    void update();
    /// The reply to one line.
    std::string run(const std::string& line);

    bool sendsDebugStrings() const { return _sendDebugStrings; }
    void setSendDebugStrings(bool send) { _sendDebugStrings = send; }
    /// For every client, while "debugmsg" is on. Main thread only.
    void queueDebugString(const std::string& text);

private:
    struct Client {
        int socket;
        std::string received;
        std::string unsent;
        /// It has said "exit" or all it has to say, and only waits for its replies.
        bool isLeaving = false;
    };

    void acceptClients();
    /// False when the client has gone.
    bool serve(Client& client);
    void answer(Client& client);
    std::string help() const;

    std::map<std::string, std::pair<std::string, Command>> _commands;
    std::list<Client> _clients;
    int _socket = -1;
    bool _sendDebugStrings = false;
};

}  // namespace engine

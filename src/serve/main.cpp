/*
 * Reads the command line and then does one of four things: prints help, copies the database,
 * serves games until a signal comes, or runs one operator command. Options come first, and the
 * first word without "--" in the place of an option starts the command. Serving and operator
 * commands go through a Server object, while help and backup finish before one is made. Errors
 * derived from std::exception are printed by main, which then returns 1.
 */
#include "base/Log.h"
#include "base/Registry.h"
#include "serve/HttpServer.h"
#include "server/Handlers.h"
#include "server/files/KeptBundles.h"

#include <fmt/core.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>

namespace {

using namespace Zelk;

constexpr const char* help =
    "mossgate-server --file FILE            serves games on this machine: mossgate --server 127.0.0.1:8420\n"
    "  --port 8420                          0 takes a free one\n"
    "  --environment Prod                   or Staging or Dev, which also answer the scripts for developers\n"
    "  --data FOLDER                        what the content compiler made\n"
    "mossgate-server --file FILE backup COPY\n"
    "                                       copies all that it knows into one file, whether the server runs or not\n"
    "  To go back to a copy, end the server and put it in the place of FILE. A FILE-wal that a crash has left is\n"
    "  a part of FILE: keep them together, and delete them together.\n"
    "mossgate-server --file FILE COMMAND    does a command of the operator, whether the server runs or not\n\n"
    "A PLAYER is a profile id, a name, 'last' (to sign in) or 'everybody'. The commands:\n";

struct Options {
    server::ServerOptions server;
    // The help text names this port as well, so the two must change together.
    int port = 8420;
    std::vector<std::string> command;
    bool wantsHelp = false;
};

Options ReadOptions(std::vector<std::string> words) {
    Options options;
    // Starts from the program's own place, not the working folder: /opt/x/bin/mossgate-server
    // leads to /opt/x/data.
    options.server.dataFolder = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "data";
    auto word = words.begin();
    // Each option takes the word after it, hence steps of two; the check for a missing value keeps
    // the iterator from passing the end. --help comes before that check because it has no value,
    // and it returns before --file is demanded.
    for (; word != words.end() && word->starts_with("--"); word += 2) {
        if (*word == "--help") return {.wantsHelp = true};
        if (word + 1 == words.end()) throw base::BadData(*word + " needs more");
        const std::string& value = word[1];
        if (*word == "--file") {
            options.server.file = value;
        } else if (*word == "--data") {
            options.server.dataFolder = value;
        } else if (*word == "--port") {
            options.port = server::WholeNumber(value);
        } else if (*word == "--environment" && base::Parse<EnvType>(value)) {
            options.server.environment = *base::Parse<EnvType>(value);
        } else {
            throw base::BadData("unknown option " + *word + " " + value + "; see --help");
        }
    }
    options.command.assign(word, words.end());
    if (options.server.file.empty()) throw base::BadData("--file must say where the server keeps what it knows");
    if (options.port < 0 || options.port > 65535) throw base::BadData("there is no such port");
    return options;
}

// The signals by which the process is asked to end, except those that its parent wants it to ignore.
sigset_t SignalsToEnd() {
    sigset_t signals;
    sigemptyset(&signals);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        struct sigaction action;
        // With a null new action, sigaction just reads the present one. Under nohup, for example,
        // SIGHUP is ignored and so stays out of the set.
        if (sigaction(signal, nullptr, &action) == 0 && action.sa_handler != SIG_IGN) sigaddset(&signals, signal);
    }
    return signals;
}

// Until the process is asked to end. If it is killed, all that was acknowledged is still there, but a part of it only
// in the log beside the file.
void Serve(server::Server& server, int port) {
    // Writing to a socket whose other end has gone could otherwise end the process.
    std::signal(SIGPIPE, SIG_IGN);
    const sigset_t signals = SignalsToEnd();
    // Must come before the HttpServer, whose thread inherits the mask. sigwait needs the signals
    // blocked, and in a thread that does not block them their default action would end the process
    // at once.
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);  // also for the thread that serves
    const server::HttpServer http(
        port, {[&](const auto& head) { return server.SenderOf(head, base::Clock::Now()); },
               [&](const auto& head, size_t length) { return server.Refuse(head, length, base::Clock::Now()); },
               [&](const auto& request) { return server.Handle(request, base::Clock::Now()); }});
    fmt::print("Serving on 127.0.0.1:{}\n", http.Port());
    // Into a pipe, stdout is usually buffered in blocks, so a program waiting for this line to
    // learn the port would not see it yet.
    std::fflush(stdout);
    int signal;
    // After this, http is destroyed and stops its thread, while the Server that its functions
    // refer to is still alive in main.
    sigwait(&signals, &signal);
}

}  // namespace

int main(int count, char** words) {
    umask(077);  // what it writes tells who its players are
    try {
        base::CheckRegistries();
        const Options options = ReadOptions({words + 1, words + count});
        if (options.wantsHelp) {
            fmt::print("{}{}", help, server::Server::OperatorHelp());
            return 0;
        }
        if (!options.command.empty() && options.command[0] == "backup") {
            if (options.command.size() != 2) throw base::BadData("it must be: backup COPY");
            server::Database::Copy(options.server.file, options.command[1]);
            return 0;
        }
        server::Server server(options.server);
        if (options.command.empty()) {
            base::Guard([&] { server::KeptBundles::Add(options.server); });  // a full disk keeps nobody from playing
            Serve(server, options.port);
        } else {
            const std::string told = server.Operate(options.command, base::Clock::Now());
            // Adds a newline unless the text has its own; an empty text prints nothing.
            fmt::print("{}{}", told, told.empty() || told.ends_with('\n') ? "" : "\n");
        }
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}

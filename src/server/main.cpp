/*
 * Starts the program, which either serves HTTP on the loopback address or does one operator
 * command and exits. A request goes from httplib to Answer, which rewrites it as an HttpRequest,
 * hands it to Server::Handle and copies the reply back; bodies are first collected by the handler
 * in AddRoutes. In Serve the settings and routes must be in place before Bind, and connections are
 * taken up after it. Exceptions from reading the options, opening the server or binding end in
 * main, which prints them and returns 1.
 */
#include "base/Log.h"
#include "base/Registry.h"
#include "base/Stack.h"
#include "protocol/backend/Files.h"
#include "server/Handlers.h"

#include <fmt/core.h>
#include <httplib.h>

#include <csignal>

namespace {

using namespace Zelk;

// Nothing is encrypted, so no other machine may reach it.
constexpr const char* loopback = "127.0.0.1";
// Each open connection holds a thread.
constexpr size_t mostConnections = 256;

constexpr const char* help =
    "mossgate-server --file FILE            serves games on this machine: mossgate --server 127.0.0.1:8420\n"
    "  --port 8420                          0 takes a free one\n"
    "  --environment Prod                   or Staging or Dev, which also answer the scripts for developers\n"
    "  --data FOLDER                        what the content compiler made\n"
    "mossgate-server --file FILE COMMAND    does a command of the operator, whether the server runs or not\n\n"
    "A PLAYER is a profile id, a name, 'last' (to sign in) or 'everybody'. The commands:\n";

// What the command line asked for. An empty `command` means to serve.
struct Options {
    server::ServerOptions server;
    int port = 8420;
    std::vector<std::string> command;
    bool wantsHelp = false;
};

// Options come as pairs of name and value, and the first word without "--" begins the command,
// which keeps all that follows. So `--port 0 --file a.db best US` gives port 0, the file a.db and
// the command {best, US}.
Options ReadOptions(std::vector<std::string> words) {
    Options options;
    // Found from the program's own place, not the working folder: /srv/bin/mossgate-server reads
    // /srv/data.
    options.server.dataFolder = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "data";
    auto word = words.begin();
    for (; word != words.end() && word->starts_with("--"); word += 2) {
        // Returns before the check for --file, so --help works alone.
        if (*word == "--help") return {.wantsHelp = true};
        // Without this, word[1] and the step of two would run past the end.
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

void Answer(server::Server& server, const httplib::Request& received, std::string body, httplib::Response& response) {
    HttpRequest request{received.method, received.target, std::move(body)};
    for (auto [name, value] :
         std::vector<std::pair<std::string, std::string>>(received.headers.begin(), received.headers.end())) {
        // The names are lowered so that a lookup need not care how the client wrote them. The cast
        // matters, since tolower is undefined for negative values. Of headers with the same name,
        // the last one stays.
        for (char& letter : name) letter = char(tolower(static_cast<unsigned char>(letter)));
        request.headers[name] = std::move(value);
    }
    HttpReply reply = server.Handle(request, base::Clock::Now());
    response.status = reply.status;
    response.body = std::move(reply.body);
    response.set_header("Content-Type", "application/octet-stream");
}

// The handlers keep a reference to `server`, which must therefore outlive `http`.
void AddRoutes(httplib::Server& http, server::Server& server) {
    http.Get(".*", [&](const auto& request, auto& response) { Answer(server, request, {}, response); });
    // The body is read by hand, since the library would hold all of one that comes in chunks, and parse one of a form.
    const httplib::Server::HandlerWithContentReader withBody = [&](const auto& request, auto& response,
                                                                   const auto& read) {
        std::string body;
        // Returning false makes httplib stop reading, so an oversized body is given up at the
        // first piece that crosses its limit, and `read` fails.
        const auto append = [&](const char* bytes, size_t count) {
            return body.append(bytes, count).size() <= LongestBodyOf(request.method, request.target);
        };
        // A form is refused with 415 before any of it is read. Any other failure to read is
        // answered with 413.
        if (request.is_multipart_form_data() || !read(append)) {
            response.status = request.is_multipart_form_data() ? 415 : 413;
            return;
        }
        Answer(server, request, std::move(body), response);
    };
    http.Post(".*", withBody).Put(".*", withBody);
}

// Returns the port.
int Bind(httplib::Server& http, int port) {
    // httplib keeps the callback below beyond this function, so the two share ownership of the
    // number. It stays -1 until the bind creates a socket.
    auto listening = std::make_shared<int>(-1);
    // Not the library's SO_REUSEPORT, by which a second server would silently take half of the requests.
    http.set_socket_options([listening](int socket) {
        const int yes = 1;
        // Lets a restarted server take its port again while old connections are still in
        // TIME_WAIT.
        setsockopt(*listening = socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
    // One call returns a port and the other a bool; both become a port, or -1 for failure.
    const int bound = port == 0 ? http.bind_to_any_port(loopback) : http.bind_to_port(loopback, port) ? port : -1;
    if (bound < 0) throw base::Unavailable(fmt::format("port {} is taken", port));
    listen(*listening, SOMAXCONN);  // the library lets only five connections wait
    return bound;
}

// Until the process is ended. It needs no warning, since all that was acknowledged is in the file.
void Serve(server::Server& server, int port) {
    // Writing to a connection that the client has closed would otherwise end the whole process;
    // now the write just fails.
    std::signal(SIGPIPE, SIG_IGN);
    httplib::Server http;
    // httplib owns the pool and deletes it.
    http.new_task_queue = [] { return new httplib::ThreadPool(mostConnections); };
    http.set_tcp_nodelay(true).set_keep_alive_max_count(100'000).set_payload_max_length(longestUpload);
    AddRoutes(http, server);
    // Bind runs before anything is printed, so the line appears once the port is truly held, and
    // it shows the real number when 0 was asked for.
    fmt::print("Serving on {}:{}\n", loopback, Bind(http, port));
    // Output to a pipe or file is buffered, and the next call blocks, so a program waiting for the
    // port would not see it.
    std::fflush(stdout);
    http.listen_after_bind();
}

}  // namespace

int main(int count, char** words) {
    base::TellCrashes();
    try {
        base::CheckRegistries();
        const Options options = ReadOptions({words + 1, words + count});
        if (options.wantsHelp) {
            fmt::print("{}{}", help, server::Server::OperatorHelp());
            return 0;
        }
        server::Server server(options.server);
        if (options.command.empty()) {
            Serve(server, options.port);
        } else {
            fmt::print("{}", server.Operate(options.command, base::Clock::Now()));
        }
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}

/*
 * Runs the real server as a child process and talks to it over HTTP. The constructor returns once
 * the server has printed its address, so a client can be given Address() straight away. The
 * process belongs to the object and is killed with it, unless a test has ended it before. The
 * client sends one request at a time and waits for the reply.
 */
#pragma once

#include "base/Error.h"
#include "protocol/http/Http.h"

#include <curl/curl.h>
#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <utility>

namespace support {

// The program mossgate-server on a free port, as long as this lives.
class ServerProgram {
public:
    explicit ServerProgram(const std::filesystem::path& file, const std::string& port = "0") {
        // The server is looked for beside the running test program, wherever that was started
        // from.
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "mossgate-server";
        const char* words[] = {program.c_str(), "--file", file.c_str(), "--port", port.c_str(), nullptr};
        int output[2];
        // Close-on-exec keeps both ends of the pipe out of the server, apart from the copy made as
        // its standard output, for which dup2 clears the flag.
        if (pipe2(output, O_CLOEXEC) != 0) throw base::Unavailable("no pipe");
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, output[1], STDOUT_FILENO);
        // Zero stands for "no process", which End() relies on: kill(0) would signal our own
        // process group.
        if (posix_spawn(&_process, words[0], &actions, nullptr, const_cast<char**>(words), environ) != 0) _process = 0;
        posix_spawn_file_actions_destroy(&actions);
        // Our copy of the writing end must be closed before reading. Otherwise a server that dies
        // without a word would never bring the end of the pipe, and the loop below would wait
        // forever.
        close(output[1]);

        std::string line;  // "Serving on 127.0.0.1:8420"
        for (char letter; read(output[0], &letter, 1) == 1 && letter != '\n';) line += letter;
        close(output[0]);
        _address = line.substr(line.rfind(' ') + 1);
        if (!_address.empty()) return;
        // The destructor does not run when a constructor throws, so the process has to be ended
        // here.
        Kill();
        throw base::Unavailable(program + " has not started");
    }
    ServerProgram(const ServerProgram&) = delete;
    ~ServerProgram() { Kill(); }

    const std::string& Address() const { return _address; }
    std::string Port() const { return _address.substr(_address.find(':') + 1); }

    void Kill() { End(SIGKILL); }
    void End(int signal) {
        if (_process == 0) return;
        kill(_process, signal);
        // Waits until the process is gone, so it leaves no zombie. The id is cleared as well, so a
        // second call or the destructor does nothing.
        waitpid(std::exchange(_process, 0), nullptr, 0);
    }

private:
    pid_t _process = 0;
    std::string _address;
};

// One connection that blocks, for those who have threads and no frames.
class HttpClient {
public:
    explicit HttpClient(std::string address) : _address(std::move(address)), _curl(curl_easy_init()) {}
    HttpClient(const HttpClient&) = delete;
    ~HttpClient() { curl_easy_cleanup(_curl); }

    Zelk::HttpReply Post(const Zelk::HttpRequest& request) {
        Zelk::HttpReply reply;
        curl_slist* headers = nullptr;
        for (const auto& [name, value] : request.headers)
            headers = curl_slist_append(headers, (name + ": " + value).c_str());
        curl_easy_setopt(_curl, CURLOPT_URL, ("http://" + _address + request.path).c_str());
        curl_easy_setopt(_curl, CURLOPT_NOPROXY, "*");
        // Without this, libcurl may use signals for its timeouts, which does not go with several
        // threads.
        curl_easy_setopt(_curl, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(_curl, CURLOPT_TIMEOUT, 60L);
        curl_easy_setopt(_curl, CURLOPT_HTTPHEADER, headers);
        curl_easy_setopt(_curl, CURLOPT_POSTFIELDSIZE, long(request.body.size()));
        // libcurl does not copy the body, but the request outlives the blocking call below. The
        // size is given apart, so zero bytes in the body do not cut it short.
        curl_easy_setopt(_curl, CURLOPT_POSTFIELDS, request.body.data());
        curl_easy_setopt(_curl, CURLOPT_WRITEFUNCTION, Append);
        curl_easy_setopt(_curl, CURLOPT_WRITEDATA, &reply.body);
        long status = 0;
        // The status stays 0 if no complete reply came, so callers can tell a broken connection
        // from an answer of the server.
        if (curl_easy_perform(_curl) == CURLE_OK) curl_easy_getinfo(_curl, CURLINFO_RESPONSE_CODE, &status);
        curl_slist_free_all(headers);
        reply.status = int(status);
        return reply;
    }

private:
    // libcurl ends the transfer with an error if the number returned differs from what it handed
    // over. The second argument, the size of an item, is always 1.
    static size_t Append(char* bytes, size_t, size_t count, void* body) {
        static_cast<std::string*>(body)->append(bytes, count);
        return count;
    }

    std::string _address;
    CURL* _curl;
};

}  // namespace support

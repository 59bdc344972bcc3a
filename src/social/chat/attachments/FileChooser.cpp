/*
 * Runs zenity, or kdialog if that cannot be started, as a child process whose output goes into a
 * pipe. The coroutine looks once a frame whether the child has ended, then reads the chosen path.
 */
#include "social/chat/attachments/FileChooser.h"

#include "base/Error.h"
#include "core/states/Finally.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

namespace Zelk {

namespace {

// Never through a shell. 0 if there is no such program.
pid_t StartProgram(std::vector<std::string> words, int output) {
    // These point into words, the function's own copy, which lives until the program has been
    // started. The list must end with a null.
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    // The duplicate does not inherit O_CLOEXEC, so the child keeps its output while both original
    // ends close in it.
    posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
    pid_t program = 0;
    const int error = posix_spawnp(&program, arguments[0], &files, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    return error == 0 ? program : 0;
}

}  // namespace

base::Async<std::filesystem::path> ChooseFile(std::string patterns) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0) throw base::Unavailable("no pipe can be opened");
    pid_t dialog = StartProgram({"zenity", "--file-selection", "--file-filter=" + patterns}, ends[1]);
    if (!dialog) dialog = StartProgram({"kdialog", "--getopenfilename", ".", patterns}, ends[1]);
    close(ends[1]);
    const Finally cleanUp([&] {
        // Waiting after the kill leaves no zombie behind.
        if (dialog && kill(dialog, SIGKILL) == 0) waitpid(dialog, nullptr, 0);
        close(ends[0]);
    });
    if (!dialog) throw base::Unavailable("neither zenity nor kdialog is installed");

    // A path fits into the pipe, so it can be read when the dialog has gone.
    while (waitpid(dialog, nullptr, WNOHANG) == 0) co_await base::NextFrame();
    // The child has been reaped and its number may be reused, so the cleanup must not kill it.
    dialog = 0;
    std::string path(PATH_MAX + 1, '\0');
    // An error reads as -1 and becomes an empty path, just like a cancelled dialog.
    path.resize(size_t(std::max<ssize_t>(read(ends[0], path.data(), path.size()), 0)));
    if (path.ends_with('\n')) path.pop_back();
    co_return path;
}

}  // namespace Zelk

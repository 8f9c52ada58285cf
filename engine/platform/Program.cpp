/*
 * Runs other programs as child processes in sessions of their own. Both entry points go through
 * Spawn and leave the waiting to detached threads, so the caller isn't held up until a program
 * ends. Ask ties the program's output to a pipe, and its reader thread completes the task once the
 * output has ended and the exit status is known.
 */
#include "engine/platform/Program.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "engine/base/Error.h"

namespace Brastel::Program {

namespace {

// Gives the process, or 0 when there is no such program.
pid_t Spawn(const Command& command, int output) {
    std::vector<char*> arguments;
    for (const std::string& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, output, STDOUT_FILENO);
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);  // what stops the game doesn't stop it
    pid_t process = 0;
    const int error = posix_spawnp(&process, arguments[0], &actions, &attributes, arguments.data(), environ);
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&actions);
    return error ? 0 : process;
}

bool WaitForSuccess(pid_t process) {
    int status = 0;
    // Status 0 means a normal exit with code 0; another code or a signal counts as failure. The
    // wait also clears the ended child from the process table.
    return waitpid(process, &status, 0) == process && status == 0;
}

void TakeAnswer(pid_t process, int output, TaskSource<std::string> source) {
    std::string text;
    char piece[4096];
    // Reading comes before waiting: a program that fills the pipe would otherwise block and never
    // end.
    for (ssize_t count; (count = read(output, piece, sizeof piece)) > 0;) text.append(piece, size_t(count));
    close(output);
    if (text.ends_with('\n')) text.pop_back();
    source.Complete(WaitForSuccess(process) ? text : "");
}

}

bool Start(const Command& command) {
    const pid_t process = Spawn(command, STDOUT_FILENO);
    if (process) std::thread(WaitForSuccess, process).detach();
    return process;
}

Task<std::string> Ask(const std::vector<Command>& commands) {
    TaskSource<std::string> source;
    int pipe[2];
    pid_t process = 0;
    if (pipe2(pipe, O_CLOEXEC) == 0) {
        for (size_t n = 0; n < commands.size() && !process; ++n) process = Spawn(commands[n], pipe[1]);
        // The reader meets the end of the output only when no write end is open any more, so our
        // own has to go.
        close(pipe[1]);
        if (!process) close(pipe[0]);
    }
    if (process) {
        std::thread(TakeAnswer, process, pipe[0], source).detach();
    } else {
        source.Fail(std::make_exception_ptr(FileError("there is no " + commands.front().front())));
    }
    return source.GetTask();
}

}

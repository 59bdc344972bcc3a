/*
 * Writes log lines to the standard error stream, passes them to listeners, and turns exceptions
 * into such lines. The state is one Listeners object, which All makes on first use. Log holds its
 * mutex from printing until the last listener has returned, so lines from several threads do not
 * mix.
 */
#include "base/Log.h"

#include "base/Error.h"

#include <cxxabi.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <memory>
#include <mutex>
#include <vector>

namespace base {

namespace {

struct Listeners {
    // Recursive, since a listener may log, or start or stop listening, on the thread that already
    // holds it.
    std::recursive_mutex mutex;
    std::vector<std::pair<int, std::function<void(const LogLine&)>>> list;
    int next = 1;
    bool console = true;
    bool telling = false;
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
};

// Never destroyed: something may still log while the process ends.
Listeners& All() {
    static auto* all = new Listeners;
    return *all;
}
[[maybe_unused]] const Listeners& fromTheStart = All();  // the times of lines count from here

}  // namespace

void Log(const LogLine& line) {
    auto& all = All();
    std::lock_guard lock(all.mutex);
    if (all.console) {
        static constexpr const char* marks[] = {"", "warning: ", "ERROR: "};
        double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - all.start).count();
        std::fputs(fmt::format("{:8.3f} {}{}\n{}", seconds, marks[int(line.level)], line.text, line.stack).c_str(),
                   stderr);
    }
    if (all.telling) return;  // a listener that logs is not told of its own lines
    all.telling = true;
    // A copy, because a listener may add or remove listeners during the loop. Such a change counts
    // from the next line on.
    auto list = all.list;
    for (auto& [id, listener] : list) {
        try {
            listener(line);
        } catch (...) {
            std::fprintf(stderr, "a log listener failed\n");
        }
    }
    all.telling = false;
}

void LogException(std::exception_ptr exception, std::string_view doing) {
    auto log = [&](std::string_view what, const std::string& kind, const std::string& stack = {}) {
        const std::string text = fmt::format("{}{}{} ({})", doing, doing.empty() ? "" : ": ", what, kind);
        // LogLine holds only views, and these strings end with the call; a listener that keeps a
        // line must copy them.
        Log({LogLevel::Error, text, kind, stack});
    };
    try {
        // Thrown again only so that the handlers can sort it by its type.
        std::rethrow_exception(exception);
    } catch (const Cancelled&) {
    } catch (const BadCall& error) {
        log(error.what(), TypeName(typeid(error)), error.Where().Text());
    } catch (const std::exception& error) {
        log(error.what(), TypeName(typeid(error)));
    } catch (...) {
        log("something unknown was thrown", "unknown");
    }
}

int ListenToLog(std::function<void(const LogLine&)> listener) {
    auto& all = All();
    std::lock_guard lock(all.mutex);
    all.list.emplace_back(all.next, std::move(listener));
    // Numbers go up and are not used again, so an old one does not stop a newer listener.
    return all.next++;
}

void StopListening(int listener) {
    auto& all = All();
    std::lock_guard lock(all.mutex);
    std::erase_if(all.list, [&](auto& entry) { return entry.first == listener; });
}

void SetLogToConsole(bool on) { All().console = on; }

std::string TypeName(const std::type_info& type) {
    int status = 0;
    // The demangled name comes from malloc, hence free. On failure it is null, and the raw name is
    // returned.
    std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                     &std::free);
    return name ? name.get() : type.name();
}

}  // namespace base

/*
 * Sets the mask that IsOn tests and puts the name of the category before each line that goes to
 * the log.
 */
#include "core/log/BDebug.h"

#include <cstdlib>

namespace Zelk {

void BDebug::Initialize(LogCat categories) {
    _logMask = categories;
    const char* wanted = std::getenv("MOSSGATE_LOG");
    if (!wanted) return;
    // The variable replaces the given categories, even if it is empty.
    _logMask = LogCat{};
    std::string name;
    // The terminating zero ends a name as a comma does, so the last one is handled too.
    for (const char* at = wanted;; at++) {
        if (*at && *at != ',' && *at != ' ') {
            name += *at;
            continue;
        }
        if (auto category = base::Parse<LogCat>(name)) {
            _logMask |= *category;
        } else if (!name.empty()) {
            base::LogWarning("MOSSGATE_LOG names no category of the log: {}", name);
        }
        name.clear();
        if (!*at) break;
    }
}

void BDebug::Write(base::LogLevel level, LogCat category, const std::string& text) {
    base::Log(level, fmt::format("[{}] {}", base::NameOf(category), text));
}

}  // namespace Zelk

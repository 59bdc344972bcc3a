/*
 * Collects registration mistakes, a line each, until a check throws them as one text.
 */
#include "base/Registry.h"

#include "base/Error.h"

namespace base {

static std::string& RegistryMistakes() {
    // Made on first use, whichever file's initialisers run first.
    static std::string lines;
    return lines;
}

void AddRegistryMistake(std::string text) { RegistryMistakes() += (RegistryMistakes().empty() ? "" : "\n") + text; }

void CheckRegistries() {
    if (!RegistryMistakes().empty()) throw BadCall(std::exchange(RegistryMistakes(), {}));
}

}  // namespace base

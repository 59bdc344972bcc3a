#pragma once

namespace base {

// Returns when all that the worker threads were given is done and they have ended. The last thing that main() does,
// while the static objects that they use still stand. Whoever has work for them after that does it himself.
void EndWorkers();

}  // namespace base

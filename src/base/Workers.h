#pragma once

namespace base {

// Returns when all that the worker threads were given is done and they have ended. The last thing that main() does,
// while the static objects that they use still stand. Whoever has work for them after that does it himself.
void EndWorkers();

// What Frame::Step does for them.
void FinishWork();  // waits for what they were given; not for ever, since it may wait for the main thread
void RunPosted();
void DropPosted();

}  // namespace base

#pragma once

#include <functional>
#include <memory>

namespace Zelk {

// Does file work on the worker threads, one piece at a time and in the order given, so that the main thread never waits
// for the disk. Give each piece all that it needs by value. One that throws is logged.
class BackgroundWriter {
public:
    BackgroundWriter();
    BackgroundWriter(const BackgroundWriter&) = delete;
    ~BackgroundWriter() { Finish(); }

    void Add(std::function<void()> work);
    // Returns when all is done.
    void Finish();

private:
    struct Queue;
    std::shared_ptr<Queue> _queue;
};

}  // namespace Zelk

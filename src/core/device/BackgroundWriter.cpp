/*
 * Queues work under one lock and runs it under another, so adding does not wait for a piece that
 * is running. Add starts a worker only if none is on the way; Finish works the queue off on the
 * calling thread.
 */
#include "core/device/BackgroundWriter.h"

#include "base/Async.h"

#include <deque>
#include <mutex>

namespace Zelk {

struct BackgroundWriter::Queue {
    std::mutex listMutex, workMutex;
    std::deque<std::function<void()>> list;
    bool hasWorker = false;

    // True if nobody is on the way to do it.
    bool Push(std::function<void()> work) {
        const std::lock_guard lock(listMutex);
        list.push_back(std::move(work));
        return !std::exchange(hasWorker, true);
    }

    std::function<void()> Pop() {
        const std::lock_guard lock(listMutex);
        // Cleared under the lock that finds the list empty, so the next Push asks for a new
        // worker.
        hasWorker = !list.empty();
        if (list.empty()) return nullptr;
        auto work = std::move(list.front());
        list.pop_front();
        return work;
    }

    void WorkOff() {
        const std::lock_guard oneAtATime(workMutex);
        while (const auto work = Pop()) base::Guard(work);
    }
};

BackgroundWriter::BackgroundWriter() : _queue(std::make_shared<Queue>()) {}

void BackgroundWriter::Add(std::function<void()> work) {
    // The worker shares the queue, which may outlive this writer.
    if (_queue->Push(std::move(work))) base::RunOnWorker([queue = _queue] { queue->WorkOff(); });
}

void BackgroundWriter::Finish() { _queue->WorkOff(); }

}  // namespace Zelk

/*
 * Runs functions on a small pool of worker threads and hands functions back to be run by
 * RunPosted. RunOnWorker gives each piece of work a number and queues it; the worker that takes it
 * keeps that number in ownWork, and Post stamps it on whatever the work posts. RunPosted can thus
 * restore the order in which work was given. The pool and the posted list have a mutex each, and
 * neither is held while a given function runs.
 */
#include "base/Workers.h"

#include "base/Async.h"
#include "base/Clock.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <tuple>

namespace base {

namespace {

struct Posted {
    uint64_t work;  // the number of the one that posts it; on the main thread the latest that has begun
    std::function<void()> function;
};
struct PostedFunctions {
    std::mutex mutex;
    std::vector<Posted> list;
};
PostedFunctions& AllPosted() {
    // Never deleted, so that a late Post, even during the destruction of static objects, still
    // finds the list and its mutex.
    static auto* posted = new PostedFunctions;
    return *posted;
}

std::atomic<uint64_t> worksBegun = 0;
thread_local uint64_t ownWork = 0;

const std::thread::id mainThread = std::this_thread::get_id();

}  // namespace

void RunPosted() {
    std::vector<Posted> all;
    {
        std::lock_guard lock(AllPosted().mutex);
        // Taking the whole list lets the functions run without the lock, so they may call Post
        // themselves; what they post waits for the next call. In a simulated game, posts of works
        // 4, 3, 4 run as 3, 4, 4, the two of work 4 in the order they came.
        all.swap(AllPosted().list);
    }
    // Which thread was faster must not matter where a game can be played again.
    if (Clock::IsSimulated()) std::ranges::stable_sort(all, {}, &Posted::work);
    for (auto& posted : all) Guard(posted.function);
}

void DropPosted() {
    std::lock_guard lock(AllPosted().mutex);
    AllPosted().list.clear();
}

namespace {

class Workers {
public:
    Workers() {
        // hardware_concurrency may return 0 when the number is not known, which gives 2 threads;
        // 16 gives 8.
        unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 8u);
        for (unsigned i = 0; i < count; i++) _threads.emplace_back([this] { Run(); });
    }
    ~Workers() { End(); }
    void Add(std::function<void()> function) {
        {
            std::unique_lock lock(_mutex);
            if (_ending) {
                // The function may ask for more work and come back here, which would deadlock on a
                // mutex still held.
                lock.unlock();
                return Guard(function);
            }
            _queue.push_back({++worksBegun, std::move(function)});
        }
        _wake.notify_one();
    }
    void End() {
        {
            std::lock_guard lock(_mutex);
            _ending = true;
        }
        _wake.notify_all();
        // The exchange leaves the member empty, so a second End, such as the destructor's after
        // EndWorkers, joins nothing.
        for (auto& thread : std::exchange(_threads, {})) thread.join();
    }
    // Until nothing is left to do; not for ever, since a worker may wait for the main thread.
    void Finish() {
        std::unique_lock lock(_mutex);
        _idle.wait_for(lock, std::chrono::milliseconds(500), [&] { return _queue.empty() && _busy == 0; });
    }

private:
    void Run() {
        while (true) {
            std::function<void()> function;
            {
                std::unique_lock lock(_mutex);
                _wake.wait(lock, [&] { return _ending || !_queue.empty(); });
                // Tests the queue and not _ending, so that work queued before the end is still
                // done.
                if (_queue.empty()) return;
                std::tie(ownWork, function) = std::move(_queue.front());
                _queue.pop_front();
                // Under the same lock as the removal, or Finish could see an empty queue and
                // nobody busy while this function has yet to run.
                _busy++;
            }
            Guard(function);
            // Destroys what the function captured before the work counts as done, and outside the
            // lock, since those destructors may run code of their own.
            function = nullptr;
            std::lock_guard lock(_mutex);
            if (--_busy == 0 && _queue.empty()) _idle.notify_all();
        }
    }

    std::mutex _mutex;
    std::condition_variable _wake, _idle;
    int _busy = 0;
    std::deque<std::pair<uint64_t, std::function<void()>>> _queue;  // numbered
    std::vector<std::thread> _threads;
    bool _ending = false;
};

}  // namespace

void Post(std::function<void()> function) {
    std::lock_guard lock(AllPosted().mutex);
    AllPosted().list.push_back({IsMainThread() ? worksBegun.load() : ownWork, std::move(function)});
}

bool IsMainThread() { return std::this_thread::get_id() == mainThread; }

namespace {

std::atomic<Workers*> workers = nullptr;  // once there has been work

}  // namespace

void RunOnWorker(std::function<void()> function) {
    static Workers threads;
    workers = &threads;
    threads.Add(std::move(function));
}

void FinishWork() {
    // Null until the first RunOnWorker, so waiting or ending does not start threads just to stop
    // them.
    if (workers) workers.load()->Finish();
}

void EndWorkers() {
    if (workers) workers.load()->End();
}

}  // namespace base

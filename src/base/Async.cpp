#include "base/Async.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "base/Workers.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <tuple>

namespace base {

// --- Life: an object's references and coroutines end with it ---

Life& Object::GetLife() const {
    Life* life = _life.load(std::memory_order_acquire);
    if (life) return *life;
    auto* made = new Life(const_cast<Object*>(this));
    if (_life.compare_exchange_strong(life, made)) return *made;
    made->Release();  // another thread was faster
    return *life;
}

void Object::EndLife() {
    Life* life = _life.load(std::memory_order_acquire);
    if (!life) return;
    life->_object.store(nullptr, std::memory_order_release);
    // All are marked first: one that awaits another of them must not wake up in what is left of the object.
    for (auto* coroutine = life->_coroutines; coroutine; coroutine = coroutine->_next) coroutine->_stopping = true;
    while (AsyncState* coroutine = life->_coroutines) {
        coroutine->_stopping = true;
        coroutine->_running ? coroutine->LeaveOwner() : coroutine->Drop();
    }
    // A reference taken from now on belongs to an object that is going: it must not find the old block.
    _life.store(nullptr, std::memory_order_release);
    life->Release();
}

// --- The shared state ---

void Waiter::Leave() {
    if (!target) return;
    target->_heard = true;  // somebody did await it, and has lost interest: that is no failure to report
    for (Waiter** link = &target->_waiters; *link; link = &(*link)->next) {
        if (*link != this) continue;
        *link = next;
        break;
    }
    target->MarkHeard();  // a failure to come would have been for the one who no longer waits
    target = nullptr;
}

void AsyncState::AddWaiter(Waiter* waiter) {
    Waiter** link = &_waiters;
    while (*link) link = &(*link)->next;
    *link = waiter;
    waiter->next = nullptr;
    waiter->target = this;
}

void AsyncState::Settle(Status result, std::exception_ptr failure) {
    if (IsDone()) return;
    StatePointer held(this);
    status = result;
    if (failure) error = failure;
    while (Waiter* waiter = _waiters) {
        _waiters = waiter->next;
        waiter->target = nullptr;
        waiter->wake(waiter);
    }
}

void AsyncState::Release() {
    if (_holders.fetch_sub(1, std::memory_order_acq_rel) != 1) return;
    if (status == Status::Failed && !_heard) LogException(error, "nobody awaited this");
    delete this;
}

void AsyncState::Begin(std::coroutine_handle<> frame, const Object* owner) {
    _frame = frame;
    _running = true;
    if (!owner) return;
    _owner = &owner->GetLife();
    _owner->Hold();
    _next = _owner->_coroutines;
    if (_next) _next->_previous = this;
    _owner->_coroutines = this;
}

void AsyncState::LeaveOwner() {
    if (!_owner) return;
    (_previous ? _previous->_next : _owner->_coroutines) = _next;
    if (_next) _next->_previous = _previous;
    _previous = _next = nullptr;
    std::exchange(_owner, nullptr)->Release();
}

bool AsyncState::Pause() {
    _running = false;
    if (!_stopping) return true;
    Drop();
    return false;
}

void AsyncState::Resume() {
    if (_stopping) return Drop();
    _running = true;
    _frame.resume();
}

void AsyncState::Finish() {
    // It counts as running until its frame is gone: the last hold on a service may go with that, and stop it.
    LeaveOwner();
    std::exchange(_frame, nullptr).destroy();
    _running = false;
    Settle(error ? Status::Failed : Status::Done);
}

void AsyncState::Stop() {
    if (IsDone() || _stopping) return;
    _stopping = true;
    if (!_running) Drop();
}

void AsyncState::Drop() {
    StatePointer held(this);
    LeaveOwner();
    if (_frame) std::exchange(_frame, nullptr).destroy();
    Settle(Status::Cancelled);
}

namespace {

struct AllState : AsyncResult<void> {
    std::vector<StatePointer<AsyncState>> parts;
    size_t left = 0;

    float GetProgress() const override {
        if (IsDone() || parts.empty()) return 1;
        float sum = 0;
        for (auto& part : parts) sum += part->GetProgress();
        return sum / float(parts.size());
    }
};

struct PartWaiter : Waiter {
    StatePointer<AllState> all;
    StatePointer<AsyncState> part;
};

void PartIsDone(const StatePointer<AllState>& all, AsyncState* part) {
    if (all->IsDone()) return;
    if (part->status == AsyncState::Status::Done) {
        if (--all->left == 0) all->Settle(AsyncState::Status::Done);
    } else {
        part->MarkHeard();
        all->Settle(part->status, part->error);
    }
    if (all->IsDone()) all->parts.clear();
}

}  // namespace

Async<> All(std::vector<StatePointer<AsyncState>> parts) {
    for (auto& part : parts) {
        if (!part) throw BadCall("one of the parts is nothing to await");
    }
    StatePointer<AllState> all(new AllState);
    all->parts = parts;
    all->left = parts.size();
    if (parts.empty()) all->Settle(AsyncState::Status::Done);
    for (auto& part : parts) {
        if (part->IsDone()) {
            PartIsDone(all, part.Get());
            continue;
        }
        auto* waiter = new PartWaiter;
        waiter->all = all;
        waiter->part = part;
        waiter->wake = [](Waiter* woken) {
            std::unique_ptr<PartWaiter> self(static_cast<PartWaiter*>(woken));
            PartIsDone(self->all, self->part.Get());
        };
        part->AddWaiter(waiter);
    }
    return Async<>(all);
}

// --- Waits that the frame loop ends ---

class Waits {
public:
    // In the order in which they began; an empty place is a coroutine that left.
    static inline std::vector<FrameWait*> waiting;

    static void Resume(bool endOfFrame) {
        // Those that begin meanwhile stand behind the end and wait at least one frame.
        for (size_t i = 0, count = waiting.size(); i < std::min(count, waiting.size()); i++) {
            if (!waiting[i]) continue;
            bool due = endOfFrame ? waiting[i]->_until == FrameWait::Until::EndOfFrame : IsDue(i);
            if (due) Take(i)->Resume();
        }
        std::erase(waiting, nullptr);
    }

    // Whoever hears that one was stopped may begin to wait anew, and is stopped in turn.
    static void Clear() {
        constexpr int mostRounds = 16;
        for (int round = 0; round < mostRounds; round++) {
            for (size_t i = waiting.size(); i-- > 0;) {
                if (waiting[i]) Take(i)->Stop();
            }
        }
    }

private:
    static AsyncState* Take(size_t place) {
        return std::exchange(std::exchange(waiting[place], nullptr)->_coroutine, nullptr);
    }

    static bool IsDue(size_t place) {
        const FrameWait& wait = *waiting[place];
        if (wait._frame >= Clock::Frame()) return false;
        switch (wait._until) {
        case FrameWait::Until::Time:
            return Clock::Time() >= wait._due;
        case FrameWait::Until::RealTime:
            return Clock::RealTime() >= wait._due;
        case FrameWait::Until::Test:
            return Passes(place);
        case FrameWait::Until::EndOfFrame:
            return false;
        }
        return false;
    }

    // The test may end its own coroutine, so it is taken out while it runs. One that throws would do so in every
    // frame: that is told once, and its coroutine ends.
    static bool Passes(size_t place) {
        auto test = std::move(waiting[place]->_test);
        try {
            const bool passed = test();
            if (!waiting[place]) return false;
            waiting[place]->_test = std::move(test);
            return passed;
        } catch (...) {
            LogException(std::current_exception(), "a wait ends");
            if (waiting[place]) Take(place)->Stop();
            return false;
        }
    }
};

FrameWait::~FrameWait() {
    if (!_coroutine) return;
    auto place = std::find(Waits::waiting.begin(), Waits::waiting.end(), this);
    if (place != Waits::waiting.end()) *place = nullptr;
}

void FrameWait::Begin(AsyncState* coroutine) {
    _coroutine = coroutine;
    _frame = Clock::Frame();
    if (_until == Until::Time) _due = _due < 0 ? Clock::Time() : Clock::Time() + _due;
    if (_until == Until::RealTime) _due += Clock::RealTime();
    Waits::waiting.push_back(this);
}

// --- Threads ---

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
    static auto* posted = new PostedFunctions;
    return *posted;
}

std::atomic<uint64_t> worksBegun = 0;
thread_local uint64_t ownWork = 0;

const std::thread::id mainThread = std::this_thread::get_id();

void RunPosted() {
    std::vector<Posted> all;
    {
        std::lock_guard lock(AllPosted().mutex);
        all.swap(AllPosted().list);
    }
    // Which thread was faster must not matter where a game can be played again.
    if (Clock::IsSimulated()) std::ranges::stable_sort(all, {}, &Posted::work);
    for (auto& posted : all) Guard(posted.function);
}

class Workers {
public:
    Workers() {
        unsigned count = std::clamp(std::thread::hardware_concurrency(), 2u, 8u);
        for (unsigned i = 0; i < count; i++) _threads.emplace_back([this] { Run(); });
    }
    ~Workers() { End(); }
    void Add(std::function<void()> function) {
        {
            std::unique_lock lock(_mutex);
            if (_ending) {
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
                if (_queue.empty()) return;
                std::tie(ownWork, function) = std::move(_queue.front());
                _queue.pop_front();
                _busy++;
            }
            Guard(function);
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

void EndWorkers() {
    if (workers) workers.load()->End();
}

// --- The frame ---

void Frame::Step(double seconds) {
    Clock::Advance(seconds);
    Input.Guarded();

    static double owed = 0;
    if (Clock::Frame() == 1) owed = 0;            // the clock has begun anew
    owed = std::min(owed + Clock::Delta(), 0.2);  // after a long pause the game does not race to catch up
    for (; owed >= FixedSeconds - 1e-9; owed -= FixedSeconds) FixedStep.Guarded();

    Update.Guarded();
    Tweens.Guarded();
    Messages.Guarded();
    // Simulated time must not run ahead of what other threads do, or no two runs are the same.
    if (workers && Clock::IsSimulated()) workers.load()->Finish();
    RunPosted();
    Waits::Resume(false);
    LateUpdate.Guarded();
    Draw.Guarded();
    Waits::Resume(true);
    CleanUp.Guarded();
}

void Frame::DropWaits() { Waits::Clear(); }

void Frame::Reset() {
    DropWaits();
    std::lock_guard lock(AllPosted().mutex);
    AllPosted().list.clear();
}

}  // namespace base

#pragma once

#include "base/Log.h"
#include "base/Object.h"

#include <coroutine>
#include <functional>
#include <optional>
#include <vector>

// Waiting without blocking.
//
//     Async<Turn> Player::Play(Board board, Input input) {
//         auto work = Work([board, input] { return Simulate(board, input); });  // on another thread
//         auto turn = co_await work;
//         co_await Seconds(0.2f);
//         co_return turn;
//     }
//
// Two lines, since GCC 12 destroys some of what is made inside a co_await expression twice: a struct in braces, a
// lambda that captures, and the struct for which an argument left out stands. tools/awaits refuses those.
//
// An Async starts at once and runs up to its first real wait, so what needs no waiting is done when the call returns.
// Letting go of it does not stop it; an error that nobody awaits is logged. Arguments are taken by value, and a lambda
// that captures is never a coroutine.
//
// The coroutine of an Object ends when that object goes; the coroutine of a Service keeps the service alive and runs to
// its end. (A free function whose first parameter is an Object& belongs to that object.) Whoever awaits something that
// was stopped gets Cancelled.
//
// Everything here belongs to the main thread, except settling a Promise and its progress, Work's function and Post.
namespace base {

template <class T = void>
class Async;
template <class T = void>
class Promise;

// One waiting coroutine or callback, linked into the state that it waits for.
struct Waiter {
    Waiter* next = nullptr;
    AsyncState* target = nullptr;
    void (*wake)(Waiter*) = nullptr;

    Waiter() = default;
    Waiter(const Waiter&) = delete;
    ~Waiter() { Leave(); }
    void Leave();
};

// The shared end of an Async: how it went, who waits for it, and the coroutine behind it while that runs.
class AsyncState {
public:
    enum class Status : uint8_t { Running, Done, Failed, Cancelled };

    virtual ~AsyncState() = default;
    virtual float GetProgress() const { return status == Status::Done ? 1 : progress; }

    bool IsDone() const { return status != Status::Running; }
    void Settle(Status result, std::exception_ptr error = nullptr);
    void AddWaiter(Waiter* waiter);

    // Ends the coroutine where it waits. One that is running ends at its next wait.
    void Stop();

    // For the coroutine's own machinery.
    void Begin(std::coroutine_handle<> frame, const Object* owner);
    bool Pause();  // before it waits; false if it was stopped, and then its frame is gone
    void Resume();
    void Finish();  // it has run to its end: frees it, then tells the others
    bool IsStopping() const { return _stopping; }

    void MarkHeard() { _heard = true; }
    void Hold() { _holders.fetch_add(1, std::memory_order_relaxed); }
    void Release();
    bool IsHeldOnce() const { return _holders.load(std::memory_order_acquire) == 1; }

    Status status = Status::Running;
    float progress = 0;
    std::exception_ptr error;

private:
    friend class Object;
    friend struct Waiter;
    void LeaveOwner();
    void Drop();

    std::atomic<int> _holders{0};
    bool _stopping = false;
    bool _running = false;
    bool _heard = false;  // somebody has seen the error
    std::coroutine_handle<> _frame;
    Waiter* _waiters = nullptr;
    Life* _owner = nullptr;
    AsyncState* _previous = nullptr;  // in the owner's list
    AsyncState* _next = nullptr;
};

template <class T>
struct AsyncResult : AsyncState {
    std::optional<T> value;
};
template <>
struct AsyncResult<void> : AsyncState {};

// A counted pointer to the shared state.
template <class S>
class StatePointer {
public:
    StatePointer() = default;
    explicit StatePointer(S* state) : _state(state) {
        if (_state) _state->Hold();
    }
    StatePointer(const StatePointer& other) : StatePointer(other._state) {}
    template <class U>
        requires std::is_convertible_v<U*, S*>
    StatePointer(const StatePointer<U>& other) : StatePointer(other.Get()) {}
    StatePointer(StatePointer&& other) noexcept : _state(std::exchange(other._state, nullptr)) {}
    StatePointer& operator=(StatePointer other) noexcept {
        std::swap(_state, other._state);
        return *this;
    }
    ~StatePointer() {
        if (_state) _state->Release();
    }
    S* operator->() const { return _state; }
    S* Get() const { return _state; }
    explicit operator bool() const { return _state; }

private:
    S* _state = nullptr;
};

// co_await Progress(0.5f) tells how far the running coroutine is, from 0 to 1.
struct Progress {
    explicit Progress(float value) : value(value) {}
    float value;
};

// A wait that knows its coroutine, so that a stopped one never wakes up again.
struct CoroutineWaiter : Waiter {
    explicit CoroutineWaiter(AsyncState* coroutine) : coroutine(coroutine) {
        wake = [](Waiter* waiter) { static_cast<CoroutineWaiter*>(waiter)->coroutine->Resume(); };
    }
    AsyncState* coroutine;
};

// The waits that the frame loop ends. None ends in the frame in which it began.
class FrameWait {
public:
    enum class Until : uint8_t { Time, RealTime, Test, EndOfFrame };
    FrameWait(Until until, double seconds) : _until(until), _due(seconds) {}
    explicit FrameWait(std::function<bool()> test) : _until(Until::Test), _test(std::move(test)) {}
    FrameWait(const FrameWait& other) : _until(other._until), _due(other._due), _test(other._test) {}
    ~FrameWait();

    void Begin(AsyncState* coroutine);

private:
    friend class Waits;
    Until _until;
    double _due = 0;  // seconds to wait, then the moment
    std::function<bool()> _test;
    AsyncState* _coroutine = nullptr;
    uint64_t _frame = 0;
};

inline FrameWait NextFrame() { return {FrameWait::Until::Time, -1}; }
inline FrameWait Seconds(double gameTime) { return {FrameWait::Until::Time, gameTime}; }
inline FrameWait RealSeconds(double time) { return {FrameWait::Until::RealTime, time}; }
inline FrameWait EndOfFrame() { return {FrameWait::Until::EndOfFrame, 0}; }
inline FrameWait Until(std::function<bool()> test) { return FrameWait(std::move(test)); }

template <class T>
class AsyncPromiseBase {
public:
    AsyncPromiseBase() : state(new AsyncResult<T>) {}
    // A method's coroutine hands over its object first.
    template <class First, class... Rest>
    explicit AsyncPromiseBase(First&& first, Rest&&...) : AsyncPromiseBase() {
        using Class = std::remove_cvref_t<First>;
        if constexpr (!std::is_lvalue_reference_v<First>) {
            return;
        } else if constexpr (std::is_base_of_v<Service, Class>) {
            _keeps = const_cast<Class&>(first).weak_from_this().lock();
            if (!_keeps) _owner = &first;
        } else if constexpr (std::is_base_of_v<Object, Class>) {
            _owner = &first;
        }
    }

    Async<T> get_return_object();
    std::suspend_never initial_suspend() noexcept { return {}; }
    auto final_suspend() noexcept {
        struct End {
            bool await_ready() noexcept { return false; }
            void await_suspend(std::coroutine_handle<>) noexcept {
                auto held = state;
                held->Finish();
            }
            void await_resume() noexcept {}
            StatePointer<AsyncResult<T>> state;
        };
        return End{state};
    }
    void unhandled_exception() { state->error = std::current_exception(); }

    template <class U>
    auto await_transform(Async<U> other);
    auto await_transform(Progress progress) {
        state->progress = progress.value;
        return std::suspend_never();
    }
    auto await_transform(FrameWait wait) {
        struct Awaiter {
            bool await_ready() { return false; }
            void await_suspend(std::coroutine_handle<>) {
                if (coroutine->Pause()) wait.Begin(coroutine);
            }
            void await_resume() {}
            FrameWait wait;
            AsyncState* coroutine;
        };
        return Awaiter{std::move(wait), state.Get()};
    }

    StatePointer<AsyncResult<T>> state;

private:
    const Object* _owner = nullptr;
    std::shared_ptr<Service> _keeps;
};

template <class T>
class AsyncPromise : public AsyncPromiseBase<T> {
public:
    using AsyncPromiseBase<T>::AsyncPromiseBase;
    template <class U>
    void return_value(U&& value) {
        this->state->value.emplace(std::forward<U>(value));
    }
};
template <>
class AsyncPromise<void> : public AsyncPromiseBase<void> {
public:
    using AsyncPromiseBase<void>::AsyncPromiseBase;
    void return_void() {}
};

template <class T>
class Async {
public:
    using promise_type = AsyncPromise<T>;
    using Result = T;

    Async() = default;  // nothing to wait for; awaiting it is an error
    explicit Async(StatePointer<AsyncResult<T>> state) : _state(std::move(state)) {}

    explicit operator bool() const { return bool(_state); }
    bool IsDone() const { return !_state || _state->IsDone(); }
    bool Succeeded() const { return _state && _state->status == AsyncState::Status::Done; }
    float GetProgress() const { return _state ? _state->GetProgress() : 1; }
    // Null unless it failed. Whoever asks has heard of the error, so it is not logged.
    std::exception_ptr Error() const {
        if (_state) _state->MarkHeard();
        return _state ? _state->error : nullptr;
    }

    // Ends it where it waits, without an error. Whoever awaits it gets Cancelled.
    void Stop() {
        if (_state) _state->Stop();
    }

    // The value, or the error thrown again. It must be done.
    std::add_lvalue_reference_t<const T> Get() const {
        Check();
        if constexpr (!std::is_void_v<T>) return *_state->value;
    }
    // The same by value. What nobody else holds, or nobody can copy, is moved out.
    T Take() {
        Check();
        if constexpr (!std::is_void_v<T>) {
            if constexpr (std::is_copy_constructible_v<T>) {
                if (!_state->IsHeldOnce()) return *_state->value;
            }
            return std::move(*_state->value);
        }
    }

    // Calls it once this is done, at once if it is done already. An object can own the call and take it along.
    void Then(const Object* owner, std::function<void(const Async&)> callback) const;
    void Then(std::function<void(const Async&)> callback) const { Then(nullptr, std::move(callback)); }

    const StatePointer<AsyncResult<T>>& State() const { return _state; }

private:
    void Check() const {
        if (!_state) throw BadCall("there is nothing to await");
        if (!_state->IsDone()) throw BadCall("the result is not there yet");
        _state->MarkHeard();
        if (_state->error) std::rethrow_exception(_state->error);
        if (_state->status == AsyncState::Status::Cancelled) throw Cancelled();
    }

    StatePointer<AsyncResult<T>> _state;
};

// An Async that is settled by hand, once; from any thread. If all copies go without a word, it is cancelled.
template <class T>
class Promise {
public:
    Promise() : _hold(std::make_shared<Hold>()) {}

    Async<T> Future() const { return Async<T>(_hold->state); }

    template <class U = T>
    void Resolve(U&& value) const
        requires(!std::is_void_v<T>);
    void Resolve() const
        requires(std::is_void_v<T>);
    void Reject(std::exception_ptr error) const;
    template <class E>
        requires std::is_base_of_v<std::exception, E>
    void Reject(E error) const {
        Reject(std::make_exception_ptr(std::move(error)));
    }
    void SetProgress(float progress) const;

private:
    struct Hold {
        StatePointer<AsyncResult<T>> state{new AsyncResult<T>};
        std::atomic<bool> told = false;  // another thread may have said how it went, and that is still on its way
        ~Hold();
    };
    std::shared_ptr<Hold> _hold;
};

// Runs it on the main thread, in the next frame's turn for coroutines. From any thread.
void Post(std::function<void()> function);
bool IsMainThread();
void RunOnWorker(std::function<void()> function);

// Runs the function on a worker thread and hands its result to the main thread. Give it all it needs by value.
template <class F>
auto Work(F function) -> Async<std::invoke_result_t<F&>>;

// Done when all are; the first failure fails it at once. Its progress is that of all together.
Async<> All(std::vector<StatePointer<AsyncState>> parts);
template <class... T>
    requires(sizeof...(T) > 1)
Async<> All(const Async<T>&... parts) {
    return All(std::vector<StatePointer<AsyncState>>{parts.State()...});
}
template <class T>
Async<> All(const std::vector<Async<T>>& parts) {
    std::vector<StatePointer<AsyncState>> states;
    for (auto& part : parts) states.push_back(part.State());
    return All(std::move(states));
}

}  // namespace base

#include "base/Async.inl"

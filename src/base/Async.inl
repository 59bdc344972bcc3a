#pragma once

namespace base {

template <class T>
Async<T> AsyncPromiseBase<T>::get_return_object() {
    state->Begin(std::coroutine_handle<AsyncPromise<T>>::from_promise(static_cast<AsyncPromise<T>&>(*this)), _owner);
    return Async<T>(state);
}

template <class T>
template <class U>
auto AsyncPromiseBase<T>::await_transform(Async<U> other) {
    struct Awaiter : CoroutineWaiter {
        Awaiter(AsyncState* coroutine, Async<U> other) : CoroutineWaiter(coroutine), other(std::move(other)) {}
        bool await_ready() { return other.IsDone() && !coroutine->IsStopping(); }
        void await_suspend(std::coroutine_handle<>) {
            if (coroutine->Pause()) other.State()->AddWaiter(this);
        }
        U await_resume() { return other.Take(); }
        Async<U> other;
    };
    return Awaiter(state.Get(), std::move(other));
}

template <class T>
void Async<T>::Then(const Object* owner, std::function<void(const Async&)> callback) const {
    if (!_state) throw BadCall("there is nothing to wait for");
    if (IsDone()) return callback(*this);
    struct Callback : Waiter {
        Async async;
        Ref<const Object> owner;
        bool owned;
        std::function<void(const Async&)> function;
    };
    auto* waiter = new Callback;
    waiter->async = *this;
    waiter->owner = Ref<const Object>(owner);
    waiter->owned = owner != nullptr;
    waiter->function = std::move(callback);
    waiter->wake = [](Waiter* woken) {
        std::unique_ptr<Callback> self(static_cast<Callback*>(woken));
        if (!self->owned || self->owner) Guard([&] { self->function(self->async); });
    };
    _state->AddWaiter(waiter);
}

template <class F>
void OnMain(F function) {
    if (IsMainThread()) {
        function();
    } else {
        Post(std::move(function));
    }
}

template <class T>
template <class U>
void Promise<T>::Resolve(U&& value) const
    requires(!std::is_void_v<T>)
{
    // std::function copies, so what can only be moved travels behind a pointer.
    auto held = std::make_shared<T>(std::forward<U>(value));
    _hold->told = true;
    OnMain([state = _hold->state, held] {
        if (state->IsDone()) return;
        state->value.emplace(std::move(*held));
        state->Settle(AsyncState::Status::Done);
    });
}

template <class T>
void Promise<T>::Resolve() const
    requires(std::is_void_v<T>)
{
    _hold->told = true;
    OnMain([state = _hold->state] { state->Settle(AsyncState::Status::Done); });
}

template <class T>
void Promise<T>::Reject(std::exception_ptr error) const {
    _hold->told = true;
    OnMain([state = _hold->state, error] { state->Settle(AsyncState::Status::Failed, error); });
}

template <class T>
void Promise<T>::SetProgress(float progress) const {
    OnMain([state = _hold->state, progress] { state->progress = progress; });
}

template <class T>
Promise<T>::Hold::~Hold() {
    if (!told) OnMain([state = state] { state->Settle(AsyncState::Status::Cancelled); });
}

template <class F>
auto Work(F function) -> Async<std::invoke_result_t<F&>> {
    using T = std::invoke_result_t<F&>;
    Promise<T> promise;
    auto held = std::make_shared<F>(std::move(function));
    RunOnWorker([promise, held]() mutable {
        try {
            if constexpr (std::is_void_v<T>) {
                (*held)();
                held.reset();
                promise.Resolve();
            } else {
                T value = (*held)();
                held.reset();
                promise.Resolve(std::move(value));
            }
        } catch (...) {
            promise.Reject(std::current_exception());
        }
    });
    return promise.Future();
}

}  // namespace base

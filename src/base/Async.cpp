#include "base/Async.h"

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
    for (Waiter** link = &target->_waiters; *link; link = &(*link)->next) {
        if (*link != this) continue;
        *link = next;
        break;
    }
    target->MarkHeard();  // somebody did await it, and has lost interest: that is no failure to report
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

}  // namespace base

/*
 * Calls its tickables at each frame's Update. Add and Remove only append or mark entries, and Tick
 * clears out the marked ones before its round, so the list never shrinks under the loop.
 */
#include "core/time/UpdateTickSystem.h"

#include "base/Frame.h"

namespace Zelk {

UpdateTickSystem::UpdateTickSystem() { base::Frame::Update.Add(this, &UpdateTickSystem::Tick); }

void UpdateTickSystem::Add(ITickable* tickable) {
    if (!tickable) return;
    // Whoever leaves and comes back in one frame keeps its place.
    for (auto& entry : _entries) {
        if (entry.leaving && entry.tickable == tickable) {
            entry.leaving = false;
            return;
        }
    }
    _entries.push_back({tickable});
}

void UpdateTickSystem::Remove(ITickable* tickable) {
    // Marks every entry of this tickable, as it may have been added more than once.
    for (auto& entry : _entries) entry.leaving |= entry.tickable == tickable;
}

void UpdateTickSystem::RemoveAll() {
    for (auto& entry : _entries) entry.leaving = true;
}

void UpdateTickSystem::Tick() {
    if (_paused) return;
    std::erase_if(_entries, [](const Entry& entry) { return entry.leaving || !entry.tickable; });
    // The count is taken beforehand, so what a tickable adds waits for the next frame. Going by
    // index survives the vector's growth.
    for (size_t i = 0, count = _entries.size(); i < count; i++) {
        if (ITickable* tickable = _entries[i].tickable.Get()) base::Guard([&] { tickable->Tick(); });
    }
}

}  // namespace Zelk

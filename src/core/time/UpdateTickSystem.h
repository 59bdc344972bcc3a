#pragma once

#include "base/Object.h"
#include "core/time/ITickSystem.h"

#include <vector>

namespace Zelk {

// Ticks in the order of registration. One that throws is logged and the others go on; one that is gone is forgotten.
class UpdateTickSystem : public base::Service, public ITickSystem {
public:
    UpdateTickSystem();

    void Add(ITickable* tickable) override;
    void Remove(ITickable* tickable) override;
    void RemoveAll() override;
    void Pause() override { _paused = true; }
    void Resume() override { _paused = false; }

private:
    struct Entry {
        base::Ref<ITickable> tickable;
        bool leaving = false;
    };
    void Tick();

    std::vector<Entry> _entries;
    bool _paused = false;
};

}  // namespace Zelk

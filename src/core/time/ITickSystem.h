#pragma once

namespace Zelk {

// Something that wants a call every frame without being part of the scene.
class ITickable {
public:
    virtual ~ITickable() = default;
    virtual void Tick() = 0;
};

class ITickSystem {
public:
    virtual ~ITickSystem() = default;
    // Both count from the next frame on when a tick is under way.
    virtual void Add(ITickable* tickable) = 0;
    virtual void Remove(ITickable* tickable) = 0;
    virtual void RemoveAll() = 0;
    // The frames between the two are lost.
    virtual void Pause() = 0;
    virtual void Resume() = 0;
};

}  // namespace Zelk

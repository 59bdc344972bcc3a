#pragma once

#include "core/context/RigwellContext.h"

namespace Zelk {

// The services of the level on the screen, in front of the screen's and the game's.
class Match3LevelContext : public RigwellContext {
public:
    explicit Match3LevelContext(IContext& screen) : RigwellContext(true), _screen(&screen) {}
    void Register() { RegisterContextOverride(_screen.Get()); }

    // One that is there for the level alone, and goes with it. Where the game has one of that kind, that one answers:
    // so a reporter or an event takes part in every level without knowing of any.
    template <class Key, class Made = Key>
    void Make() {
        if (!_screen->Find<Key>()) AddServiceToRegisterOverride<Key>(std::make_shared<Made>());
    }
    // A component of the screen.
    template <class T>
    void Add(const base::Ref<T>& component) {
        AddServiceToRegisterOverride<T>(component.Get());
    }

private:
    base::Ref<IContext> _screen;
};

}  // namespace Zelk

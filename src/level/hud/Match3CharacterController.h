#pragma once

#include "engine/motion/Skeleton.h"
#include "match3/rules/actions/BoardActions.h"

namespace Zelk {

// The guide beside the goals, who feels with the player. What it has no animation for it lets pass.
class Match3CharacterController : public engine::Component {
public:
    DESCRIBED;

    // As at the start of a level: free, and jumping in.
    void PrepareRuvedu();
    void SetCurrentIdleAnim(Match3CharacterAnim idle) { Figure().animation = base::ToText(idle); }
    // Afterwards it goes back to its idle one, unless this one is to go on.
    void PlayAnimation(Match3CharacterAnim animation, bool loop = false);
    void Lock(bool isLocked) { _isLocked = isLocked; }  // it keeps to what it does
    void Freeze(bool isFrozen) { Figure().speed = isFrozen ? 0 : 1; }

    // What it does while nothing happens, by how the level stands.
    enum class Mood { Calm, Worried, Sad };
    void SetMood(Mood mood);
    const std::string& Playing() const { return Figure().Playing(); }

private:
    engine::Skeleton& Figure() const;

    base::Ref<engine::Skeleton> _figure;
    bool _isLocked = false;
};

}  // namespace Zelk

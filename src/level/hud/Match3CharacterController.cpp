/*
 * Plays the guide's animations on whichever skeleton is found among its children. The skeleton's
 * `animation` holds the idle one, which both moods and rain overwrite, so the latest call wins.
 * While it is locked, PlayAnimation and SetMood do nothing.
 */
#include "level/hud/Match3CharacterController.h"

namespace Zelk {

using Anim = Match3CharacterAnim;

DESCRIBE(Match3CharacterController, BASE(engine::Component), FIELD(_figure));

// A theme may have put another in its place.
engine::Skeleton& Match3CharacterController::Figure() const {
    auto* shown = GetComponentInChildren<engine::Skeleton>();
    return shown ? *shown : *_figure;
}

void Match3CharacterController::PrepareRuvedu() {
    // Unlocking comes first, for PlayAnimation would pass over the intro while the lock is on.
    Lock(false);
    Freeze(false);
    SetCurrentIdleAnim(Anim::Idle);
    PlayAnimation(Anim::Intro);
}

void Match3CharacterController::PlayAnimation(Anim animation, bool loop) {
    const std::string name = base::ToText(animation);
    if (_isLocked || !Figure().Has(name)) return;
    if (animation == Anim::RainIntro) SetCurrentIdleAnim(Anim::RainIdle);
    if (animation == Anim::RainOutro) SetCurrentIdleAnim(Anim::Idle);
    loop ? Figure().Set(name) : Figure().Once(name);
}

void Match3CharacterController::SetMood(Mood mood) {
    static constexpr const char* animations[] = {"Idle", "Worried", "Sad"};
    const std::string name = animations[int(mood)];
    if (_isLocked || Figure().animation == name) return;
    Figure().animation = name;
    Figure().Set(name);
}

}  // namespace Zelk

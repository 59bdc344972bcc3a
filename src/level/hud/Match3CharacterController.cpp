#include "level/hud/Match3CharacterController.h"

namespace Zelk {

using Anim = Match3CharacterAnim;

DESCRIBE(Match3CharacterController, BASE(engine::Component), FIELD(_figure));

void Match3CharacterController::PrepareRuvedu() {
    Lock(false);
    Freeze(false);
    SetCurrentIdleAnim(Anim::Idle);
    PlayAnimation(Anim::Intro);
}

void Match3CharacterController::PlayAnimation(Anim animation, bool loop) {
    const std::string name = base::ToText(animation);
    if (_isLocked || !_figure->Has(name)) return;
    if (animation == Anim::RainIntro) SetCurrentIdleAnim(Anim::RainIdle);
    if (animation == Anim::RainOutro) SetCurrentIdleAnim(Anim::Idle);
    loop ? _figure->Set(name) : _figure->Once(name);
}

void Match3CharacterController::SetMood(Mood mood) {
    static constexpr const char* animations[] = {"Idle", "Worried", "Sad"};
    const std::string name = animations[int(mood)];
    if (_isLocked || _figure->animation == name) return;
    _figure->animation = name;
    _figure->Set(name);
}

}  // namespace Zelk

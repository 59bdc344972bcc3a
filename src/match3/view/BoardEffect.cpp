/*
 * Dresses a pooled view in the caller's parameters when it begins, and when its duration is over
 * takes away the body and stops the particles. The object itself stays active through the fade.
 */
#include "match3/view/BoardEffect.h"

#include "engine/motion/Animator.h"
#include "engine/motion/Particles.h"

namespace Zelk {

using namespace engine;

DESCRIBE(BoardEffect, BASE(engine::Component), FIELD(container), FIELD(lifetime), FIELD(stock), FIELD(turns),
         FIELD(tinted), FIELD(skins), FIELD(picture), FIELD(text), FIELD(note), FIELD(body));

void BoardEffect::Begin(const FxOptionalParameters& parameters) {
    for (const auto& part : tinted) {
        // A graphic keeps its own opacity and takes only the hue.
        if (auto* graphic = part->GetComponent<Graphic>()) graphic->color = parameters.col.WithAlpha(graphic->color.a);
        if (auto* effect = part->GetComponent<Effect>()) effect->color = parameters.col;
    }
    // An index outside the list hides them all.
    for (size_t i = 0; i < skins.size(); i++) skins[i]->SetActive(static_cast<int>(i) == parameters.skin);
    if (picture && !parameters.picture.empty()) picture->sprite = Asset<Sprite>(parameters.picture);
    if (text) text->text = parameters.text;
    if (note) note->text = parameters.note;
    if (body) body->SetActive(true);
    Owner().SetLocalScale({parameters.scale, parameters.scale, 1});
    Owner().SetLocalAngle(parameters.angle);
    Owner().SetActive(true);
    auto* animator = GetComponent<Animator>();
    if (!animator || parameters.duration <= 0) return;
    animator->Evaluate();
    // A clip of 0.6 seconds asked to last 0.3 plays at speed 2. The return above also keeps a zero
    // duration out of this division.
    animator->speed = animator->Length() / parameters.duration;
}

void BoardEffect::Fade() {
    if (body) body->SetActive(false);
    for (Particles* particles : GetComponentsInChildren<Particles>()) particles->Stop(false);
}

}  // namespace Zelk

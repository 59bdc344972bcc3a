#pragma once

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/CanvasPart.h"
#include "engine/ui/ScrollView.h"

// What many views do with the engine's parts, and these do not do themselves.
namespace Zelk {

// Back to its state "Main", or to its very beginning if it has none.
void PlayMainOrRebind(engine::Animator& animator, bool resetParameters = true);

// Always equally fast: `secondsPerUnit` is what the whole way from 0 to 1 would take.
engine::Tween DoAlpha(engine::Graphic& graphic, float alpha, float secondsPerUnit);
engine::Tween DoAlpha(engine::SpriteRenderer& sprite, float alpha, float secondsPerUnit);

// 1 is the top, 0 the end.
engine::Tween ScrollVerticalToNormalizedPosition(engine::ScrollView& view, float position, float seconds);

// As large in the world as that, whatever those above it are.
void SetGlobalScale(engine::SceneObject& object, engine::Vec3 scale);

// Also if they only touch.
bool Intersect(const engine::Rect& first, const engine::Rect& second);
// `overstepping` is the room on the nearer side, or minus what sticks out; negated where that side is left or below.
bool Contains(const engine::Rect& outer, const engine::Rect& inner, engine::Vec2& overstepping);

}  // namespace Zelk

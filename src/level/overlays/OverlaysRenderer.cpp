/*
 * Plays overlays over the board and keeps them for reuse by name. LoadAndLaunchOverlay makes a
 * view on first demand and launches it, after which it switches itself off when its time is up.
 * StopAll ends them early but leaves them loaded.
 */
#include "level/overlays/OverlaysRenderer.h"

#include "core/text/TextUtility.h"
#include "engine/scene/Template.h"

namespace Zelk {

using engine::Tween;

DESCRIBE(BoardOverlayEffect, BASE(engine::Component), FIELD(seconds), FIELD(text));
DESCRIBE(OverlaysRenderer, BASE(engine::Component), FIELD(_discoRushCollect));

void BoardOverlayEffect::Launch() {
    // Switching off first makes a running overlay start anew and drops its old timer, which would
    // otherwise cut the new run short.
    StopAndClear();
    Owner().SetActive(true);
    _end = Tween::Wait(seconds).SetOwner(this).OnComplete(this, &BoardOverlayEffect::StopAndClear);
}

void BoardOverlayEffect::StopAndClear() {
    _end.Kill();
    Owner().SetActive(false);
}

BoardOverlayEffect* OverlaysRenderer::LoadAndLaunchOverlay(const std::string& overlayName) {
    // The lookup adds an empty entry, which stays if loading fails. StopAll therefore checks for
    // null, and a later call tries again.
    auto& effect = _loadedAssetsDict[overlayName];
    if (!effect) {
        engine::SceneObject& made = engine::Asset<engine::Template>(overlayName)->Instantiate(&Owner());
        effect = made.GetComponent<BoardOverlayEffect>();
        if (!effect) {
            made.Destroy();
            base::LogError("Prefab {} does not have OverlayEffect script", overlayName);
            return nullptr;
        }
    }
    effect->Launch();
    return effect.Get();
}

void OverlaysRenderer::StopAll() {
    for (const auto& [name, effect] : _loadedAssetsDict) {
        if (effect) effect->StopAndClear();
    }
}

base::Async<> OverlaysRenderer::ShowDiscoRushCollect(engine::Vec2 place, float totalDuration, int count) {
    engine::Label& label = engine::Clone(*_discoRushCollect, &Owner());
    label.Owner().SetPosition({place});
    // The callback holds a reference to the label, which is destroyed only after the counting has
    // been awaited.
    const auto write = [&label](int counted) { label.text = ToCurrency(counted); };
    auto counting = Tween::Value(&label, 1, count, totalDuration, write).Done();
    co_await counting;
    co_await Tween::Scale(label.Owner(), 0, 0.25f).SetEase(engine::Ease::InBack).SetDelay(0.4f).Done();
    label.Owner().Destroy();
}

}  // namespace Zelk

/*
 * Sizes bursts of particles to a field of cells, and replays particles from the start, for a
 * button or for other code. Scaling swaps in a changed copy of the style, so the style that was
 * there stays as it was.
 */
#include "ui/motion/ParticleControllers.h"

#include "engine/ui/Button.h"

namespace Zelk {

DESCRIBE(ParticleSystemEmitterSizeScaler, BASE(engine::Component), FIELD(_psSpheres), FIELD(_psRectangles));
DESCRIBE(AutoPlay, BASE(engine::Component), FIELD(_particleSystem));

void ParticleSystemEmitterSizeScaler::SetParticlesEmitterSize(int x, int y) {
    const int shorter = std::min(x, y);
    // For 3 by 5 cells these get 3 times the area each way and 5 times the burst, the rectangles
    // below 15 times.
    for (const auto& round : _psSpheres) Scale(*round, {float(shorter), float(shorter)}, 2 * shorter - 1);
    for (const auto& square : _psRectangles) Scale(*square, {float(x), float(y)}, x * y);
}

void ParticleSystemEmitterSizeScaler::Scale(engine::Particles& particles, engine::Vec2 area, int burst) {
    auto& original = _defaults[&particles];
    // Kept at the first call only: sizes 2 and then 3 give 3 times the original, not 6.
    if (!original) original = particles.motion;
    auto style = std::make_shared<engine::ParticleStyle>(*original);
    style->area = style->area * area;
    style->burst *= burst;
    particles.motion = style;
}

void AutoPlay::OnStart() {
    GetComponent<engine::Button>()->Clicked.Add(this, [this] {
        if (_particleSystem) Replay(*_particleSystem);
    });
}

void Replay(engine::Particles& particles) {
    particles.Owner().SetActive(true);
    particles.Clear();
    particles.Play();
}

}  // namespace Zelk

#pragma once

#include "engine/motion/Particles.h"

namespace Zelk {

// Fits particles that were made for one cell of the board to so many cells.
class ParticleSystemEmitterSizeScaler : public engine::Component {
public:
    DESCRIBED;
    void SetParticlesEmitterSize(int x, int y);  // always from the style as it was made

private:
    void Scale(engine::Particles& particles, engine::Vec2 area, int burst);

    std::vector<base::Ref<engine::Particles>> _psSpheres, _psRectangles;
    base::OrderedMap<const engine::Particles*, engine::Asset<engine::ParticleStyle>> _defaults;
};

// Plays particles whenever the button beside it is tapped.
class AutoPlay : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnStart() override;

private:
    base::Ref<engine::Particles> _particleSystem;
};

// Switches their object on, and lets them begin anew.
void Replay(engine::Particles& particles);

}  // namespace Zelk

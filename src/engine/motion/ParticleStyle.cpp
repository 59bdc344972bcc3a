/*
 * Makes a particle style ready for playing once it has been read from data. Prepare samples the
 * size and color curves into tables of Steps + 1 entries, which drawing blends instead of asking
 * the curves, and turns the burst texts into pairs of time and count.
 */
#include "engine/motion/ParticleStyle.h"

#include "engine/motion/MotionKind.h"
#include "engine/motion/Words.h"

namespace engine {

DESCRIBE(Range, FIELD(from), FIELD(to));
DESCRIBE(ParticleStyle, FIELD(sprite), FIELD(burst), FIELD(bursts), FIELD(rate), FIELD(duration), FIELD(loop),
         FIELD(prewarm), FIELD(limit), FIELD(shape), FIELD(area), FIELD(life), FIELD(speed), FIELD(direction),
         FIELD(outwards), FIELD(gravity), FIELD(drag), FIELD(sway), FIELD(swayTime), FIELD(local), FIELD(scale),
         FIELD(angle), FIELD(spin), FIELD(tumble), FIELD(pointsAhead), FIELD(stretch), FIELD(colors), FIELD(size),
         FIELD(color), FIELD(additive));

void ParticleStyle::Prepare(const std::string& name) {
    for (int i = 0; i <= Steps; i++) {
        const float time = float(i) / Steps;
        // Without keys the size is 1 throughout, so only scale counts.
        sizes[size_t(i)] = size.Keys() ? size.At(time) : 1;
        tints[size_t(i)] = color.At(time);
    }
    for (const auto& text : bursts) {
        std::string_view rest = text;
        float time = 0, count = 0;
        // "0.2:12" gives 12 particles at 0.2 seconds; a text that fails is logged and left out.
        if (TakeNumber(rest, time) && IsNumber(rest, count)) {
            laterBursts.emplace_back(time, int(count));
        } else {
            base::LogError("{}: '{}' is no burst: it needs a time and a count, as in 0.2:12", name, text);
        }
    }
    limit = std::clamp(limit, 0, 10000);
}

}  // namespace engine

DEFINE_ASSET_KIND(engine::ParticleStyle, engine::MotionKind<engine::ParticleStyle>({"burst", "bursts", "rate"}))

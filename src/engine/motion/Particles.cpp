/*
 * Creates, moves and draws particles as a ParticleStyle describes them. Play resets the clock and
 * marks a new start; Begin then emits the opening burst and runs the prewarm, either at once or in
 * the next Step. Each Step lets Fly age and move what exists, then lets Come emit what is due, and
 * raises Ended when nothing plays or flies any more. Draw turns the particles into textured quads,
 * grouped by texture. Emitting, flying and drawing all read the style through motion, so it has to
 * be there before they run.
 */
#include "engine/motion/Particles.h"

#include "engine/app/Device.h"
#include "engine/motion/MotionKind.h"

namespace engine {

DESCRIBE(Particles, BASE(Effect), FIELD(motion), FIELD(plays), FIELD(sprite), FIELD(amount), FIELD(seed), METHOD(Play),
         METHOD(Stop), METHOD(Clear), METHOD(Emit));

namespace {

// Half as many at the lowest quality.
float Afforded(float amount) { return amount * float(2 + Device::QualityLevel) / 4; }

}  // namespace

template <class F>
void Particles::Each(bool withChildren, F act) {
    if (!withChildren) return act(*this);
    for (auto* particles : GetComponentsInChildren<Particles>()) act(*particles);
}

void Particles::Join() {
    Effect::Join();
    CheckMotion(motion, Owner().Path());
    // Only this one: particles further down start in their own Join.
    if (plays) Play(false);
}

void Particles::Leave() {
    _isPlaying = false;
    _particles.clear();
    Effect::Leave();
}

void Particles::Play(bool withChildren) {
    Each(withChildren, [](Particles& one) {
        if (!one.motion.Get() || !one.IsActive()) return;
        // Seeding again at each Play repeats the same sequence; with 0 the generator simply runs
        // on.
        if (one.seed != 0) one._random = base::Random(uint64_t(one.seed));
        one._time = one._owed = 0;
        one._isPlaying = true;
        one._isNew = true;
        // Begin puts particles into the world, so it needs the object's place. Until there is one,
        // _isNew stays set and Step begins instead.
        if (one.IsPlaced()) one.Begin();
    });
}

void Particles::Begin() {
    _isNew = false;
    const ParticleStyle& style = *motion;
    // Rounded, not cut: a burst of 5 at quality level 0 is 2.5 and gives 3.
    Emit(int(std::lround(float(style.burst) * Afforded(amount))));
    if (!style.prewarm) return;
    // Long enough for the first particles to have died, so the picture is a settled one. With
    // duration 1 and lives up to 3 that is about 60 steps. A style that doesn't loop uses up its
    // duration here and only flies out afterwards.
    const float whole = std::max(style.duration, style.life.Largest());
    for (float time = 0; time < whole; time += 0.05f) Advance(0.05f);
}

void Particles::Stop(bool withChildren) {
    Each(withChildren, [](Particles& one) { one._isPlaying = false; });
}

void Particles::Clear(bool withChildren) {
    Each(withChildren, [](Particles& one) { one._particles.clear(); });
}

bool Particles::IsAlive(bool withChildren) const {
    if (_isPlaying || !_particles.empty()) return true;
    if (!withChildren) return false;
    for (auto* particles : GetComponentsInChildren<Particles>()) {
        // Asked without children, as the loop already visits all of them.
        if (particles->IsAlive(false)) return true;
    }
    return false;
}

void Particles::Emit(int count) {
    if (!motion.Get()) return;
    // With a limit of 1000 and 990 flying, a call for 30 adds 10. A result below zero adds none.
    count = std::min(count, motion->limit - Count());
    for (int i = 0; i < count; i++) Add();
}

// --- Each frame ---

void Particles::Step(float seconds) {
    // Idle particles stop here, so Ended isn't raised again in every frame after the last one
    // died.
    if (!_isPlaying && _particles.empty()) return;
    if (!motion.Get()) return Clear(false);
    if (_isNew) Begin();
    Advance(seconds);
    if (!_isPlaying && _particles.empty()) Ended.Guarded();
}

void Particles::Advance(float seconds) {
    // Flying comes first: the dead make room under the limit, and newcomers are not moved in the
    // frame they are born in.
    Fly(seconds);
    if (_isPlaying) Come(seconds);
}

void Particles::Come(float seconds) {
    const ParticleStyle& style = *motion;
    const float before = _time;
    _time += seconds;
    for (const auto& [time, count] : style.laterBursts) {
        // The beginning of the window is left out and its end counts, so a burst on the border of
        // two frames comes in the earlier one only.
        if (time > before && time <= _time) Emit(int(std::lround(float(count) * Afforded(amount))));
    }
    // Fractions are carried over: 30 a second at 60 frames owes 0.5 a frame, so one comes every
    // second frame. Without loop only the part of the frame within the duration counts.
    _owed += style.rate * Afforded(amount) *
             (style.loop ? seconds : std::min(seconds, std::max(style.duration - before, 0.0f)));
    // What the limit then refuses is lost, as it is already taken off the debt.
    const int due = int(_owed);
    _owed -= float(due);
    Emit(due);
    if (_time < style.duration) return;
    if (!style.loop) {
        // Those in the air go on; Step raises Ended after the last of them.
        _isPlaying = false;
    } else if (style.duration > 0) {
        // Each round starts with the opening burst again. A loop with duration 0 has no rounds,
        // and only its rate goes on.
        _time = std::fmod(_time, style.duration);
        Emit(int(std::lround(float(style.burst) * Afforded(amount))));
    }
}

void Particles::Fly(float seconds) {
    const ParticleStyle& style = *motion;
    // An exponential makes drag independent of the frame rate: with drag 1 about 37% of the speed
    // is left after a second, in however many steps.
    const float kept = std::exp(-style.drag * seconds);
    for (size_t i = 0; i < _particles.size();) {
        Particle& particle = _particles[i];
        particle.age += seconds;
        if (particle.age >= particle.life) {
            // The last one fills the gap, which is cheap but changes the order. The index stays,
            // so that the one moved here still gets its turn in this frame.
            particle = _particles.back();
            _particles.pop_back();
            continue;
        }
        // Gravity isn't turned with the object: for particles in the world it points the same way
        // however the object lies, while local ones have it in the object's own space.
        particle.speed = particle.speed * kept + style.gravity * (seconds * particle.unit);
        particle.place += particle.speed * seconds;
        particle.angle += particle.spin * seconds;
        i++;
    }
}

void Particles::Add() {
    const ParticleStyle& style = *motion;
    // A number is drawn even for a fixed range, so making it a real range doesn't shift what a
    // seed gives to the later picks.
    const auto pick = [this](const Range& range) { return range.At(_random.Range(0.0f, 1.0f)); };
    const auto pickOne = [this](size_t count) { return count > 1 ? size_t(_random.Range(0, int(count))) : 0; };

    Vec2 place;
    if (style.shape == ParticleShape::Box) {
        place = {_random.Range(-0.5f, 0.5f), _random.Range(-0.5f, 0.5f)};
    } else {
        // The root spreads particles evenly over the disc. Without it half of them would lie
        // within half the radius, which is only a quarter of the area.
        const float far = style.shape == ParticleShape::Ring ? 1 : std::sqrt(_random.Range(0.0f, 1.0f));
        place = Vec2{far / 2, 0}.Rotated(_random.Range(0.0f, 360.0f));
    }
    place = place * style.area;
    const float direction = pick(style.direction);
    // The exact middle has no outwards, so there the picked direction is used.
    const Vec2 ahead = style.outwards && place != Vec2() ? place.Normalized() : Vec2{1, 0}.Rotated(direction);

    Particle& particle = _particles.emplace_back();
    particle = {};
    particle.speed = ahead * pick(style.speed);
    particle.unit = 1;
    particle.place = place;
    // World particles are converted once, at birth, and then no longer depend on the object. In an
    // object scaled by 2 the unit is 2, which doubles size, sway and gravity as well.
    if (!style.local) {
        const Matrix& world = Owner().ToWorld();
        const Vec3 begin = world.Point(place);
        particle.speed = world.Direction(particle.speed).Xy();
        particle.unit = world.Direction({0, 1, 0}).Length();
        particle.place = begin.Xy();
        particle.depth = begin.z;
    }
    // Put divides by life, and by swayTime below, so neither may be 0.
    particle.life = std::max(pick(style.life), 0.01f);
    particle.size = pick(style.scale) * particle.unit;
    particle.angle = pick(style.angle);
    particle.spin = pick(style.spin);
    particle.tumble = pick(style.tumble);
    particle.sway = pick(style.sway) * particle.unit * (_random.Chance(0.5f) ? 1 : -1);
    particle.swayTime = std::max(pick(style.swayTime), 0.01f);
    if (!style.colors.empty()) particle.color = style.colors[pickOne(style.colors.size())];
    particle.sprite = uint16_t(pickOne(style.sprite.size()));
}

// --- Drawing ---

const Sprite* Particles::PictureOf(const Particle& particle) const {
    if (sprite) return sprite.Get();
    return particle.sprite < motion->sprite.size() ? motion->sprite[particle.sprite].Get() : nullptr;
}

void Particles::Draw(Renderer& renderer, DrawStyle style) {
    if (_particles.empty() || !motion.Get()) return;
    style.blend = motion->additive ? Blend::Additive : Blend::Normal;
    const Matrix* world = motion->local ? &Owner().ToWorld() : nullptr;
    // Neighbours with the same texture go together.
    for (size_t i = 0; i < _particles.size();) {
        const Sprite* first = PictureOf(_particles[i]);
        const Texture* texture = first ? first->texture.get() : nullptr;
        size_t end = i + 1;
        while (end < _particles.size()) {
            const Sprite* next = PictureOf(_particles[end]);
            if ((next ? next->texture.get() : nullptr) != texture) break;
            end++;
        }
        // The textures A, A, B, A make three calls, with 2, 1 and 1 quads. A run without a texture
        // is skipped.
        if (texture) {
            auto corners = renderer.DrawQuads(int(end - i), texture, style);
            for (Vertex* at = corners.data(); i < end; i++, at += 4) {
                Put(_particles[i], *PictureOf(_particles[i]), at);
                if (!world) continue;
                // Local particles are kept in the object's space and reach the world only here.
                for (int corner = 0; corner < 4; corner++) at[corner].position = world->Point(at[corner].position);
            }
        }
        i = end;
    }
}

void Particles::Put(const Particle& particle, const Sprite& picture, Vertex* corners) const {
    const ParticleStyle& style = *motion;
    const float share = particle.age / particle.life * ParticleStyle::Steps;
    // At age 0.3 of a life of 1 the share is 9.6: entry 9, blended 0.6 towards entry 10. The bound
    // keeps step + 1 inside the table if rounding brings the share to 32.
    const size_t step = std::min(size_t(share), size_t(ParticleStyle::Steps - 1));
    const float into = share - float(step);
    const float size = particle.size * Lerp(style.sizes[step], style.sizes[step + 1], into);
    const Color tint = Lerp(style.tints[step], style.tints[step + 1], into) * particle.color * color;

    Vec2 across{size, size};
    float angle = particle.angle;
    if (style.pointsAhead) {
        angle += Degrees(std::atan2(particle.speed.y, particle.speed.x));
        // With stretch 1 and a speed of 500 points a second it is 1.5 times as long. Dividing by
        // unit takes the object's scale out of the speed.
        across.x *= 1 + style.stretch * particle.speed.Length() / (1000 * particle.unit);
    }
    // Paper that turns in depth shows its narrow side, and then its back.
    if (particle.tumble != 0) across.y *= std::cos(particle.age * particle.tumble * 2 * Pi);
    const float turn = Radians(angle), c = std::cos(turn), s = std::sin(turn);
    Vec2 place = particle.place;
    // Sway only shifts the drawn place; the flight itself doesn't know of it.
    if (particle.sway != 0) place.x += particle.sway * std::sin(particle.age / particle.swayTime * 2 * Pi);

    // The trimmed rectangle is measured from the pivot of the whole picture, so trimming doesn't
    // move it.
    const Vec2 low = picture.trim.Min() - picture.size * picture.pivot, high = low + picture.trim.Size();
    const Rect uv = picture.Uv();
    const std::uint32_t packed = tint.Packed();
    const auto put = [&](int corner, float x, float y, float u, float v) {
        // Scaled before it is turned, so that stretch and tumble follow the particle's own axes.
        x *= across.x;
        y *= across.y;
        corners[corner].position = {place.x + x * c - y * s, place.y + x * s + y * c, particle.depth};
        corners[corner].uv = {u, v};
        corners[corner].color = packed;
    };
    put(0, low.x, low.y, uv.x, uv.y);
    put(1, low.x, high.y, uv.x, uv.y + uv.height);
    put(2, high.x, high.y, uv.x + uv.width, uv.y + uv.height);
    put(3, high.x, low.y, uv.x + uv.width, uv.y);
}

}  // namespace engine

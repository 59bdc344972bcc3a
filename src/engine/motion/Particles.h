#pragma once

#include "base/Random.h"
#include "engine/motion/Effect.h"
#include "engine/motion/ParticleStyle.h"

namespace engine {

// Particles in one of the styles of content/motion: {"Particles": {"motion": "confetti"}}. They begin when their object
// is switched on. What is said to one with its children goes for all particles below.
class Particles : public Effect {
public:
    DESCRIBED;

    Asset<ParticleStyle> motion;
    bool plays = true;     // by itself
    Asset<Sprite> sprite;  // instead of the style's
    float amount = 1;      // times as many
    int seed = 0;          // the same number looks the same every time; 0: always different

    void Play(bool withChildren = true);
    // No new ones; those that fly end their lives.
    void Stop(bool withChildren = true);
    void Clear(bool withChildren = true);
    void Emit(int count);

    bool IsPlaying() const { return _isPlaying; }  // more will come
    bool IsAlive(bool withChildren = true) const;
    int Count() const { return int(_particles.size()); }
    base::Event<> Ended;  // nothing more comes, and the last one is gone

protected:
    void Step(float seconds) override;
    void Draw(Renderer& renderer, DrawStyle style) override;
    void Join() override;
    void Leave() override;

private:
    struct Particle {
        Vec2 place, speed;
        float depth, age, life, size;
        float angle, spin, tumble;
        float sway, swayTime, unit;  // unit: the size of a point where it began
        Color color;
        uint16_t sprite;
    };
    template <class F>
    void Each(bool withChildren, F act);
    void Begin();
    void Advance(float seconds);
    void Come(float seconds);
    void Fly(float seconds);
    void Add();
    void Put(const Particle& particle, const Sprite& picture, Vertex* corners) const;
    const Sprite* PictureOf(const Particle& particle) const;

    std::vector<Particle> _particles;
    base::Random _random;
    float _time = 0, _owed = 0;
    bool _isPlaying = false, _isNew = false;
};

}  // namespace engine

/*
 * Shakes and punches objects, and brings them back to where they belong. Each motion works out an
 * offset for its share of the time and passes only the change since its last step to a Held, which
 * all motions of one object and one property share. Held adds the sum to the place that the object
 * has without them. Unshaken takes these offsets off for as long as it lives, so that code can
 * read or set the real place.
 */
#include "base/Random.h"
#include "engine/motion/Tween.h"
#include "engine/motion/Unshaken.h"
#include "engine/ui/RectTransform.h"

namespace engine {

namespace {

enum class What { Place, Angles, Scale };

// How far all shakes and punches together hold an object off its place. Whoever sets the place meanwhile wins: they go
// on from there.
struct Held {
    base::Ref<SceneObject> object;
    What what;
    Vec3 total;
    Vec3 rest, put;  // without them, and as they left it

    Vec3 Read() const {
        switch (what) {
        case What::Place:
            return object->Rect() ? Vec3(object->Rect()->AnchoredPosition()) : object->LocalPosition();
        case What::Angles:
            return object->LocalAngles();
        default:
            return object->LocalScale();
        }
    }
    void Write(Vec3 value) const {
        switch (what) {
        case What::Place:
            return object->Rect() ? object->Rect()->SetAnchoredPosition(value.Xy()) : object->SetLocalPosition(value);
        case What::Angles:
            return object->SetLocalAngles(value);
        case What::Scale:
            return object->SetLocalScale(value);
        }
    }

    // If the object is no longer where it was put, somebody has set it, and that place stays. With
    // rest 5 and total 2 it was put at 7; found at 20, it keeps 20, and PutOn takes that as the
    // new rest.
    void TakeOff() const {
        if (Read() == put) Write(rest);
    }
    void PutOn() {
        rest = Read();
        Write(rest + total);
        // Read back rather than summed, since TakeOff compares exactly and a setter may store a
        // slightly different value.
        put = Read();
    }
    void Add(Vec3 by) {
        if (!object) return;
        TakeOff();
        total += by;
        // Adding and taking away leaves tiny remains, which would keep the object just off its
        // rest.
        if (total.LengthSquared() < 1e-10f) total = {};  // all have let go
        PutOn();
    }
};
// Weak, so a Held goes with the last motion that uses it.
std::vector<std::weak_ptr<Held>> allHeld;

std::shared_ptr<Held> Hold(SceneObject& object, What what) {
    std::erase_if(allHeld, [](auto& held) { return held.expired(); });
    for (auto& known : allHeld) {
        // Needs no test for null, as the expired ones have just been erased.
        if (auto held = known.lock(); held->object.Get() == &object && held->what == what) return held;
    }
    auto held = std::make_shared<Held>(Held{&object, what, {}, {}, {}});
    held->PutOn();
    allHeld.push_back(held);
    return held;
}

void ForEachHeld(const SceneObject& object, void (*act)(Held&)) {
    for (auto& known : allHeld) {
        if (const auto held = known.lock(); held && held->object.Get() == &object) act(*held);
    }
}

class Offset : public TweenMotion {
public:
    Offset(SceneObject& object, What what) : _object(object), _what(what) {}

    void Begin(bool) override { _held = Hold(_object, _what); }
    void Apply(float share) override { Put(share >= 1 ? Vec3() : At(share)); }
    void Stop() override { Put({}); }

protected:
    virtual Vec3 At(float share) = 0;

private:
    void Put(Vec3 offset) {
        // Only the difference goes in, so other motions' parts of the total stay: from 2 to -1
        // adds -3.
        _held->Add(offset - _offset);
        _offset = offset;
    }
    SceneObject& _object;
    What _what;
    std::shared_ptr<Held> _held;
    Vec3 _offset;
};

class Shake final : public Offset {
public:
    Shake(SceneObject& object, What what, const Shaking& how, float seconds) : Offset(object, what), _how(how) {
        auto& random = base::Random::Shared();
        // With a vibrato of 10 and 0.5 s there are 5 jerks: a zero at both ends and 4 offsets
        // between, which fade by 1, 0.8, 0.6 and 0.4. They are drawn once, so each round of a loop
        // repeats them.
        const int jerks = std::max(2, int(float(how.vibrato) * seconds));
        float angle = random.Range(0.0f, 360.0f);
        _jerks.push_back({});
        for (int i = 0; i < jerks - 1; i++) {
            // Back the way it came, more or less.
            angle += 180 + random.Range(-how.randomness, how.randomness);
            const Vec2 way = Vec2{1, 0}.Rotated(angle);
            // What shakes along one line only (z turns, say) takes the full strength to both sides.
            const bool isLine = how.strength.x == 0 && how.strength.y == 0;
            const float z = isLine ? (i % 2 ? 1.0f : -1.0f) * random.Range(0.7f, 1.0f) : way.x;
            _jerks.push_back(Vec3(way.x, way.y, z) * how.strength * (how.fadeOut ? 1 - float(i) / jerks : 1));
        }
        _jerks.push_back({});
    }

private:
    Vec3 At(float share) override {
        const float place = Clamp01(share) * float(_jerks.size() - 1);
        // Stops one short of the last entry, so that last + 1 exists at a share of 1 too.
        const size_t last = std::min(size_t(place), _jerks.size() - 2);
        const Vec3 offset = Lerp(_jerks[last], _jerks[last + 1], Eased(Ease::InOutSine, place - float(last)));
        return _how.snapping ? detail::Whole(offset) : offset;
    }
    Shaking _how;
    std::vector<Vec3> _jerks;
};

class Punch final : public Offset {
public:
    Punch(SceneObject& object, What what, Vec3 by, float seconds, int vibrato, float elasticity)
        : Offset(object, what),
          _by(by),
          _swings(std::max(1.0f, float(vibrato) * seconds / 2)),
          _elasticity(elasticity) {}

private:
    // Out quickly, then swinging ever less.
    Vec3 At(float share) override {
        // With 5 swings, a share of 0.05 is the first peak, at 0.95 squared or about 0.9 of the
        // full punch. Elasticity scales the swings to the far side only; at 0 there are none.
        const float swing = std::sin(share * _swings * 2 * Pi);
        const float rest = (1 - share) * (1 - share);
        return _by * (swing * rest * (swing < 0 ? _elasticity : 1));
    }
    Vec3 _by;
    float _swings, _elasticity;
};

}  // namespace

Unshaken::Unshaken(const SceneObject& object) : _object(object) {
    ForEachHeld(_object, [](Held& held) { held.TakeOff(); });
}

Unshaken::~Unshaken() {
    // Whatever was set meanwhile is taken as the new rest, and the offsets go on top of it.
    ForEachHeld(_object, [](Held& held) { held.PutOn(); });
}

Tween Tween::Shake(SceneObject& object, float seconds, const Shaking& shaking) {
    auto motion = std::make_unique<engine::Shake>(object, What::Place, shaking, seconds);
    // Linear, because the motion shapes its own course; the seconds also go to the motion, which
    // counts its jerks by them.
    return Make(&object, std::move(motion), seconds).SetEase(Ease::Linear);
}

Tween Tween::ShakeAngles(SceneObject& object, float seconds, const Shaking& shaking) {
    auto motion = std::make_unique<engine::Shake>(object, What::Angles, shaking, seconds);
    return Make(&object, std::move(motion), seconds).SetEase(Ease::Linear);
}

Tween Tween::ShakeScale(SceneObject& object, float seconds, const Shaking& shaking) {
    auto motion = std::make_unique<engine::Shake>(object, What::Scale, shaking, seconds);
    return Make(&object, std::move(motion), seconds).SetEase(Ease::Linear);
}

Tween Tween::Punch(SceneObject& object, Vec3 by, float seconds, int vibrato, float elasticity) {
    auto motion = std::make_unique<engine::Punch>(object, What::Place, by, seconds, vibrato, elasticity);
    return Make(&object, std::move(motion), seconds).SetEase(Ease::Linear);
}

Tween Tween::PunchAngles(SceneObject& object, Vec3 by, float seconds, int vibrato, float elasticity) {
    auto motion = std::make_unique<engine::Punch>(object, What::Angles, by, seconds, vibrato, elasticity);
    return Make(&object, std::move(motion), seconds).SetEase(Ease::Linear);
}

Tween Tween::PunchScale(SceneObject& object, Vec3 by, float seconds, int vibrato, float elasticity) {
    auto motion = std::make_unique<engine::Punch>(object, What::Scale, by, seconds, vibrato, elasticity);
    return Make(&object, std::move(motion), seconds).SetEase(Ease::Linear);
}

}  // namespace engine

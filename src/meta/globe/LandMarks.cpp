/*
 * Keeps flat pictures over their places on the globe as it turns. Each late update compares how
 * far a place faces the eye with angleCutoff, starts a pop or a duck when the answer changes, and
 * moves the active pictures to their projected points. OnEnable hides them all, so those on the
 * near side pop up at the next update.
 */
#include "engine/motion/Tween.h"
#include "engine/scene/SceneObject.h"
#include "meta/globe/GlobeSphere.h"

namespace Zelk {

// A flat picture that stands somewhere on the globe.
class GlobePlace : public engine::Component {
public:
    DESCRIBED;
    float latitude = 0, longitude = 0;
    bool IsShown = false;
    engine::Tween Pop;
};
DESCRIBE(GlobePlace, BASE(engine::Component), FIELD(latitude), FIELD(longitude));

// Carries the places below it round with the globe. Each pops up as it comes to the near side, and ducks as it leaves.
class LandMarks : public engine::Component {
public:
    DESCRIBED;

protected:
    void OnEnable() override {
        _places = GetComponentsInChildren<GlobePlace>(true);
        for (GlobePlace* place : _places) {
            place->IsShown = false;
            place->Owner().SetActive(false);
        }
    }

    void OnLateUpdate() override {
        for (GlobePlace* place : _places) {
            const engine::Vec3 direction = _sphere->DirectionOf(place->latitude, place->longitude);
            // The default 0.6 is the cosine of about 53 degrees from the middle, so a place ducks
            // before it reaches the visible edge, where Facing is 1 / distance.
            const bool isNear = _sphere->Facing(direction) > angleCutoff;
            if (std::exchange(place->IsShown, isNear) != isNear) isNear ? PlayShow(*place) : PlayHide(*place);
            // Asks whether the object is active, not IsShown, so that a place still shrinking
            // keeps its spot on the globe.
            if (place->Owner().Active()) place->Owner().SetLocalPosition(_sphere->Project(direction));
        }
    }

private:
    static void PlayShow(GlobePlace& place) {
        engine::SceneObject& object = place.Owner();
        // A duck still running would otherwise switch the object off after it has been shown
        // again.
        place.Pop.Kill();
        object.SetActive(true);
        object.SetLocalScale({0.11f, 0.11f, 1});
        place.Pop = engine::Sequence()
                        .Append(engine::Tween::Scale(object, {0.8f, 1.52f, 1}, 0.11f))
                        .Append(engine::Tween::Scale(object, 0.8f, 0.07f))
                        .Append(engine::Tween::Scale(object, 1, 0.06f));
    }

    static void PlayHide(GlobePlace& place) {
        engine::SceneObject& object = place.Owner();
        place.Pop.Kill();
        place.Pop = engine::Sequence()
                        .Append(engine::Tween::Scale(object, {1, 1.34f, 1}, 0.03f))
                        .Append(engine::Tween::Scale(object, 0.11f, 0.08f))
                        .Call(&object, [&object] { object.SetActive(false); });
    }

    base::Ref<GlobeSphere> _sphere;
    float angleCutoff = 0.6f;
    std::vector<GlobePlace*> _places;
};
DESCRIBE(LandMarks, BASE(engine::Component), FIELD(_sphere), FIELD(angleCutoff));

}  // namespace Zelk

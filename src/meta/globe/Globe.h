#pragma once

#include "core/context/IContext.h"
#include "meta/globe/EarthMark.h"
#include "meta/globe/GlobeRotation.h"

namespace Zelk {

struct LocationConfig;

// The globe with a mark for each city: it places them, keeps their state, and turns to one when it is asked.
class Globe : public engine::Component {
public:
    DESCRIBED;
    using Cities = std::vector<std::shared_ptr<const LocationConfig>>;
    static constexpr int MinNumberOfCities = 20;  // later ones are secret until the player is near them

    // Those that the globe and its list show now, in their order.
    static Cities CitiesToShow(IContext& context);

    base::Event<const std::string&> onSelectLocation;

    void Init(IContext& context);  // at each showing
    void InitLocations(const Cities& cities);
    void UpdateLocationsMarks(bool smooth);
    GlobeRotation& Rotation() const { return *_rotation; }
    const GlobeSphere& Sphere() const { return *_sphere; }

    // The globe comes spinning out of the stars, and stops at that city.
    base::Async<> PlayIntro(std::string uid);
    void SkipAnimation() { _animator->speed = _skipAnimationSpeed; }
    bool IsIntroFinished() const { return _isIntroFinished; }

    void GoToLocation(const std::string& uid);
    // For a place without a mark it goes to the last city that is open.
    void GoToLocationWithSpeed(std::string uid, engine::Vec2 smoothTimes);
    void HighlightLocationMark(const std::string& uid);

    std::optional<engine::Vec3> DirectionOf(const std::string& uid) const;
    bool IsLocationMarkVisible(const std::string& uid) const;
    std::string PickLocation(engine::Vec2 screenPoint) const;  // the nearest city, or empty

protected:
    void OnLateUpdate() override;

private:
    struct Location {
        GlobeAngles angles;
        base::Ref<EarthMark> mark;
    };
    GlobeAngles ViewOf(const Location& city) const {
        return {city.angles.yaw + _yawOffsetCenter, city.angles.pitch + _pitchOffsetCenter};
    }
    void SetLoadingState(const std::string& uid, EarthMarkState state);
    bool IsLocked(const std::string& uid) const;

    base::Ref<GlobeSphere> _sphere;
    base::Ref<GlobeRotation> _rotation;
    base::Ref<engine::Animator> _animator;
    base::Ref<engine::SceneObject> _marksParent, _landmarks;
    base::Ref<EarthMark> _markTemplate;
    float _yawOffsetCenter = 0, _pitchOffsetCenter = 0;
    float _selectThreshold = 7;  // degrees
    float _skipAnimationSpeed = 5;
    float introYaw = 0;  // by the intro's clip: how far the globe has yet to turn

    base::Ref<IContext> _context;
    base::OrderedMap<std::string, Location> _locations;
    std::string _currentLocationUid, _nextLocationUid;
    bool _isIntroFinished = false;
};

}  // namespace Zelk

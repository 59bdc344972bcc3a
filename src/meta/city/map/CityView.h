#pragma once

#include "core/context/IContext.h"
#include "engine/ui/Image.h"
#include "meta/city/map/MapCamera.h"

namespace Zelk {

class BuildingsView;
struct LocationConfig;

// One strip of a city's painting, in map units.
struct CityStrip {
    std::string AssetName;
    engine::Rect Bounds;
};
// From the foot of the map upwards.
std::vector<CityStrip> CityBackgrounds(const LocationConfig& city);

// Shows one strip, and holds its picture only as long as it lives.
class CityBackgroundSpriteView : public engine::Component {
public:
    DESCRIBED;

    base::Async<> Setup(CityStrip strip);
    bool IsReady() const { return _isLoaded; }  // also if the picture cannot be had
    const std::string& GetSpriteName() const { return Name(); }
    engine::Material& Material() const;

private:
    bool _isLoaded = false;
};

// The painting under the map, of which it loads the strips near the camera.
class CityView : public engine::Component {
public:
    DESCRIBED;

    void Init(IContext& context, const std::string& locationUid);
    void DisposeResources();
    bool IsReady() const;
    void ReportWhyNotReady() const;
    std::vector<CityBackgroundSpriteView*> Views() const;

private:
    struct Strip : CityStrip {
        base::Ref<CityBackgroundSpriteView> view = {};
    };
    void LoadObjects();

    base::Ref<MapCamera> _mapCamera;
    base::Ref<BuildingsView> _buildingsView;

    std::vector<Strip> _strips;
    float _screenBuffer = 0;
};

}  // namespace Zelk

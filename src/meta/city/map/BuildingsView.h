#pragma once

#include "config/IConfig.h"
#include "core/device/ImpactPreset.h"
#include "engine/motion/Curve.h"
#include "meta/city/map/CityView.h"
#include "player/wallet/CurrencyDictionary.h"

#include <map>

namespace Zelk {

class WondersManager;
struct MapBackgroundMaskConfig;

// Sent with false when a wonder's restoration begins: its glow and its veil fade.
struct MonumentFadeEvent {
    bool Arg0 = false;
};

// The wonders are painted into the strips. This lays a veil over those that are to come, and a glow on the next one.
class BuildingsView : public engine::Component {
public:
    DESCRIBED;

    struct GlowFade {
        DESCRIBED;
        float time = 1, delay = 0;
        engine::Curve blend;
        engine::Gradient color;
    };
    struct Pulse {
        DESCRIBED;
        float time = 1, delay = 0;
        engine::Curve size;
    };

    void Init(IContext& context, CityView& city);
    void ShowBuilding(CityBackgroundSpriteView& strip);
    void UpdateBuildingMasks();

    base::Async<> FadeInWonderGlow();  // of the next wonder; done at once if there is none, or it is out of sight
    void FadeOutWonderGlow();
    void FadeOutWonderVail();
    // The glowing wonder flashes and swells, so many seconds from now.
    void PlayImpact(float delay);

private:
    // Where a wonder was painted last.
    struct Slot {
        base::Ref<CityBackgroundSpriteView> strip;
        int number = 0;
    };
    using Paint = std::function<void(engine::Material& material, int slot, float share)>;

    void ResetAllMasks(engine::Material& material) const;
    void PaintMask(const MapBackgroundMaskConfig& mask, CityBackgroundSpriteView& strip, int slot);
    base::Async<> Animate(std::string wonderUid, float seconds, float delay, Paint paint);
    base::Async<> FadeWonderGlow(const std::string& wonderUid, const GlowFade& fade, float delay = 0);
    void OnConfigUpdated(const ConfigUpdate& update);
    void OnMonumentFadeEvent(const MonumentFadeEvent& fade);
    void OnCurrenciesVisualizationStarted(const CurrencyDictionary& currencies, float secondsToLanding);

    base::Ref<MapCamera> _mapCamera;
    engine::Asset<engine::Sprite> _fabricTexture;
    engine::Color _defaultGlowColor;
    float _glowColorAlpha = 1;
    GlowFade _fadeIn, _fadeOut, _impactFade;
    engine::Curve _curtainFadeOutCurve;
    Pulse _impactZoom, _impactScale;
    float _impactHapticDelay = 0;
    ImpactPreset _hapticType = ImpactPreset::LightImpact;

    base::Ref<IContext> _context;
    base::Ref<CityView> _city;
    base::Ref<WondersManager> _wondersManager;
    std::map<std::string, std::map<std::string, Slot>> _slotsByWonderAndStrip;
    std::string _currentHighlightedUid;
};

}  // namespace Zelk

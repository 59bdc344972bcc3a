#pragma once

#include "base/Describe.h"
#include "base/Enum.h"
#include "base/OrderedMap.h"
#include "engine/motion/Curve.h"
#include "engine/scene/Template.h"

namespace Zelk {

// CoordinateDriven: through points of the screen. TransformDriven: along a way that a view has laid out.
// ToReceiver: in an arc from wherever the flight starts to the counter.
ENUM(RouteType, CoordinateDriven, TransformDriven, ToReceiver);

// A point of the screen: a share of its size, and so far from there.
struct VectorPair {
    DESCRIBED;
    engine::Vec2 Anchor, Position;
};

// How one currency flies. The values stand in content/views/hud/VisualWallet.json.
struct CurrencyFlightSettings {
    DESCRIBED;
    using Path = std::vector<engine::Vec3>;

    int LowerCountLimit = 1, UpperCountLimit = 6;  // of icons
    float StartRandomOffsetRange = 0.3f;           // they leave one after the other within so many seconds
    float MinDuration = 0.6f, MaxDuration = 0.68f;
    float PauseTime = 0.2f, DelayBeforeNextCurrency = 0;  // together: until the next currency starts
    float CompletionDelay = 0.05f;
    bool ShouldShowNumber = false, ShouldShowEmbeddedNumber = false;
    float DelayBeforeShowNumber = 0.05f;
    bool ReplacesInstance = false;  // icons fly even where an object stands for it

    Zelk::RouteType RouteType = RouteType::ToReceiver;
    std::string PathUid = "gains";  // names the receiver, and the way of a TransformDriven route
    std::vector<VectorPair> RelativePath;
    float StartPositionRandomOffsetCircleRadius = 110;
    engine::Curve TranslationCurve{engine::Ease::InQuad}, ScaleCurve{engine::Ease::OutExpo},
        AlphaCurve{engine::Ease::OutExpo};
    float Turns = 0;  // about itself
    engine::Curve EmbeddedNumberAlpha{engine::Ease::OutExpo};

    engine::Asset<engine::Template> PrefabOverride;     // in place of hud/FlyingCurrency, and with the same parts
    base::OrderedMap<std::string, float> AnimTriggers;  // for an icon's animator, so many seconds after it has left
    engine::Asset<engine::Template> ImpactFxPrefab;     // at the end of the way, for each icon
    float ImpactFxDelay = 0, ImpactFxLifetime = 1;      // the delay counts from when the icon leaves

    int ClampCount(int64_t count) const;
    float GetStartTimeOffset(int index, int count) const;
    float GetRandomDuration() const;
    Path GetCoordinateDrivenPath(engine::Vec2 screenSize) const;
    // For one who lays a CoordinateDriven route out with markers on a canvas.
    void SetupRouteFromTransforms(const std::vector<const engine::RectTransform*>& markers);
    // Each of several icons takes a way of its own to the same end.
    Path ModifyOffsetPositions(Path path, int count) const;
};

}  // namespace Zelk

/*
 * Works out the numbers behind a currency's flight: how many icons leave, when each starts, how
 * long it takes and which points it passes. A route is first computed from the screen size and may
 * then be spread, so that icons of one group part on the way and meet at the end.
 */
#include "hud/wallet/CurrencyFlightSettings.h"

#include "base/Random.h"
#include "engine/ui/RectTransform.h"

#include <numbers>

namespace Zelk {

DESCRIBE(VectorPair, FIELD(Anchor), FIELD(Position));
DESCRIBE(CurrencyFlightSettings, FIELD(LowerCountLimit), FIELD(UpperCountLimit), FIELD(StartRandomOffsetRange),
         FIELD(MinDuration), FIELD(MaxDuration), FIELD(PauseTime), FIELD(DelayBeforeNextCurrency),
         FIELD(CompletionDelay), FIELD(ShouldShowNumber), FIELD(ShouldShowEmbeddedNumber), FIELD(DelayBeforeShowNumber),
         FIELD(ReplacesInstance), FIELD(RouteType), FIELD(PathUid), FIELD(RelativePath),
         FIELD(StartPositionRandomOffsetCircleRadius), FIELD(TranslationCurve), FIELD(ScaleCurve), FIELD(AlphaCurve),
         FIELD(Turns), FIELD(EmbeddedNumberAlpha), FIELD(PrefabOverride), FIELD(AnimTriggers), FIELD(ImpactFxPrefab),
         FIELD(ImpactFxDelay), FIELD(ImpactFxLifetime));

// The comparison runs in 64 bits before the narrowing, so a huge amount cannot wrap: with limits 1
// and 6, 0 gives 1, 4 gives 4 and 5000000000 gives 6.
int CurrencyFlightSettings::ClampCount(int64_t count) const {
    return count < LowerCountLimit ? LowerCountLimit : int(std::min<int64_t>(count, UpperCountLimit));
}

float CurrencyFlightSettings::GetStartTimeOffset(int index, int count) const {
    return count < 2 ? 0 : StartRandomOffsetRange / float(count) * float(index);
}

float CurrencyFlightSettings::GetRandomDuration() const {
    return base::Random::Shared().Range(MinDuration, MaxDuration);
}

CurrencyFlightSettings::Path CurrencyFlightSettings::GetCoordinateDrivenPath(engine::Vec2 screenSize) const {
    Path path;
    for (const VectorPair& point : RelativePath) path.emplace_back(point.Position + point.Anchor * screenSize);
    return path;
}

void CurrencyFlightSettings::SetupRouteFromTransforms(const std::vector<const engine::RectTransform*>& markers) {
    RelativePath.clear();
    for (const auto* marker : markers) {
        RelativePath.push_back({(marker->AnchorMin() + marker->AnchorMax()) * 0.5f, marker->AnchoredPosition()});
    }
}

CurrencyFlightSettings::Path CurrencyFlightSettings::ModifyOffsetPositions(Path path, int count) const {
    if (count <= 1) return path;
    const float angle = base::Random::Shared().Range(0.0f, 2 * std::numbers::pi_v<float>);
    const float radius = base::Random::Shared().Range(0.0f, StartPositionRandomOffsetCircleRadius);
    const engine::Vec3 offset(std::cos(angle) * radius, std::sin(angle) * radius, 0);
    // Of four points the first two move in full, the third by half and the last not at all, since
    // it is where the icons land. Writing i + 1 on the left keeps an empty path from wrapping
    // around.
    for (size_t i = 0; i + 1 < path.size(); i++) path[i] += i + 2 == path.size() ? offset * 0.5f : offset;
    return path;
}

}  // namespace Zelk

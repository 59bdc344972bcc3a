/*
 * Answers questions about currency gains: whether a tag takes part, in which order and with how
 * much extra dim time, and where on the screen an object lies. Tags and score ids are matched
 * whole and case-sensitively against fixed lists, and just the sort order reads data from the
 * component, so the rest works without an instance.
 */
#include "ui/effects/CurrencyAnimationHelper.h"

#include "core/log/BDebug.h"
#include "engine/scene/Screen.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

DESCRIBE(CurrencyAnimationHelper, BASE(engine::Component), FIELD(_sortingPriorities));

bool CurrencyAnimationHelper::ShouldUseNewSystem(std::string_view transactionTag) {
    // clang-format off
    static constexpr std::string_view tags[] = {
        "LevelReward", "VIP_Updated", "EndlessTreasure", "WonderReward", "DailyTrivia", "GachaSpin",
        "GachaSpin_OutOfMoves", "IAP", "TipJar", "Teams", "WeeklyLeaderboard", "NoMoreLives", "Lives", "Basket",
        "Promotion", "GoalObjective", "Collection", "SceneComplete", "BuddyCard", "AdminGift", "Gift", "GameEvent",
        "CollectionGameEventReward", "Debug", "OutOfMoves", "Ad"};
    // clang-format on
    return std::ranges::count(tags, transactionTag) > 0;
}

// A currency missing from the map counts as 0, so it ranks above those with a negative priority.
float CurrencyAnimationHelper::GetAnimSortOrder(const std::string& currencyUid) const {
    const float* order = _sortingPriorities.Find(currencyUid);
    return order ? *order : 0;
}

float CurrencyAnimationHelper::GetAdditionalScrimTime(std::string_view currencyUid) {
    static constexpr std::string_view scores[] = {"side_map_event_score", "game_event_score",
                                                  "collection_game_event_score", "end_of_content_event_score"};
    return std::ranges::count(scores, currencyUid) > 0 ? 0.5f : 0;
}

engine::Vec3 CurrencyAnimationHelper::ConvertFromPositionTransformToVector(const engine::SceneObject* fromPosition,
                                                                           const engine::Camera* camera) {
    if (!fromPosition) return engine::Screen::Area().Centre();
    // Both are needed: a rect without a canvas above it goes on to the camera projection below.
    if (fromPosition->Rect() && fromPosition->GetComponentInParent<engine::Canvas>()) {
        return engine::Canvas::ScreenRect(*fromPosition->Rect()).Centre();
    }
    if (camera) return camera->WorldToScreen(fromPosition->Position()).Xy();
    // Comes up for an object on no canvas when there is no camera either; its world x and y are
    // then returned unprojected.
    BDebug::LogError(LogCat::General, "Couldn't get UI camera on this screen for coins fly animations.");
    return fromPosition->Position().Xy();
}

}  // namespace Zelk

#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "engine/scene/Template.h"
#include "store/promotions/PromotionSchedule.h"
#include "ui/views/ModalsType.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

ENUM(PromotionAutoShowPriority, Low, High);

// Where a promotion may have a view.
ENUM(PromotionPlace, Modal, Hud, Banner, Iap);

// A second after the end that a promotion had when it was put on display. Asking it again would not do: by then a
// weekly one tells the end of its next week.
struct PromotionDeadline {
    double expirationTime = std::numeric_limits<double>::max();
    bool HasPassed() const { return PromotionSchedule::Now() - 1 >= expirationTime; }
};

// A row of UnifiedPromotionConfig, and the answers to when it starts, ends and comes up by itself. What the player has
// seen of it is in his record, which the PromotionManager keeps.
class Promotion : public base::Service {
public:
    using Actions = std::vector<FBConfig::ActionItem>;
    Promotion(IContext& context, std::shared_ptr<const UnifiedPromotionConfig> row);

    const UnifiedPromotionConfig& Row() const { return *_row; }
    const std::string& Uid() const { return _row->Uid; }
    int Priority() const;
    bool AllowMultipleWithinCategory() const { return _row->CategoryParams && _row->CategoryParams->AllowMultiple; }

    std::vector<ScreenType> ActiveScreens;
    std::vector<ModalsType> ActiveModals;
    PromotionAutoShowPriority AutoShowPriority = PromotionAutoShowPriority::Low;
    Actions AutoShowActions, HudActions, BannerActions;
    std::string AnalyticsFamily = "promotions", AnalyticsItem;

    // --- When ---
    bool IsCycled() const { return _schedule.IsCycled(); }
    bool IsExpirable() const { return _row->EndTime || _row->Duration > 0 || IsCycled(); }
    double GetExpirationTime() const;  // Unix seconds; the largest double if it has none
    int64_t SecondsLeft() const;       // as its timers show them
    bool IsTimestampInCurrentCycle(double timeStamp) const;
    bool HasBegun() const;  // ever, or in this week if it is a weekly one

    bool CanBeActivated() const;
    bool CanBeActivatedByPredicates() const;
    bool ShouldBeDeactivated() const;
    bool CanAutoShow() const;
    void ExecuteResetCall() const;

    // --- Its views ---
    bool ShouldPreloadBundles() const;   // it may start after the next level
    base::Async<bool> PreloadBundles();  // true if a view has arrived; one that fails is tried again by the next call
    bool IsLoaded(PromotionPlace place) const { return bool(ViewAt(place).loaded); }
    engine::Asset<engine::Template> GetPrefab(PromotionPlace place) const;  // empty, and logged, unless it is loaded
    bool ShouldShowHudIcon() const { return IsLoaded(PromotionPlace::Hud) && IsModalReady(); }

private:
    struct View {
        std::string name;  // empty if it has none, or if there is none of that name
        engine::Asset<engine::Template> loaded = {};
        bool isLoading = false;

        bool NeedsLoading() const { return !name.empty() && !loaded && !isLoading; }
    };

    void ReadPlaces();
    void ReadActions();
    void FindViews();
    const View& ViewAt(PromotionPlace place) const { return _views[size_t(place)]; }
    bool IsModalReady() const { return _row->ModalPrefab.empty() || IsLoaded(PromotionPlace::Modal); }
    std::string LevelOfWindow(size_t index) const;
    bool HasLeftLevels() const;  // for which it is meant
    bool IsPassed(const std::string& levelUid) const;
    bool IsExpired() const { return PromotionSchedule::Now() > GetExpirationTime(); }
    bool Holds(const std::string& condition) const;

    base::Ref<IContext> _context;
    std::shared_ptr<const UnifiedPromotionConfig> _row;
    PromotionSchedule _schedule;
    std::array<View, 4> _views;
};

}  // namespace Zelk

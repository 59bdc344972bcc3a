// A level of a side map. It pays and counts for the events, and leaves the road as it is. What it brings its own event
// is in SideMapHooks.cpp.
#include "core/device/Connectivity.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/sidemap/SideMapGameEvent.h"
#include "level/LevelController.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"

namespace Zelk {

// The event's map while that can be entered, and otherwise home.
static ScreenType ScreenAfterRound(const IContext& context) {
    // While the device is offline the event isn't even looked up, so the answer is EpisodeScreen.
    SideMapGameEvent* event = Connectivity::Reachable ? CurrentSideMap(context) : nullptr;
    if (!event) return ScreenType::EpisodeScreen;
    // This comes before the reads of IsActive and GetTimeLeft, so a completion it brings about
    // already counts in the choice of screen. Asking for the screen is therefore more than a
    // query: CanRetryLevelAfterLose and ScreenAfterWin both reach this call.
    event->TryCompleteRelativeEvent();
    // Both conditions must hold for the map. An event that is still active with 0 seconds left
    // leads to EpisodeScreen.
    return event->IsActive() && event->GetTimeLeft() > 0 ? event->HomeScreen() : ScreenType::EpisodeScreen;
}

class SideMapEventLevelController : public LevelController {
protected:
    void PrepareLevel(bool isRetry) override {
        LevelController::PrepareLevel(isRetry);
        View().SetLevelName(NameOfCurrentRound(*Context));
        // Without a palette for the event the view keeps the colours it already has.
        if (const auto palette = PaletteOfCurrentEvent(*Context)) View().ApplyPalette(*palette);
    }
    void BookWin() override { BookRewardOfWin(); }
    void TellOfResult(LevelOutcome) override {}
    // EpisodeScreen stands here for "the map can't be entered". Offline, or once the event has run
    // out, a lost level can't be tried again.
    bool CanRetryLevelAfterLose() const override { return FallbackScreen() != ScreenType::EpisodeScreen; }
    ModalsType RetryWindow() const override { return ModalsType::RoundStart; }
    void OnConfirmedLevelExitWithoutRetry() override {
        if (LevelContext()) ShowFallbackScreen();
    }
    ScreenType FallbackScreen() const override { return ScreenAfterRound(*Context); }
};
SCREEN(SideMapLevelScreen, SideMapEventLevelController);

// Adds nothing of its own; the separate type gives MayorLevelScreen its own registration.
class MayorEventLevelController : public SideMapEventLevelController {};
SCREEN(MayorLevelScreen, MayorEventLevelController);

// The event's name over the board, its land behind it, and the way back.
class SideMapAroundLevel : public IGameEventMatch3Manager {
public:
    explicit SideMapAroundLevel(IContext& context) : _context(&context) {
        const SideMapGameEvent* event = CurrentSideMap(context);
        // Without an event the title, background and cell sprites stay empty, and the getters
        // return them so.
        if (!event) return;
        _title = event->NameText();
        const auto& resources = context.Resolve<GameEventManager>()->Resources();
        _background = resources.GetGenericAsset<engine::Template>(event->Uid(), "level_background");
        if (const auto settings = resources.GetSettings(event->Uid())) _cellBgs = settings->CellBgs;
        // A short list is logged but still kept, so CellBgs can return fewer than two sprites.
        if (_cellBgs.size() < 2) base::LogError("No checkmate normal sprites for event {}", event->Uid());
    }

    std::string Title() const override { return _title; }
    engine::Asset<engine::Template> Background() const override { return _background; }
    std::vector<engine::Asset<engine::Sprite>> CellBgs() const override { return _cellBgs; }
    // Worked out when asked, not in the constructor, so an event that ends during the level is
    // noticed.
    ScreenType ScreenAfterWin() const override { return ScreenAfterRound(*_context); }

private:
    base::Ref<IContext> _context;
    std::string _title;
    engine::Asset<engine::Template> _background;
    std::vector<engine::Asset<engine::Sprite>> _cellBgs;
};

static void JoinSideMapLevel(IContext& context, ScreenType screen, GameEventMatch3ManagersCollection& managers) {
    // ScreenType values combine as flags. Levels on other screens get no manager from this hook.
    if (HasAny(ScreenType::SideMap | ScreenType::Mayor, screen))
        managers.AddManager(std::make_shared<SideMapAroundLevel>(context));
}
LEVEL_HOOK("side map", JoinSideMapLevel);

}  // namespace Zelk

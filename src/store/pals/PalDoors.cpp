// Where the pals meet the rest of the game: HUD, links, pop-up, levels and reminders.
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/GameHooks.h"
#include "core/text/LetterCase.h"
#include "engine/app/PlayScript.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/EventHudManager.h"
#include "hud/elements/HudIcon.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/WindowDoor.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "level/Level.h"
#include "level/hooks/GameEventMatch3ManagersCollection.h"
#include "match3/view/looks/TileResourceSelector.h"
#include "player/Journey.h"
#include "services/notifications/LocalNotificationsScheduler.h"
#include "store/pals/FurryPalsManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

static void PreparePals(IContext& context) {
    const auto pals = context.Resolve<FurryPalsManager>();
    pals->Preprocess();
    // The Async is dropped, so the script does not wait for the window to close. Capturing pals by
    // value keeps the reference valid after this function has returned.
    engine::PlayScript::Add("pals", [pals](engine::App&, const std::string&) { pals->ShowFurryPals(); });
}
GAME_HOOK(PlayerServicesMade, Profile, PreparePals);  // once a journey has passed its levels

// Only a player who has just won the pals' level is still to meet the first of them.
static void MeetFirstPal(IContext& context, int nextLevel) {
    constexpr int levelAfterTheirs = 26;
    // A nextLevel of 26 means that level 25 was the last one won: the function returns, and the
    // first pal is left to be greeted in the usual way. From 27 on, the steps below run.
    if (nextLevel <= levelAfterTheirs) return;
    const auto pals = context.Resolve<FurryPalsManager>();
    // The order matters. Preprocess provides the start day, ProcessFurryPals lets those arrive
    // whose day has come, and MarkClean then takes the mark of being new from them. Cleaning
    // earlier would leave them waiting for a greeting.
    pals->Preprocess();
    pals->ProcessFurryPals();
    pals->MarkClean();
}
JOURNEY(50, MeetFirstPal);

// The door stays locked until the timer runs, as no pal has a date before that.
static std::string PalsLockReason(IContext& context) {
    return context.Resolve<FurryPalsManager>()->TimerNotStarted() ? WindowDoor::OpensLater : "";
}
static base::Async<> OpenPals(IContext& context) { return context.Resolve<FurryPalsManager>()->ShowFurryPals(); }
WINDOW_DOOR(FurryPals, {.lockReason = PalsLockReason, .open = OpenPals});

// --- The HUD ---

static void ReceivePalsAtHome(IContext& context) {
    const auto pals = context.Resolve<FurryPalsManager>();
    // A refresh of the HUD is the moment at which a new day is noticed at home, so a pal can
    // arrive without a restart of the game.
    context.Resolve<GenericHudManager>()->Elements().Refreshing.Add(pals.Get(), &FurryPalsManager::ProcessOnNewDay);
}
GAME_HOOK(PlayerReady, Hud, ReceivePalsAtHome);

// Asked both when the HUD element is chosen and when the icon decides whether to be shown, so that
// the two follow one rule.
static bool IsPalWaiting(IContext& context) {
    const ScreenType screen = context.Resolve<IScreensManager>()->TargetScreen();
    return HasAny(ScreenType::MayorScreen | ScreenType::EpisodeScreen, screen) &&
           context.Resolve<FurryPalsManager>()->ReadyForManualCheck();
}

class FurryPalsHud : public HudIcon {
public:
    DESCRIBED;
    void Init(IContext& context) override {
        HudIcon::Init(context);
        _pals = context.Resolve<FurryPalsManager>();
        // A greeting can change the answer of IsPalWaiting, so the icon has to ask again.
        _pals->Greeted.Add(this, &FurryPalsHud::RefreshVisibility);
        _badge = &context.Resolve<GameNotificationManager>()->Node("FurryPals");
        SetBadge(*_badge);
        SetCaption("PAL_HUD");
    }

protected:
    bool ShouldBeShown() override { return IsPalWaiting(*_context); }
    void ButtonAction() override {
        // Logged before the window opens: closing the calendar marks the pals clean, and the list
        // of new uids would then be lost to the log.
        LogInteraction("tap_on_hud", "furry_pals", _pals->GetLastDeliveredPals(), _badge->GetStatus());
        _pals->ShowFurryPals();
    }

private:
    base::Ref<FurryPalsManager> _pals;
    base::Ref<INotifierStatus> _badge;
};
DESCRIBE(FurryPalsHud, BASE(HudIcon));

static std::string PalsHudView(IContext& context, const HudAssetReferenceConfig&) {
    return IsPalWaiting(context) ? "FurryPalsHud" : "";
}
HUD_ELEMENT("FurryPalsHudAssetReference", PalsHudView);

// --- The pop-up ---

class FurryPalsModalPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _pals = context.Resolve<FurryPalsManager>(); }
    // Not a question to ask twice: the manager says yes once in a run at most, so a call made just
    // to look would use up the pop-up.
    bool ShouldShow(ScreenType) override { return _pals->ShouldAutoShow(); }
    base::Async<bool> Show() override {
        // The window is started but not awaited. If it is still running right after the call,
        // something is on display and the result is true.
        const auto window = _pals->IntroduceNewcomer();
        co_return !window.IsDone();  // at once if there is nobody new
    }

private:
    base::Ref<FurryPalsManager> _pals;
};
POPUP_HANDLER(FurryPalsModalPriorityHandler);

// --- Levels: the animal in the frames is the level's pal ---

class PalInLevel : public IGameEventMatch3Manager {
public:
    explicit PalInLevel(IContext& context) : _pals(context.Resolve<FurryPalsManager>()) {}
    void Dress(const Level& level, TileResourceSelector& looks) override {
        // In a level without a pal, looks.Animal keeps the value that it had.
        if (const auto pal = _pals->GetSimplifiedAnimaForLevel(level.LevelUid())) looks.Animal = pal->GetAnimalSkin();
    }

private:
    base::Ref<FurryPalsManager> _pals;
};

static void JoinLevelWithPal(IContext& context, ScreenType, GameEventMatch3ManagersCollection& managers) {
    managers.AddManager(std::make_shared<PalInLevel>(context));
}
LEVEL_HOOK("pals", JoinLevelWithPal);

// --- Reminders ---

static void ScheduleFurryPalsNotifications(IContext& context, LocalNotificationsScheduler& reminders) {
    const auto pals = context.Resolve<FurryPalsManager>();
    if (pals->TimerNotStarted()) return;
    for (const FurryPal& pal : pals->Pals()) {
        const int seconds = pals->SecondsUntilReminder(pal);
        // Zero and negative times are skipped along with pals that have come. At 18:00 on day 1, a
        // pal of day 3 is 42 hours from its noon, so seconds is 151200; at 13:00 on its own day
        // the value is negative.
        if (pal.IsOpened || seconds < 1) continue;
        const std::string name = reminders.TextOf(pal.Config->LocalizedNameKey);
        const ReminderTexts texts{.title = reminders.TextOf("FURRY_PAL_NOTIF_TITLE"),
                                  .subtitle = "",
                                  .message = reminders.TextOf("FURRY_PAL_NOTIF_MESSAGE", {name}),
                                  .largeIcon = "large_icon_cat"};
        // The uid makes the id differ from pal to pal, so that their reminders can stand side by
        // side: "cat" gives FURRY_PAL_NOTIF_CAT.
        reminders.ScheduleById("FURRY_PAL_NOTIF_" + ToUpperInvariant(pal.Uid()), "furrypal", seconds, texts,
                               ReminderRoad::Server);
    }
}
REMINDER(ScheduleFurryPalsNotifications, 40);

}  // namespace Zelk

// The ways that lead to today's question: pop-up, HUD, store, action and reminders.
#include "config/tables/Events.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/GameHooks.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/motion/Animator.h"
#include "extras/trivia/DailyTriviaManager.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/elements/EventHudManager.h"
#include "hud/elements/HudIcon.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/WindowDoor.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/shop/StoreTiles.h"
#include "logic/actions/SimpleAction.h"
#include "logic/bindings/BoundMember.h"
#include "services/notifications/LocalNotificationsScheduler.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/texts/LocalizedText.h"

#include <cmath>

namespace Zelk {

static void RefreshTrivia(IContext& context) { context.Resolve<DailyTriviaManager>()->Refresh(); }
GAME_HOOK(PlayerServicesMade, Features, RefreshTrivia);

BOUND_MEMBER("daily_trivia.Streak", &DailyTriviaManager::Streak);
BOUND_MEMBER("daily_trivia.MaxStreak", [](DailyTriviaManager&) { return DailyTriviaManager::MaxStreak; });
BOUND_MEMBER("daily_trivia.IsLocked", &DailyTriviaManager::IsLocked);
BOUND_MEMBER("daily_trivia.IsInitialized", &DailyTriviaManager::IsInitialized);
BOUND_MEMBER("daily_trivia.IsLocallyScheduled", &DailyTriviaManager::IsLocallyScheduled);
BOUND_MEMBER("daily_trivia.IsAnswered", &DailyTriviaManager::IsAnswered);
BOUND_MEMBER("daily_trivia.IsAnsweredCorrectly", &DailyTriviaManager::IsAnsweredCorrectly);
BOUND_MEMBER("daily_trivia.AnswerIndex", &DailyTriviaManager::AnswerIndex);
// The same check as daily_trivia.IsInitialized under a second name.
BOUND_MEMBER("daily_trivia:HasDailyTrivia", &DailyTriviaManager::IsInitialized);
BOUND_MEMBER("daily_trivia:GetTotalDaysSinceTriviaStart", &DailyTriviaManager::GetTotalDaysSinceTriviaStart);
BOUND_MEMBER("daily_trivia.CycleStartDate", &DailyTriviaManager::CycleStartDate);
BOUND_MEMBER("daily_trivia.IsDebugEnabled", [](DailyTriviaManager& trivia) { return trivia.IsDebugEnabled; });
BOUND_MEMBER("daily_trivia:SetTriviaDay", &DailyTriviaManager::SetTriviaDay);
BOUND_MEMBER("daily_trivia:SkipToNextTrivia", &DailyTriviaManager::SkipToNextTrivia);
BOUND_MEMBER("daily_trivia:Show", [](DailyTriviaManager& trivia, bool showStoreOnHide, bool autoPopup) {
    // The Async is dropped on either branch, so the caller goes on without waiting for the window
    // to close.
    showStoreOnHide ? trivia.ShowBeforeStore(autoPopup) : trivia.Show(autoPopup);
});

static std::string TriviaLockReason(IContext& context) {
    const auto trivia = context.Resolve<DailyTriviaManager>();
    // A locked feature and a question not yet there give the same reason, so the door does not
    // open on a null trivia.
    return trivia->IsLocked() || !trivia->IsInitialized() ? WindowDoor::OpensLater : "";
}
// Hands on the manager's Async, which ends when the window has gone, so whoever opened the door
// can wait for that.
static base::Async<> OpenTrivia(IContext& context) { return context.Resolve<DailyTriviaManager>()->Show(); }
WINDOW_DOOR(DailyTrivia, {.lockReason = TriviaLockReason, .open = OpenTrivia});

static base::Async<> OpenDailyTriviaModal(IContext& context, ActionParams) {
    EnterWindow(context, ModalsType::DailyTrivia);
    // Nothing is awaited, but without this the function would be no coroutine and would have no
    // Async to return. The action therefore ends without waiting for the window to close.
    co_return;
}
static bool CanOpenTrivia(IContext& context, const ActionParams&) {
    const auto trivia = context.Resolve<DailyTriviaManager>();
    // Refused while the window is already up, so that the action does not open a second one over
    // it.
    return !context.Resolve<IModalsManager>()->IsShowingModal(ModalsType::DailyTrivia) && !trivia->IsLocked() &&
           trivia->IsInitialized();
}
NAMED_ACTION("notify_daily_trivia", OpenDailyTriviaModal, .CanBeExecuted = CanOpenTrivia);

class DailyTriviaModalPriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _trivia = context.Resolve<DailyTriviaManager>(); }
    bool ShouldShow(ScreenType currentScreen) override { return _trivia->ShouldAutoShow(currentScreen); }
    base::Async<bool> Show() override {
        // Marked as an automatic pop-up and not awaited: the handler reports true at once, while
        // the window is still open.
        _trivia->Show(true);
        co_return true;
    }

private:
    base::Ref<DailyTriviaManager> _trivia;
};
POPUP_HANDLER(DailyTriviaModalPriorityHandler);

// --- The HUD ---

static void RenewTriviaAtHome(IContext& context) {
    const auto trivia = context.Resolve<DailyTriviaManager>();
    // There is no timer for the HUD: a new day is noticed when its elements are refreshed.
    context.Resolve<GenericHudManager>()->Elements().Refreshing.Add(trivia.Get(), &DailyTriviaManager::RefreshOnNewDay);
}
GAME_HOOK(PlayerReady, Hud, RenewTriviaAtHome);

static bool IsTriviaWaiting(IContext& context) {
    // Both the choice of the asset and the icon's own visibility come from this check, so the two
    // agree. It asks about the target screen, so during a change of screens the one being entered
    // decides.
    return context.Resolve<DailyTriviaManager>()->ShouldShowHud(context.Resolve<IScreensManager>()->TargetScreen());
}

class DailyTriviaHud : public HudIcon {
public:
    DESCRIBED;
    void Init(IContext& context) override {
        HudIcon::Init(context);
        _badge = &context.Resolve<GameNotificationManager>()->Node("DailyTrivia");
        SetBadge(*_badge);
        SetCaption("DAILY_TRIVIA_HUD");
        // Two signals bring the visibility up to date: an answer, after which the question no
        // longer waits, and TriviaShowRequested, when a new one does.
        context.Resolve<DailyTriviaManager>()->DailyTriviaAnswered.Add(this, &DailyTriviaHud::RefreshVisibility);
        context.Resolve<MessageDispatcher>()->AddListener<TriviaShowRequested>(
            this, [this](const TriviaShowRequested&) { RefreshVisibility(); });
    }

protected:
    bool ShouldBeShown() override { return IsTriviaWaiting(*_context); }
    void ButtonAction() override {
        // Logged before the window opens, so the badge's status is the one the player tapped on.
        LogInteraction("tap_on_hud", "daily_trivia", "", _badge->GetStatus());
        _context->Resolve<DailyTriviaManager>()->Show();
    }

private:
    base::Ref<INotifierStatus> _badge;
};
DESCRIBE(DailyTriviaHud, BASE(HudIcon));

static std::string TriviaHudView(IContext& context, const HudAssetReferenceConfig&) {
    return IsTriviaWaiting(context) ? "DailyTriviaHud" : "";
}
HUD_ELEMENT("DailyTriviaHudAssetReference", TriviaHudView);

// --- The store ---

class IAPDailyTriviaView : public engine::Component, public IStoreTile {
public:
    DESCRIBED;
    void ShowInStore(const StoreTileVisit& visit) override {
        _trivia = visit.services->Resolve<DailyTriviaManager>();
        _modals = visit.services->Resolve<IModalsManager>();
        _leaveFor = visit.leaveFor;
        Refresh();
        // The exchange stands first so that the flag is cleared whatever the answer state. A
        // player who comes back without answering sees no animation, and a later visit does not
        // play it belatedly.
        if (std::exchange(_shouldCheckForAnsweredState, false) && _isAnswered)
            _checkmarkAnimator->SetTrigger("JustFilled");
        // Stars count from zero: a streak of 3 lights 0, 1 and 2 and puts out the rest.
        for (int day = 0; day < std::ssize(_stars); day++) _stars[size_t(day)]->SetActive(day < _trivia->Streak());
        _streakDays->FormatSetArgs({_trivia->Streak(), DailyTriviaManager::MaxStreak});
        _goButton->Clicked.Add(this, &IAPDailyTriviaView::Go);
    }

protected:
    // The next question may come while the player is in the store. One that he reads is not taken from him.
    void OnUpdate() override {
        // Before ShowInStore there is no manager to ask. An unanswered question needs no watching
        // either, so the polling stops by itself once Refresh has cleared _isAnswered.
        if (!_trivia || !_isAnswered || _modals->IsShowingModal(ModalsType::DailyTrivia)) return;
        _trivia->RefreshOnNewDay();
        if (!_trivia->IsAnswered()) Refresh();
    }

private:
    void Refresh() {
        _isAnswered = _trivia->IsAnswered();
        _answeredHolder->SetActive(_isAnswered);
        _notAnsweredHolder->SetActive(!_isAnswered);
    }
    void Go() {
        // Set only if the answer is still to come, so looking again at an answered question does
        // not earn the checkmark's animation on return.
        _shouldCheckForAnsweredState = !_trivia->IsAnswered();
        // The lambda holds its own reference to the manager instead of `this`, since the tile may
        // be gone when it runs. It returns the Async, so the detour can last until the window has
        // closed.
        _leaveFor([trivia = _trivia] { return trivia->Show(); });
    }

    base::Ref<LocalizedText> _streakDays;
    base::Ref<engine::Animator> _checkmarkAnimator;
    base::Ref<engine::Button> _goButton;
    base::Ref<engine::SceneObject> _answeredHolder, _notAnsweredHolder;
    std::vector<base::Ref<engine::SceneObject>> _stars;

    bool _isAnswered = false;
    static inline bool _shouldCheckForAnsweredState = false;  // the store may come back with another tile
    base::Ref<DailyTriviaManager> _trivia;
    base::Ref<IModalsManager> _modals;
    StoreTileVisit::Detour _leaveFor;
};
DESCRIBE(IAPDailyTriviaView, BASE(engine::Component), FIELD(_streakDays), FIELD(_checkmarkAnimator), FIELD(_goButton),
         FIELD(_answeredHolder), FIELD(_notAnsweredHolder), FIELD(_stars));

static StoreRows TriviaRows(IContext& context) {
    const auto trivia = context.Resolve<DailyTriviaManager>();
    // No row at all while there is nothing to open, so the tile never has to show a locked state.
    if (trivia->IsLocked() || !trivia->IsInitialized()) return {};
    return {StoreRow("dailytrivia", "trivia/StoreTile")};
}
STORE_ROWS("featured", 30, TriviaRows);

// --- Reminders ---

static void ScheduleDailyTriviaNotifications(IContext& context, LocalNotificationsScheduler& reminders) {
    constexpr const char* defaultImage = "https://pictures.mossgate.example/notifications/large_icon_generic.png";
    const auto trivia = context.Resolve<DailyTriviaManager>();
    // Checked first because it is an ordinary case and leaves silently; only a locally scheduled
    // trivia without a question is worth the warning.
    if (!trivia->IsLocallyScheduled()) return;
    if (!trivia->IsInitialized())
        return base::LogWarning("Can't schedule daily trivia notifications as it is not initialized");

    const int today = trivia->GetTotalDaysSinceTriviaStart();
    const auto remaining = trivia->GetRemainingTrivias(today);
    // Divided by 1000 to get the seconds in which the cycle's start and the length of a day are
    // counted.
    const double now = double(base::Clock::Now().time_since_epoch().count()) / 1000;
    // Entry 0 is today's question and needs no reminder. The signed size lets an empty list, or
    // one with today's alone, skip the loop.
    for (int ahead = 1; ahead < std::ssize(remaining); ahead++) {
        const DailyTriviaConfig& next = *remaining[size_t(ahead)];
        // With today = 4 and ahead = 2, it falls six day lengths after the cycle's start: 6 *
        // 86400 seconds, or 6 * 600 in debug.
        const double due = trivia->CycleStartDate() + double(today + ahead) * trivia->SecondsOfADay();
        const ReminderTexts texts{.title = reminders.TextOf("DAILY_TRIVIA_NOTIFICATION_TITLE"),
                                  .subtitle = "",
                                  .message = reminders.TextOf(next.NotificationDescription),
                                  .largeIcon =
                                      next.NotificationImageURL.empty() ? defaultImage : next.NotificationImageURL};
        // Ids count days from one, so day 6 becomes DAILY_TRIVIA_7. They hang on the day of the
        // cycle and not on `ahead`, so the same question keeps its id when reminders are scheduled
        // again tomorrow. The delay passed is relative to now, rounded to whole seconds.
        reminders.ScheduleById(fmt::format("DAILY_TRIVIA_{}", today + ahead + 1), "trivia",
                               int(std::nearbyint(due - now)), texts, ReminderRoad::Server);
    }
}
REMINDER(ScheduleDailyTriviaNotifications, 90);

}  // namespace Zelk

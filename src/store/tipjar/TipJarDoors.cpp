// The ways that lead to the jars: the store's tile, links, two pop-ups and a reminder.
#include "core/context/GameHooks.h"
#include "core/text/LetterCase.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "hud/frame/HudDoors.h"
#include "hud/frame/WindowDoor.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "hud/shop/StoreTiles.h"
#include "services/notifications/LocalNotificationsScheduler.h"
#include "store/tipjar/TipJarManager.h"
#include "store/widgets/WakeUp.h"
#include "ui/widgets/clocks/UITimerComponent.h"
#include "ui/widgets/texts/LocalizedText.h"

#include <cmath>

namespace Zelk {

// Brings the badge up to date once the player's services exist, without waiting for a window.
static void RefreshTipJarBadge(IContext& context) { context.Resolve<TipJarManager>()->RefreshBadge(); }
GAME_HOOK(PlayerServicesMade, Features, RefreshTipJarBadge);

// An empty reason means that the door is open; one unlocked jar is enough.
static std::string JarsLockReason(IContext& context) {
    return context.Resolve<TipJarManager>()->IsAnyUnlocked() ? "" : WindowDoor::OpensLater;
}
// Only the choice of a jar has a window. One that fills or is full stands in the store.
static base::Async<> OpenJars(IContext& context) {
    const auto jars = context.Resolve<TipJarManager>();
    return jars->CurrentJar() ? VisitStore(context, {.itemUid = "tipjars"}) : jars->DoTipJarAction();
}
WINDOW_DOOR(TipJarModal, {.lockReason = JarsLockReason, .open = OpenJars});

// --- The store ---

class IAPTipJarsView : public engine::Component, public IStoreTile {
public:
    DESCRIBED;
    void ShowInStore(const StoreTileVisit& visit) override {
        _jars = visit.services->Resolve<TipJarManager>();
        _leaveFor = visit.leaveFor;
        _button->Clicked.Add(this, &IAPTipJarsView::OnTapped);
        Refresh();
        // The flag is cleared as it is read, so the jar drops once after a choice and not at each
        // later showing. Refresh comes first, to have the new picture in place.
        if (std::exchange(_jars->JustSelected, false)) engine::Tween::Play(_picture->Owner(), "drop");
    }

private:
    void Refresh() {
        // Refresh is called by ShowInStore and by its own wake-up, so the pending one is dropped
        // before another can be set.
        _nextRefresh.Kill();
        if (!_jars) return;
        const TipJarState state = _jars->GetCurrentJarState();
        _unselected->SetActive(state == TipJarState::Unselected);
        _inProgress->SetActive(state == TipJarState::InProgress);
        _collect->SetActive(state == TipJarState::ReadyToClaim);

        const TipJar jar = _jars->CurrentJar();
        _title->SetTextId(jar ? jar->Title : "TIP_JAR_TITLE");
        _picture->sprite = jar ? engine::Asset<engine::Sprite>(jar->Thumbnail) : _emptyJar;
        // The other states wait for the player, not for time, and need no clock and no wake-up.
        if (state != TipJarState::InProgress) return;
        _timerComponent->SetupTime(std::llrint(_jars->GetRemainingTime()));
        // If it wakes with the jar still filling, it shows the new time and sets the next wake-up;
        // otherwise the tile turns to the new state by itself.
        _nextRefresh = WakeUpWithin(_jars->GetRemainingTime(), this, &IAPTipJarsView::Refresh);
    }

    void OnTapped() {
        // A tap on a filling jar just wobbles it, and not while another tween of the picture runs,
        // so quick taps do not pile up.
        if (_jars->GetCurrentJarState() != TipJarState::InProgress) {
            // StoreOpener follows a detour after the window has closed, so the lambda holds the
            // manager and not the tile.
            _leaveFor([jars = _jars] { return jars->DoTipJarAction(); });
        } else if (!engine::Tween::IsTweening(_picture->Owner())) {
            engine::Tween::Play(_picture->Owner(), "wobble");
        }
    }

    base::Ref<engine::SceneObject> _unselected, _inProgress, _collect;
    base::Ref<engine::Button> _button;
    base::Ref<engine::Image> _picture;
    engine::Asset<engine::Sprite> _emptyJar;
    base::Ref<LocalizedText> _title;
    base::Ref<UITimerComponent> _timerComponent;

    base::Ref<TipJarManager> _jars;
    StoreTileVisit::Detour _leaveFor;
    engine::Tween _nextRefresh;
};
DESCRIBE(IAPTipJarsView, BASE(engine::Component), FIELD(_unselected), FIELD(_inProgress), FIELD(_collect),
         FIELD(_button), FIELD(_picture), FIELD(_emptyJar), FIELD(_title), FIELD(_timerComponent));

static StoreRows TipJarRows(IContext& context) {
    // While all jars are locked the tile is left out of both tabs.
    if (!context.Resolve<TipJarManager>()->IsAnyUnlocked()) return {};
    return {StoreRow("tipjars", "tipjar/StoreTile")};
}
// The same uid can stand in two tabs, since StoreShelves looks for duplicates within one tab.
STORE_ROWS("regular", 20, TipJarRows);  // that tab wears its badge
STORE_ROWS("featured", 20, TipJarRows);

// --- Pop-ups ---

class TipJarModalCollectPriorityHandler : public PrizePriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _jars = context.Resolve<TipJarManager>(); }
    bool ShouldShow(ScreenType) override { return _jars->ShouldShowCollectAnnouncement(); }
    base::Async<bool> Show() override {
        // Show does not wait for the player to close the reward: it reports success once the
        // manager has been told.
        _jars->ShowRewardModal();
        co_return true;
    }

private:
    base::Ref<TipJarManager> _jars;
};
POPUP_HANDLER(TipJarModalCollectPriorityHandler);

class TipJarModalOpenStorePriorityHandler : public ModalPriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _jars = context.Resolve<TipJarManager>(); }
    bool ShouldShow(ScreenType) override { return _jars->ShouldShowStoreAnnouncement(); }
    base::Async<bool> Show() override {
        // As with the reward, the result is true as soon as the store has been asked for, not when
        // the visit ends.
        _jars->OpenStoreModal();
        co_return true;
    }

private:
    base::Ref<TipJarManager> _jars;
};
POPUP_HANDLER(TipJarModalOpenStorePriorityHandler);

// --- The reminder ---

static void ScheduleClaimJarNotification(IContext& context, LocalNotificationsScheduler& reminders) {
    const auto jars = context.Resolve<TipJarManager>();
    // Rounded to the nearest second: 1.4 becomes 1 and gives no reminder, 1.6 becomes 2 and does.
    // Past the test below the current jar is dereferenced, so a time this long must mean that
    // there is one.
    const int seconds = int(std::nearbyint(jars->GetRemainingTime()));
    if (seconds < 2) return;
    // A jar with the uid `small` needs the text `JAR_NOTIFICATION_TEXT_SMALL`, which goes into the
    // general message as its argument.
    const std::string contents = reminders.TextOf("JAR_NOTIFICATION_TEXT_" + ToUpperInvariant(jars->CurrentJar()->Uid));
    const ReminderTexts texts{.title = reminders.TextOf("JAR_NOTIFICATION_GENERIC_TITLE"),
                              .subtitle = "",
                              .message = reminders.TextOf("JAR_NOTIFICATION_GENERIC_MESSAGE", {contents})};
    reminders.ScheduleById("TIP_JAR_COMPLETED", "tipJar", seconds, texts, ReminderRoad::Device);
}
REMINDER(ScheduleClaimJarNotification, 80);

}  // namespace Zelk

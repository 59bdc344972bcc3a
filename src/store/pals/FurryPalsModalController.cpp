/*
 * Shows the calendar of pals in a modal window and keeps it in step with FurryPalsManager. Opening
 * notes the uids of the new pals and fills the view, whose presenter hands a pal and its day in
 * words to a cell. A tick compares the day on display with the manager's, and a change lets pals
 * arrive and redraws the cells. Closing logs the noted uids before the pals are marked clean.
 */
#include "config/IConfig.h"
#include "config/tables/Dialogs.h"
#include "core/messages/MessageDispatcher.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "hud/popups/PopupLog.h"
#include "services/notifications/NotificationService.h"
#include "store/pals/FurryPalsManager.h"
#include "ui/modals/ModalsController.h"
#include "ui/widgets/texts/LocalizedText.h"

#include <sstream>

namespace Zelk {

// "Tomorrow", or "May 7".
static std::string PalDayName(const FurryPal& pal, const FurryPalsManager& pals, ILocalizationManager& localization) {
    // The day of the start is day 1. On day 3, a pal of day 5 is 2 days ahead and gets a date; one
    // of day 4 is 1 ahead and takes nearDays[2].
    const int daysAhead = pal.Config->OpeningDayNumber - pals.TodaysDayNumber();
    if (std::abs(daysAhead) <= 1) {
        constexpr const char* nearDays[] = {"LOC_YESTERDAY", "LOC_TODAY", "LOC_TOMORROW"};
        return localization.getLocalizedText(nearDays[daysAhead + 1]);
    }
    // Minus one because the start is day 1 itself: with a start on May 3, the pal of day 5 comes
    // on May 7.
    const std::chrono::year_month_day date(pals.StartDayTime() + std::chrono::days(pal.Config->OpeningDayNumber - 1));
    std::istringstream months(localization.getLocalizedText("PAL_MONTHS"));
    std::string month;
    // PAL_MONTHS holds the names in order, parted by blanks. May is month 5, so the fifth word
    // read stays in month. A name with a blank inside would shift those after it.
    for (unsigned number = 0; number < unsigned(date.month()); number++) months >> month;
    return localization.getLocalizedTextWithArgs("PAL_DATE", {month, int(unsigned(date.day()))});
}

// "pals/Cell": a pal with its name, or its shadow with the day on which it comes.
class FurryPalView : public engine::Component {
public:
    DESCRIBED;

    void Setup(const FurryPal& pal, const std::string& dayName, bool isThrobbing) {
        _animalImage->sprite = engine::Asset<engine::Sprite>(pal.GetSpriteName());
        _animalImage->color = pal.IsOpened ? engine::Color(1, 1, 1, 1) : _lockedColor;
        pal.IsOpened ? _caption->SetTextId(pal.Config->LocalizedNameKey) : _caption->SetRawText(dayName);
        _questionMark->SetActive(!pal.IsOpened);
        _checkmark->SetActive(pal.IsOpened);
        _highlight->SetActive(pal.IsDirty);
        // The cell is set up again at each refresh, so an animation from the last time must end
        // first, or it would go on for a pal that no longer calls for it.
        engine::Tween::KillAll(_animalImage->Owner());
        if (isThrobbing || pal.IsDirty) engine::Tween::Play(_animalImage->Owner(), "heartbeat");
        if (pal.IsDirty) engine::Tween::Play(*_checkmark, "pals/check");
    }

private:
    base::Ref<engine::Image> _animalImage;
    base::Ref<LocalizedText> _caption;
    base::Ref<engine::SceneObject> _questionMark, _checkmark, _highlight;
    engine::Color _lockedColor;
};
DESCRIBE(FurryPalView, BASE(engine::Component), FIELD(_animalImage), FIELD(_caption), FIELD(_questionMark),
         FIELD(_checkmark), FIELD(_highlight), FIELD(_lockedColor));

class FurryPalsViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Button> _goButton;

    // Tells of the newest pal if any is new, otherwise of the next one to come.
    void Refresh(const FurryPalsManager& manager) {
        const std::vector<FurryPal> pals = manager.Pals();
        const bool isDelivered = manager.ReadyForManualCheck();
        // The pals come sorted by Index, so this finds the earliest that is still away. The end
        // stands for "no next one": it hides the plate with the date and leaves no cell throbbing
        // as the next.
        const auto next = isDelivered ? pals.end() : std::ranges::find(pals, false, &FurryPal::IsOpened);
        _bottomText->SetTextId(next == pals.end() ? "PAL_ALL_HERE" : "PAL_COME_BACK");
        _dateText->Owner().Parent()->SetActive(next != pals.end());
        if (next != pals.end()) _dateText->text = PalDayName(*next, manager, *Localization);

        for (size_t i = 0; i < _furryPalViews.size(); i++) {
            _furryPalViews[i]->Owner().SetActive(i < pals.size());
            if (i >= pals.size()) continue;
            const FurryPal& pal = pals[i];
            // Addresses can be compared since pal and next refer to the same vector. The test for
            // the end must come first, because the end cannot be dereferenced.
            _furryPalViews[i]->Setup(pal, PalDayName(pal, manager, *Localization),
                                     next != pals.end() && &pal == &*next);
            // Replaces the text chosen above the loop. With several new pals, the last one in a
            // cell gives its name.
            if (pal.IsDirty)
                _bottomText->SetTextId("PAL_READY", {Localization->getLocalizedText(pal.Config->LocalizedNameKey)});
        }
    }

private:
    std::vector<base::Ref<FurryPalView>> _furryPalViews;
    base::Ref<LocalizedText> _bottomText;
    base::Ref<engine::Label> _dateText;  // its parent is its plate
};
DESCRIBE(FurryPalsViewPresenter, BASE(ModalsViewPresenter), FIELD(_goButton), FIELD(_furryPalViews), FIELD(_bottomText),
         FIELD(_dateText));

// The calendar of all pals. Those that it has shown are no longer new.
class FurryPalsModalController : public BaseModalsController<FurryPalsViewPresenter>, public ITickable {
public:
    int DisplayPriority() const override { return 1250; }  // behind the newest pal's own window

protected:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _pals = context.Resolve<FurryPalsManager>();
        _tickables = {base::Ref<ITickable>(this)};
    }
    void OnShow() override {
        ModalsController::OnShow();
        _lastDeliveredPals = _pals->GetLastDeliveredPals();
        Refresh();
        View()._goButton->Clicked.Add(this, &FurryPalsModalController::OnGo);
    }
    void OnPostHide() override {
        LogAutoPopupTap("furry_pal", ClosedIntentionally(), _lastDeliveredPals);
        // The exchange empties the list, so hiding twice marks once. If nothing was new at
        // opening, this leaves the marks alone, and a pal that came at midnight can still be
        // greeted.
        if (!std::exchange(_lastDeliveredPals, {}).empty() && _pals) _pals->MarkClean();
    }

    // Midnight may pass while it is open. Whoever comes then is greeted at home.
    void Tick() override {
        if (_pals->TodaysDayNumber() == _shownDay) return;
        _pals->ProcessOnNewDay();
        Refresh();
    }

private:
    void Refresh() {
        // Noted at each redraw, so that Tick acts once for a change of day and not in each frame.
        _shownDay = _pals->TodaysDayNumber();
        View().Refresh(*_pals);
    }
    // A player who waits for the next pal has a reason to allow reminders.
    void OnGo() {
        const auto asking = _services->Resolve<IConfig>()->TryGetDefaultFromDictionary<NotificationsMetaConfig>();
        if (_lastDeliveredPals.empty() && asking && asking->PermissionMode == "FurryPals")
            _services->Resolve<MessageDispatcher>()->TriggerEventNextFrame(NotificationEnablingRequested{});
        Hide();
    }

    base::Ref<FurryPalsManager> _pals;
    std::string _lastDeliveredPals;
    int _shownDay = 0;  // of the pals
};
MODAL(FurryPals, FurryPalsModalController);

}  // namespace Zelk

/*
 * Fills the passport's first page with the player's profile, team, level, days since the install
 * and six counters. The values are read from the managers each time the page is shown and are not
 * followed while it stays open. The buttons turn to the other pages, copy the player's id, or
 * close the passport for a change of name. That last path outlives the page: a coroutine waits for
 * the name modal and then opens the passport again.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/connectivity/TimeManager.h"
#include "base/Days.h"
#include "core/device/Connectivity.h"
#include "core/time/CalendarText.h"
#include "engine/app/Clipboard.h"
#include "hud/social/TeamLogoView.h"
#include "meta/passport/PassportSeams.h"
#include "meta/passport/booklet/PassportModalController.h"
#include "player/IAccountManager.h"
#include "player/IEpisodes.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/LevelSelectionHelper.h"
#include "player/Player.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/ModalsTags.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The count of days since the game was installed, and a sticker for each whole year.
class YearBadgesView : public engine::Component {
public:
    DESCRIBED;

    void Refresh(int daysNumber) {
        // Whole years of 365 days, leap days ignored: 729 days give 1 year, 730 give 2.
        const int years = daysNumber / 365;
        _daysText->text = std::to_string(daysNumber);
        _noYearsHolder->SetActive(years == 0);
        // Runs over the stickers there are, so years beyond the last one add nothing, though the
        // day count goes on.
        for (int year = 0; year < std::ssize(_perYearHolder); year++) _perYearHolder[year]->SetActive(year < years);
    }

private:
    base::Ref<engine::Label> _daysText;
    std::vector<base::Ref<engine::SceneObject>> _perYearHolder;
    base::Ref<engine::SceneObject> _noYearsHolder;
};
DESCRIBE(YearBadgesView, BASE(engine::Component), FIELD(_daysText), FIELD(_perYearHolder), FIELD(_noYearsHolder));

// The first page: who the player is, and six numbers of his travels.
class PassportTabInfoView : public PassportTabView {
public:
    DESCRIBED;

protected:
    void OnContextInitialized() override;
    void OnShow() override;

private:
    void SetupPlayerInfo();
    void SetupStats();
    void SetupLevel();
    void OnUserIdClicked();
    void OnChangeNameClicked();

    base::Ref<engine::Button> _badgesButton, _stampsButton, _uidButton;
    std::vector<base::Ref<engine::Button>> _changeNameButtons;
    base::Ref<LocalizedText> _levelCaption, _levelText;
    base::Ref<engine::Label> _nameText, _date, _uid, _teamName;
    base::Ref<YearBadgesView> _yearBadgesView;
    base::Ref<engine::SceneObject> _teamInfoContainer;
    base::Ref<TeamLogoView> _teamLogoView;
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::Label> _firstTryWinsValueText, _helpsMadeValueText, _helpsReceivedValueText,
        _scenesCompletedValueText, _setsCompletedValueText, _leaguesWonValueText;
};
DESCRIBE(PassportTabInfoView, BASE(PassportTabView), FIELD(_badgesButton), FIELD(_stampsButton), FIELD(_uidButton),
         FIELD(_changeNameButtons), FIELD(_levelCaption), FIELD(_levelText), FIELD(_nameText), FIELD(_date),
         FIELD(_uid), FIELD(_teamName), FIELD(_yearBadgesView), FIELD(_teamInfoContainer), FIELD(_teamLogoView),
         FIELD(_asyncAvatar), FIELD(_firstTryWinsValueText), FIELD(_helpsMadeValueText), FIELD(_helpsReceivedValueText),
         FIELD(_scenesCompletedValueText), FIELD(_setsCompletedValueText), FIELD(_leaguesWonValueText));

void PassportTabInfoView::OnContextInitialized() {
    _badgesButton->Clicked.Add(this, [this] { _passport->TurnTo(PassportTab::Achievements); });
    _stampsButton->Clicked.Add(this, [this] { _passport->TurnTo(PassportTab::Events); });
    _uidButton->Clicked.Add(this, &PassportTabInfoView::OnUserIdClicked);
    for (const auto& button : _changeNameButtons) button->Clicked.Add(this, &PassportTabInfoView::OnChangeNameClicked);
}

void PassportTabInfoView::OnShow() {
    SetupPlayerInfo();
    SetupStats();
}

// The level that comes next, or the last of them all.
void PassportTabInfoView::SetupLevel() {
    const auto road = _context->Resolve<ILocationManager>()->MainProgression();
    // With the main road completed there is no next level to ask for, so the highest passed one is
    // named, and the caption changes with it.
    const bool hasArrived = road->IsCompleted();
    const std::string level =
        hasArrived ? road->GetHighestPassedLevelUid() : LevelSelectionHelper::GetHighestNonPassedLevel(*road);
    _levelCaption->SetTextId(hasArrived ? "PASSPORT_HAS_REACHED" : "PASSPORT_HEADING_FOR");
    _levelText->FormatSetArgs({_context->Resolve<ILevelsOrderingManager>()->GetLevelName(level)});
}

void PassportTabInfoView::SetupPlayerInfo() {
    const Profile& profile = _context->Resolve<IAccountManager>()->Profile();
    SetupLevel();
    _asyncAvatar->Setup({profile.Avatar(), profile.Country()});
    _nameText->SetLiteral(profile.Name());

    const RPC::TeamData* team = profile.CurrentTeam();
    // A player without a team has a null pointer here; the whole block is then hidden, and the old
    // name and logo in it are left as they were.
    _teamInfoContainer->SetActive(team);
    if (team) {
        _teamName->SetLiteral(team->Name.Or(""));
        _teamLogoView->Setup(team->Icon.View());
    }

    const auto time = _context->Resolve<TimeManager>();
    // The order of day, month and year comes from the localized text, so each language can have
    // its own.
    const std::string pattern =
        _context->Resolve<ILocalizationManager>()->getLocalizedText("PASSPORT_INFO_DATE_FORMAT");
    _date->text = FormatDate(base::LocalDay(time->InstallDate()), pattern);
    // The day of the install counts as day 1, so the first year's sticker appears when 364 days
    // have passed since then.
    _yearBadgesView->Refresh(time->DaysSinceInstall() + 1);

    // The id by which others know the player. The profile's own opens the account, and must not be passed around.
    _uid->text = _context->Resolve<BrainCloudManager>()->ProfileId();
    // Without an id there is nothing to copy, so the button is hidden along with it.
    _uidButton->Owner().SetActive(!_uid->text.empty());
}

void PassportTabInfoView::SetupStats() {
    const PBGame::PBStats& stats = *_context->Resolve<IPlayerManager>()->Player()->PlayerDO().Stats;
    // The card collection is optional: Find may give nothing, and the page then shows 0 sets.
    const auto sets = _context->Find<ICompletedSets>();
    _firstTryWinsValueText->text = std::to_string(stats.FirstTryWinsCount);
    _helpsMadeValueText->text = std::to_string(stats.TotalHelpsMadeCount);
    _helpsReceivedValueText->text = std::to_string(stats.TotalHelpsReceivedCount);
    _scenesCompletedValueText->text =
        std::to_string(_context->Resolve<IEpisodeTaskManager>()->GetCompletedScenesCount());
    _setsCompletedValueText->text = std::to_string(sets ? sets->GetCompletedSetsCount() : 0);
    _leaguesWonValueText->text = std::to_string(stats.LeaguesWon);
}

void PassportTabInfoView::OnUserIdClicked() {
    // Copies the text on display, so what lands in the clipboard is exactly what the player sees.
    engine::Clipboard::SetText(_uid->text);
    _context->Resolve<IFloatingTextManager>()->ShowFloatingText(&_uidButton->Owner(), "PASSPORT_ID_COPIED");
}

// It belongs to the manager, since the page is gone meanwhile.
static base::Async<> ChangeNameAndComeBack(PassportManager& passport, base::Ref<IModalsBuilder> modals) {
    // The parameters are only the manager and the modals builder, nothing of the page or its view,
    // because this goes on after the passport has been hidden.
    const ModalOptions options{.mode = ShowMode::Delayed, .tag = ModalsTags::Passport, .type = ModalsType::ChangeName};
    auto changing = modals->Open<ModalsController>({}, options);
    const ModalEnd end = co_await changing;
    // The passport comes back only if the name modal ended by being closed; any other end leaves
    // the player where he is.
    if (end != ModalEnd::Closed) co_return;
    auto visit = passport.ShowPassportModal(PassportTab::Info);
    // Waits for the second visit as well, so this coroutine is not over until that visit is.
    co_await visit;
}

void PassportTabInfoView::OnChangeNameClicked() {
    _passport->LogTapEvent();
    // Offline, the passport stays open beneath the notice and nothing else is started.
    if (!Connectivity::Reachable) return _context->Resolve<GenericModalFactory>()->ShowNoConnectionModal();
    // The follow-up is handed over before Hide, while the passport is still open to take it.
    _passport->LeadOn(
        ChangeNameAndComeBack(*_context->Resolve<PassportManager>(), _context->Resolve<IModalsBuilder>()));
    _passport->Hide();
}

}  // namespace Zelk

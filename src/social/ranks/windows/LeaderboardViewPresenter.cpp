/*
 * Draws the leaderboard window and reports what the player chooses. A press on a tab goes out
 * through TabCategorySelected, and the board changes only when ShowCategory is called in answer,
 * which sets tabs, header and badges. ShowScores turns scores into rows according to the category
 * that ShowCategory has stored, so ShowCategory has to come first. ShowClimb then works on the
 * rows that ShowScores last put up.
 */
#include "social/ranks/windows/LeaderboardViewPresenter.h"

#include "engine/ui/Canvas.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/badges/NotifierWidget.h"
#include "hud/widgets/InfoBubble.h"
#include "player/ILevelsOrderingManager.h"
#include "social/ranks/boards/WeeklyLeaderboardManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/connection/NoConnectionView.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/lists/RankedList.h"
#include "ui/widgets/lists/TabBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(LeaderboardViewPresenter, BASE(ModalsViewPresenter), FIELD(_mainTabs), FIELD(_subTabs), FIELD(_worldNotifier),
         FIELD(_countryNotifier), FIELD(_weeklyHeader), FIELD(_multiplierSticker), FIELD(_loading),
         FIELD(_weeklyCountdownText), FIELD(_trophiesPerWin), FIELD(_rewardMultiplierText), FIELD(_list),
         FIELD(_playerRow), FIELD(_teamRow), FIELD(_noConnectionView), FIELD(_rewardBubble));

static LeaderboardFilter BoardUnderSubTab(bool ofTeams, bool ofCountry) {
    if (ofTeams) return ofCountry ? LeaderboardFilter::TeamsCountry : LeaderboardFilter::TeamsWorld;
    return ofCountry ? LeaderboardFilter::PlayersCountry : LeaderboardFilter::PlayersWorld;
}

void LeaderboardViewPresenter::OnContextInitialized(IContext& context) {
    _services = &context;
    _weekly = context.Resolve<WeeklyLeaderboardManager>();
    _mainTabs->Selected.Add(this, &LeaderboardViewPresenter::OnMainTabSelected);
    _subTabs->Selected.Add(this, &LeaderboardViewPresenter::OnSubTabSelected);
    // The bubble is placed at a gift's position and would be left behind when the list moves.
    _list->List().onDragStarted.Add(this, &LeaderboardViewPresenter::HideReward);
}

base::Event<>& LeaderboardViewPresenter::TriedAgain() { return _noConnectionView->TriedAgain; }

void LeaderboardViewPresenter::OnHide() {
    HideReward();
    SetInputLocked(false);
}

// --- Tabs ---

void LeaderboardViewPresenter::OnMainTabSelected(int tab) {
    // By tab index: 0 is the week, while 1 and 2 return to whichever board of players or teams was
    // shown last.
    const LeaderboardFilter boards[] = {LeaderboardFilter::PlayersWeekly, _lastPlayersCategory, _lastTeamsCategory};
    if (!_isSettingTabs) TabCategorySelected(boards[tab]);
}

void LeaderboardViewPresenter::OnSubTabSelected(int tab) {
    if (_isSettingTabs) return;
    // The sub tab tells only world from country. Whether players or teams are meant follows from
    // the board on display.
    TabCategorySelected(BoardUnderSubTab(LeaderboardFilterTypes::IsGroupCategory(_currentCategory), tab == 1));
}

void LeaderboardViewPresenter::SetInputLocked(bool isLocked) {
    // Only the tabs are locked; the list is not touched here.
    for (const auto& tabs : {_mainTabs, _subTabs})
        tabs->Owner().GetOrAddComponent<engine::CanvasGroup>().catchesTouches = !isLocked;
}

void LeaderboardViewPresenter::ShowCategory(LeaderboardFilter category) {
    const bool isWeekly = category == LeaderboardFilter::PlayersWeekly;
    const bool ofTeams = LeaderboardFilterTypes::IsGroupCategory(category);
    _currentCategory = category;
    HideReward();
    _weeklyHeader->SetActive(isWeekly);
    _subTabs->Owner().SetActive(!isWeekly);
    // Selecting a tab from code may raise Selected just as a press does. The flag keeps that from
    // going out as a choice of the player.
    _isSettingTabs = true;
    _mainTabs->Select(isWeekly ? 0 : ofTeams ? 2 : 1);
    _subTabs->Select(LeaderboardFilterTypes::IsCountryCategory(category) ? 1 : 0);
    _isSettingTabs = false;
    // The weekly board leaves here, so it is never remembered as the last board of players.
    if (isWeekly) return ShowWeeklyHeader();

    (ofTeams ? _lastTeamsCategory : _lastPlayersCategory) = category;
    const auto badges = _services->Resolve<GameNotificationManager>();
    _worldNotifier->Init(badges->Node(base::ToText(BoardUnderSubTab(ofTeams, false))));
    _countryNotifier->Init(badges->Node(base::ToText(BoardUnderSubTab(ofTeams, true))));
}

void LeaderboardViewPresenter::ShowWeeklyHeader() {
    _weeklyCountdownText->Owner().SetActive(_weekly->HaveJoinedSomePeriod());
    // The callback captures a reference of its own instead of this, and gives 0 when that is
    // empty.
    _weeklyCountdownText->Init([weekly = _weekly] { return weekly ? weekly->GetTimeLeft() : 0; });
    const int trophies = _weekly->Streak().Multiplier(false);
    const bool hasEnded = _weekly->Status() == WeeklyLeaderboardStatus::Ended;
    // While the week runs, a multiplier of 1 gives the hint and one of 3 gives the streak text.
    _trophiesPerWin->SetTextId(hasEnded       ? "RANKS_WEEK_OVER"
                               : trophies > 1 ? "RANKS_WEEK_STREAK"
                                              : "RANKS_WEEK_HINT",
                               {trophies});
    _multiplierSticker->SetActive(_weekly->RewardMultiplier() > 1);
    _rewardMultiplierText->text = fmt::format("x{}", _weekly->RewardMultiplier());
}

// --- The list ---

std::string LeaderboardViewPresenter::StatusOf(const Score& score) const {
    if (_currentCategory == LeaderboardFilter::PlayersWeekly)
        return Localization->getLocalizedText("SCORE_THIS_WEEK_LOC");
    if (score.LastLevel.empty()) return Localization->getLocalizedText("SOCIAL_RANK_ITEM_STATIC_STATUS_LABEL");
    const std::string level = _services->Resolve<ILevelsOrderingManager>()->GetLevelName(score.LastLevel);
    // For a level without a name the trophies stand in: 240 of them make the argument "240".
    return Localization->getLocalizedTextWithArgs("LEVEL_NUMBER",
                                                  {level.empty() ? std::to_string(score.Trophies) : level});
}

RankRow LeaderboardViewPresenter::RowOf(const Score& score) {
    // Teams have neither a status nor a prize here, so the other fields keep their defaults.
    if (LeaderboardFilterTypes::IsGroupCategory(_currentCategory)) return {score, score.Name, ""};
    RankRow row{score, score.IsOwnPlayer ? Localization->getLocalizedText("YOU_STANDART") : score.Name,
                StatusOf(score)};
    row.isWeekly = _currentCategory == LeaderboardFilter::PlayersWeekly;
    if (!row.isWeekly) return row;

    // Never falls below the default of 3: a last rewarded rank of 10 gives 10, one of 0 gives 3.
    row.prizePlaces = std::max(row.prizePlaces, _weekly->Payouts().LastRewardedRank());
    const WeeklyPayouts::Reward reward = _weekly->Payouts().GetRewardFor(score.Position);
    if (reward.empty()) return row;
    // The reward is captured by value, as a click comes after this local is gone.
    row.showReward = {this, [this, reward](engine::SceneObject& gift) {
                          _rewardBubble->ShowHideRewardButtonPressed(reward, gift.Position());
                      }};
    return row;
}

void LeaderboardViewPresenter::ShowScores(const FilteredScoresData& scores, bool keepScrollPosition) {
    const auto look = LeaderboardFilterTypes::IsGroupCategory(_currentCategory) ? _teamRow : _playerRow;
    std::vector<ListItemData> rows;
    for (const Score& score : scores.GetScores()) rows.push_back({RowOf(score), look});
    _loading->SetActive(rows.empty() && scores.Loading);
    // No rows can mean still loading, not answered, or answered with nothing. Only the second
    // brings up the connection view, and the third leaves an empty list.
    const bool isUnknown = rows.empty() && scores.IsUnanswered && !scores.Loading;
    isUnknown ? _noConnectionView->Show() : _noConnectionView->Hide();
    // A list that is still empty has no scroll position to keep, so it is built anew even when
    // asked to keep it.
    if (keepScrollPosition && !_list->List().contentModel.empty())
        return _list->Refresh(std::move(rows), scores.OwnIndex());
    _list->List().Clear();
    _list->Show(std::move(rows), scores.OwnIndex());
}

base::Async<> LeaderboardViewPresenter::ShowClimb(int index, int position) {
    // Read from the row on display, because the current scores already hold the new place.
    // ShowScores must therefore have put up a list with the own row in it.
    const int oldPosition =
        std::any_cast<const RankRow&>(_list->List().contentModel.at(_list->OwnIndex()).model).score.Position;
    HighlightedMoveCallbacks moments;
    moments.onBeforeItemScaleUp = {this, [=](LoopScrollListItem& row) {
                                       // The badge still shows the old place here: for a climb
                                       // from 17 to 12 it is lowered by 5 in one go.
                                       static_cast<RankListItem&>(row).DecrementPositionInstant(oldPosition - position);
                                       AudioProxy::PlaySound("LevelSuccessPopupAppearing");
                                   }};
    moments.onBeforeItemScaleBack = {this, [](LoopScrollListItem& row) {
                                         static_cast<RankListItem&>(row).SetPlayRankProgressFx(true);
                                         AudioProxy::PlaySound("GenericBurst");
                                     }};
    moments.onOtherItemDidMoveDown = {this, [](LoopScrollListItem&) { AudioProxy::PlaySound("ScrollTick"); }};
    return _list->ClimbTo(index, std::move(moments));
}

void LeaderboardViewPresenter::HideReward() { _rewardBubble->HideRewardInfo(); }

}  // namespace Zelk

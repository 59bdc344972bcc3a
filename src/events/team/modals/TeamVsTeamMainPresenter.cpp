/*
 * Shows a team battle on two tabs, each with a leaderboard of its own, of which one is open at a
 * time. _board says which, and OpenList() follows it, so a change of _board also changes which
 * list is cleared, filled or asked. ShowLoading(), ShowBoard() and the player's taps all lead to
 * OpenTab(), where _waitingForData helps to decide between the loading state and the rows. The
 * header and the button are set apart from this and stay as they are when the player changes tabs.
 */
#include "events/team/modals/TeamEventMainPresenter.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/lists/TabBar.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The teams and the own team's members on two tabs, below a header that tells how the battle has ended.
class TeamVsTeamMainPresenter : public TeamEventMainPresenter {
public:
    DESCRIBED;

protected:
    void OnCreate() override;
    void Clear() override;
    void OnContextInitialized(IContext& context) override;
    void ShowFrame(TeamEvent& event) override;
    void ShowLoading() override;
    void ShowBoard(TeamEvent& event) override;

private:
    enum class Header { Running, TeamReward, NoReward };
    void ShowHeader(Header header);
    void ShowButton(bool isOver);
    void OnTabSelected(int tab);
    void OpenTab(TeamEventLeaderboardType board);
    TeamEventLeaderboardScrollView& OpenList() const {
        return _board == TeamEventLeaderboardType::Battle ? *_teamScrollView : *_scrollView;
    }

    base::Ref<TabBar> _tabs;  // the battle, then the team
    base::Ref<TeamEventLeaderboardScrollView> _teamScrollView, _scrollView;
    base::Ref<engine::SceneObject> _normalState, _finishedState, _noRewardState;
    base::Ref<engine::Image> _defaultStateImage, _finishedStateImage, _gameIcon;
    base::Ref<UIRewardComponent> _rewardInfo;
    base::Ref<LocalizedText> _finalButtonState;
    base::Ref<engine::Label> _rank;

    TeamEventLeaderboardType _board = TeamEventLeaderboardType::Battle;
    // Set by ShowLoading() and taken back by ShowBoard(). In between, a tab opens in its loading
    // state even if the event still holds leaderboard data from before.
    bool _waitingForData = false;
};
DESCRIBE(TeamVsTeamMainPresenter, BASE(TeamEventMainPresenter), FIELD(_tabs), FIELD(_teamScrollView),
         FIELD(_scrollView), FIELD(_normalState), FIELD(_finishedState), FIELD(_noRewardState),
         FIELD(_defaultStateImage), FIELD(_finishedStateImage), FIELD(_gameIcon), FIELD(_rewardInfo),
         FIELD(_finalButtonState), FIELD(_rank));

// OnTabSelected() turns the number back into a board, so the two must agree on the order.
static int TabOfBoard(TeamEventLeaderboardType board) { return board == TeamEventLeaderboardType::Battle ? 0 : 1; }

void TeamVsTeamMainPresenter::OnCreate() {
    TeamEventMainPresenter::OnCreate();
    _tabs->Selected.Add(this, &TeamVsTeamMainPresenter::OnTabSelected);
}

void TeamVsTeamMainPresenter::OnContextInitialized(IContext& context) {
    TeamEventMainPresenter::OnContextInitialized(context);
    _teamScrollView->Init(context);
    _scrollView->Init(context);
}

void TeamVsTeamMainPresenter::ShowFrame(TeamEvent& event) {
    _defaultStateImage->sprite = EventSprite("teamcoop_mainmodal_bg");
    _finishedStateImage->sprite = EventSprite("teamcoop_mainmodal_finished_bg");
    _gameIcon->sprite = EventSprite("teamcoop_game_event_icon");
    _infoButton->Owner().SetActive(!event.Finished());
    // A finished event begins like this too; its result and the button wait for ShowBoard().
    ShowHeader(Header::Running);
    ShowButton(false);
}

void TeamVsTeamMainPresenter::ShowLoading() {
    _waitingForData = true;
    OpenTab(TeamEventLeaderboardType::Battle);
}

void TeamVsTeamMainPresenter::ShowBoard(TeamEvent& event) {
    _waitingForData = false;
    const bool isOver = event.Finished(), hasTeamReward = event.HasTeamVsTeamRewardToCollect();
    const bool hasOnlyOwnReward = !hasTeamReward && event.HasContributionRewardToCollect();
    // Over with a team reward gives TeamReward, over with nothing to collect gives NoReward. Over
    // with just a contribution reward keeps the Running header, and the team's tab is opened below
    // it instead of the battle's.
    ShowHeader(!isOver || hasOnlyOwnReward ? Header::Running : hasTeamReward ? Header::TeamReward : Header::NoReward);
    if (const auto* team = event.GetOwnTeamDetails(); team && isOver) {
        _rank->text = fmt::format("#{}", team->TeamRank);
        _rewardInfo->SetupReward(team->RewardDictionary);
    }
    _infoButton->Owner().SetActive(!isOver);
    _finalButtonState->SetTextId(event.HasAnyRewardsToCollect() ? "CLAIMREWARD_CLAIM_BUTTON"
                                                                : "KEEP_PLAYING_QUEST_FLOW");
    ShowButton(isOver);
    OpenTab(hasOnlyOwnReward ? TeamEventLeaderboardType::MyTeam : TeamEventLeaderboardType::Battle);
    // Comes last, so that whatever it changes in the event cannot alter the header, button text
    // and tab chosen above.
    event.TryFinalize();
}

void TeamVsTeamMainPresenter::ShowHeader(Header header) {
    _normalState->SetActive(header == Header::Running);
    // NoReward is a finished state as well, so two objects are active for it: this one and
    // _noRewardState.
    _finishedState->SetActive(header != Header::Running);
    _noRewardState->SetActive(header == Header::NoReward);
    _rewardInfo->Owner().Parent()->SetActive(header == Header::TeamReward);
}

void TeamVsTeamMainPresenter::ShowButton(bool isOver) {
    // Both lists get the button, as changing tabs does not come back here.
    ShowClaimButton(isOver, *_teamScrollView);
    ShowClaimButton(isOver, *_scrollView);
}

void TeamVsTeamMainPresenter::OnTabSelected(int tab) {
    if (tab == TabOfBoard(_board)) return;
    // A list that is still being set up is not left: the tab bar is put back to the open board,
    // and the check above ends any call that this brings about.
    if (OpenList().LeaderboardSetupInProgress()) return _tabs->Select(TabOfBoard(_board));
    OpenTab(tab == 0 ? TeamEventLeaderboardType::Battle : TeamEventLeaderboardType::MyTeam);
}

void TeamVsTeamMainPresenter::OpenTab(TeamEventLeaderboardType board) {
    // Must come before _board changes, since OpenList() would then mean the new list and the old
    // one would keep its rows.
    OpenList().Clear();
    _board = board;
    _tabs->Select(TabOfBoard(board));
    TeamEvent* event = ShownEvent();
    if (_waitingForData || !event || !event->LeaderboardData()) return OpenList().ShowLoading();
    OpenList().HandleDataFetched(*event, board);
}

void TeamVsTeamMainPresenter::Clear() {
    TeamEventMainPresenter::Clear();
    // One list is enough: OpenTab() has already cleared the other one on leaving it.
    OpenList().Clear();
}

}  // namespace Zelk

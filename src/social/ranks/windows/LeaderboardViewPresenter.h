/*
 * Declares the view of the leaderboard window, which draws what it is given and sends the player's
 * choices out as events. Call ShowCategory before ShowScores, since rows are built for the stored
 * category, and ShowScores before ShowClimb, since the climb starts from the own row on display.
 */
#pragma once
#include "engine/scene/Template.h"
#include "social/ranks/windows/RankRows.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

class ClockCountdownText;
class InfoBubble;
class LocalizedText;
class NoConnectionView;
class NotifierWidget;
class RankedList;
class TabBar;
class WeeklyLeaderboardManager;

class LeaderboardViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    // Raised for the player's choices; ShowCategory sets the tabs without raising it.
    base::Event<LeaderboardFilter> TabCategorySelected;
    base::Event<>& TriedAgain();

    // The tabs, the header, and what stands in place of an empty list.
    void ShowCategory(LeaderboardFilter category);
    // The scroll position can be kept only if the list already has rows.
    void ShowScores(const FilteredScoresData& scores, bool keepScrollPosition);
    // Lifts the own row of the scores on display to that index and place.
    base::Async<> ShowClimb(int index, int position);
    // Held during a climb, and released by OnHide in case the climb was cut short.
    void SetInputLocked(bool isLocked);

protected:
    void OnContextInitialized(IContext& context) override;
    void OnHide() override;

private:
    void OnMainTabSelected(int tab);
    void OnSubTabSelected(int tab);
    void ShowWeeklyHeader();
    RankRow RowOf(const Score& score);
    std::string StatusOf(const Score& score) const;
    void HideReward();

    base::Ref<TabBar> _mainTabs, _subTabs;  // week, players, teams; world, country
    base::Ref<NotifierWidget> _worldNotifier, _countryNotifier;
    base::Ref<engine::SceneObject> _weeklyHeader, _multiplierSticker, _loading;
    base::Ref<ClockCountdownText> _weeklyCountdownText;
    base::Ref<LocalizedText> _trophiesPerWin;
    base::Ref<engine::Label> _rewardMultiplierText;
    base::Ref<RankedList> _list;
    base::Ref<RankListItem> _playerRow, _teamRow;
    base::Ref<NoConnectionView> _noConnectionView;
    base::Ref<InfoBubble> _rewardBubble;

    base::Ref<IContext> _services;
    base::Ref<WeeklyLeaderboardManager> _weekly;
    LeaderboardFilter _currentCategory = LeaderboardFilter::PlayersCountry;
    // Where the players tab leads back to; the weekly board is never stored here.
    LeaderboardFilter _lastPlayersCategory = LeaderboardFilter::PlayersCountry;
    LeaderboardFilter _lastTeamsCategory = LeaderboardFilter::TeamsWorld;
    // True only while ShowCategory selects the tabs itself.
    bool _isSettingTabs = false;
};

}  // namespace Zelk

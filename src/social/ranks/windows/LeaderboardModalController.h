/*
 * Declares the controller that joins the leaderboard managers to the window's view. Between calls
 * it keeps the chosen category, the running climb and whether the week has ended. SetupCategory
 * has to be called before the window is shown, since it only stores the choice and OnShow draws
 * whatever is stored.
 */
#pragma once
#include "social/ranks/windows/LeaderboardViewPresenter.h"
#include "ui/modals/EventBaseModalsController.h"

namespace Zelk {

class LeaderboardManager;

// The window of the five leaderboards. It lets the player see how they have climbed, and closing it ends a week that
// is over.
class LeaderboardModalController : public EventBaseModalsController<LeaderboardViewPresenter>, public ITickable {
public:
    static constexpr LeaderboardFilter DefaultCategory = LeaderboardFilter::PlayersCountry;

    void SetupCategory(LeaderboardFilter category) { _currentCategory = category; }
    // Replays a climb of five places on the current board.
    void DebugRestartAnimation() { ShowCurrentCategory(5); }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override;
    void Tick() override;
    std::string EventUid() const override { return "weekly_leaderboard"; }

private:
    void TabSelectedHandler(LeaderboardFilter category);
    void OnScoresChanged();
    void Reload();
    void ShowCurrentCategory(int placesClimbed);
    base::Async<> RanksAnimationRoutine(int places);
    const FilteredScoresData& Scores() const;

    base::Ref<LeaderboardManager> _leaderboards;
    base::Ref<WeeklyLeaderboardManager> _weekly;
    // OnHide puts it back to the default, so a choice lasts for one opening.
    LeaderboardFilter _currentCategory = DefaultCategory;
    // While it runs, OnScoresChanged leaves the view alone.
    base::Async<> _climb;
    bool _isOpen = false, _weeklyLeaderboardsEnded = false;
};

}  // namespace Zelk

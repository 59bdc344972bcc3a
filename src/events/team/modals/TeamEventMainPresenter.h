#pragma once

#include "events/team/leaderboard/TeamEventLeaderboardScrollView.h"
#include "events/team/modals/TeamEventModal.h"

namespace Zelk {

// What both main modals share: they wait for a board, load it again when the time is up, and have one button below,
// which goes on to a level or claims.
class TeamEventMainPresenter : public TeamEventModalPresenter {
public:
    DESCRIBED;
    void OnTeamChanged() override { Choose(TeamEventChoice::Close); }

protected:
    void OnCreate() override;
    void Clear() override;
    void OnRefresh(TeamEvent& event) final;

    virtual void ShowFrame(TeamEvent& event) = 0;  // all that needs no board
    virtual void ShowLoading() = 0;
    virtual void ShowBoard(TeamEvent& event) = 0;
    // The larger button takes room from the list.
    void ShowClaimButton(bool claims, TeamEventLeaderboardScrollView& list);

    base::Ref<engine::Button> _infoButton, _continueButton, _claimButton;

private:
    base::Async<> KeepBoardShown();
    base::Async<bool> FetchBoard();
    base::Async<bool> HasBoard();
    base::Async<> FollowScores();
    base::Async<> KeepResultShown();
    void Leave(TeamEventChoice choice);

    float _defaultPosition = 64, _claimPosition = 165;  // of the list's lower edge
    base::Async<> _loading;
};

}  // namespace Zelk

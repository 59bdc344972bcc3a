/*
 * Fills the places of a race from its view model and sets off their changes. Refresh puts the
 * places at rest with the last seen scores and hides those without a player;
 * TryStartTransitionToActualState then lets chosen places move on to the current scores, so
 * Refresh has to come first. The base view handles name, avatar, backgrounds and prize button,
 * while a derived one shows the score; the one here counts it up as text.
 */
#include "events/race/modals/RaceLeaderboardView.h"

#include "core/text/TextUtility.h"

namespace Zelk {

DESCRIBE(RacePlayerView, BASE(engine::Component), FIELD(_showRewardButton), FIELD(_nameText), FIELD(_asyncAvatar),
         FIELD(_ownPlayerBg), FIELD(_otherPlayerBg), FIELD(_friendMark), FIELD(_rewardInfoTarget),
         FIELD(_normalNicknameColor), FIELD(_friendNickNameColor));
DESCRIBE(RaceLeaderboardView, BASE(engine::Component), FIELD(_playerViews));

void RacePlayerView::OnCreate() {
    _showRewardButton->Clicked.Add(this, [this] { PrizeClicked(_index, _rewardInfoTarget->Position()); });
}

void RacePlayerView::Refresh(const RaceCompetitionViewModel& race, int index) {
    const PlayerRowViewData& row = race.PlayersList[index];
    // The click handler is added once in OnCreate, but a view can be given another index later, so
    // the handler reads this field when clicked.
    _index = index;
    _nameText->SetLiteral(row.Name);
    _nameText->color = row.IsTeamMate ? _friendNickNameColor : _normalNicknameColor;
    _asyncAvatar->Setup({row.Avatar, row.Country});
    _ownPlayerBg->SetActive(row.IsOwn);
    _otherPlayerBg->SetActive(!row.IsOwn);
    _friendMark->SetActive(row.IsTeamMate);
    _showRewardButton->Owner().SetActive(race.HasPrizeFor(index));
}

void RaceLeaderboardView::Refresh(const RaceCompetitionViewModel& race) {
    for (size_t i = 0; i < _playerViews.size(); i++) {
        _playerViews[i]->Owner().SetActive(i < race.PlayersList.size());
        if (i < race.PlayersList.size()) _playerViews[i]->Refresh(race, int(i));
    }
}

void RaceLeaderboardView::TryStartTransitionToActualState(const RaceCompetitionViewModel& race) {
    for (size_t i = 0; i < std::min(_playerViews.size(), race.PlayersList.size()); i++) {
        const PlayerRowViewData& row = race.PlayersList[i];
        // A place at the goal moves even if nothing changed: 100 before and now, with a goal of
        // 100, still starts. The same at 40 is skipped.
        if (row.CurrentScore != row.LastScore || row.CurrentScore == race.ScoreGoal)
            _playerViews[i]->StartTransitionToActualState(race, int(i));
    }
}

// A card of the rush, whose score counts up.
class DiscoRushPlayerView : public RacePlayerView {
public:
    DESCRIBED;

    void Refresh(const RaceCompetitionViewModel& race, int index) override {
        RacePlayerView::Refresh(race, index);
        // A count still running would write over the last seen score set next.
        _counting.Kill();
        ShowScore(race.PlayersList[index].LastScore);
    }
    void StartTransitionToActualState(const RaceCompetitionViewModel& race, int index) override {
        const PlayerRowViewData& row = race.PlayersList[index];
        _counting =
            engine::Tween::Value(this, row.LastScore, row.CurrentScore, 1, [this](int score) { ShowScore(score); });
    }

private:
    void ShowScore(int score) { _progressText->text = ToCurrency(score); }

    base::Ref<engine::Label> _progressText;
    engine::Tween _counting;
};
DESCRIBE(DiscoRushPlayerView, BASE(RacePlayerView), FIELD(_progressText));

}  // namespace Zelk

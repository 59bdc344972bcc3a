/*
 * Draws the rows of a team event's boards, with one view for members and one for teams over a
 * common base. OnInit unpacks the row's model and hands name, score and rank to Setup, which keeps
 * them as the goal of later counting. The list then drives the movement from outside through
 * ShowFigures, CountFrom and Throb. Members' rows also follow the nudge manager and redraw their
 * button when it reports a change.
 */
#include "events/team/leaderboard/TeamEventLeaderboardItemViews.h"

#include "core/text/TextUtility.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/team/leaderboard/TeamVsTeamNudgeManager.h"

#include <cmath>

namespace Zelk {

DESCRIBE(TeamEventLeaderboardStandardItemView, BASE(LoopScrollListItem), FIELD(_showRewardButton),
         FIELD(_ownBackground), FIELD(_rankBadge), FIELD(_nameText), FIELD(_scoreText), FIELD(_eventImage),
         FIELD(_rewardInfo));
DESCRIBE(TeamEventMemberItemView, BASE(TeamEventLeaderboardStandardItemView), FIELD(_asyncAvatar), FIELD(_boxImage),
         FIELD(_ribbonImage), FIELD(_nudgeButton), FIELD(_canBeNudgedHolder), FIELD(_canNotBeNudgedHolder));
DESCRIBE(TeamEventTeamItemView, BASE(TeamEventLeaderboardStandardItemView), FIELD(_teamLogoView));

void TeamEventLeaderboardStandardItemView::OnCreate() {
    // The handler is virtual, so this one subscription leads to the member's or the team's own
    // answer.
    _showRewardButton->Clicked.Add(this, &TeamEventLeaderboardStandardItemView::ShowRewardButtonHandler);
}

void TeamEventLeaderboardStandardItemView::Setup(const TeamEventLeaderboardRow& row, const std::string& name, int score,
                                                 int rank) {
    // A count still running from earlier would go on writing its figures over the new ones.
    StopMoving();
    _common = row.common;
    _score = score;
    _rank = rank;
    _ownBackground->SetActive(row.isOwnEntry);
    _nameText->SetLiteral(name);
    _eventImage->sprite = _common->resources->FindSprite(_common->eventUid, "teamcoop_game_event_icon");
    _rankBadge->Init(_common->prizePlaces);
    ShowFigures(score, rank);
}

// The button appears for any reward, the inline prize for a reward of exactly one kind. Fifty
// coins alone give true, coins with a booster give false. An empty reward gives false too, so a
// caller with a box has to test for that itself.
bool TeamEventLeaderboardStandardItemView::ShowSinglePrize(const RewardDict& reward) {
    _showRewardButton->Owner().SetActive(!reward.empty());
    if (!_rewardInfo) return false;
    reward.size() == 1 ? _rewardInfo->SetupReward(reward) : _rewardInfo->Clear();
    return reward.size() == 1;
}

void TeamEventLeaderboardStandardItemView::ShowFigures(int score, int rank) {
    _scoreText->text = ToCurrency(score);
    _rankBadge->SetPosition(rank);
}

// Both figures follow one share from 0 to 1 and are rounded to whole numbers. Counting from score
// 100 and rank 8 to 160 and 5 shows 130 and 7 halfway, as 6.5 is rounded up.
void TeamEventLeaderboardStandardItemView::CountFrom(int score, int rank, float duration) {
    _count.Kill();
    _count = engine::Tween::Value(this, 0.f, 1.f, duration, [this, score, rank](float share) {
        const auto between = [share](int from, int to) {
            return int(std::lround(std::lerp(double(from), double(to), double(share))));
        };
        ShowFigures(between(score, _score), between(rank, _rank));
    });
}

void TeamEventLeaderboardStandardItemView::Throb(float scale, float duration, int loops) {
    _throb.Kill(true);
    // Each throb is two halves, there and back, so the even number of loops ends at the initial
    // scale. A duration of 0.5 with 3 loops makes six halves of 0.25, or 1.5 seconds.
    _throb = engine::Tween::Scale(ScalingRoot(), scale, duration / 2).SetLoops(2 * loops, engine::Tween::Loop::Yoyo);
}

void TeamEventLeaderboardStandardItemView::StopMoving() {
    _throb.Kill(true);
    _count.Kill();
}

// --- A member ---

void TeamEventMemberItemView::OnCreate() {
    TeamEventLeaderboardStandardItemView::OnCreate();
    if (_nudgeButton) _nudgeButton->Clicked.Add(this, &TeamEventMemberItemView::NudgeButtonHandler);
}

void TeamEventMemberItemView::OnInit(int index, const std::any& model) {
    LoopScrollListItem::OnInit(index, model);
    const auto& row = std::any_cast<const TeamEventLeaderboardRow&>(model);
    // A copy is kept because the button handlers need the member long after the model has been
    // passed in. The row must hold a member, otherwise std::get throws.
    _member = std::get<TeamCoopLeaderboardEntryData>(row.entry);
    Setup(row, _member.PlayerName, _member.Score, _member.Rank);
    _asyncAvatar->Setup({_member.PlayerAvatar, _member.PlayerCountry});

    // The box is for rewards that the row cannot show inline: several kinds at once, or any reward
    // if the template has no place for it.
    const bool isInBox = !ShowSinglePrize(_member.RewardDictionary) && !_member.RewardDictionary.empty();
    _boxImage->Owner().SetActive(isInBox);
    if (isInBox) {
        _ribbonImage->sprite =
            _common->resources->FindSprite(_common->eventUid, fmt::format("ribbon_{}", _member.Rank));
        // A rank without a ribbon picture of its own hides the ribbon instead of showing an empty
        // image.
        _ribbonImage->Owner().SetActive(bool(_ribbonImage->sprite));
    }
    // RefreshNudgeView uses the button and both holders unchecked, so a template without the
    // button must stop here.
    if (!_nudgeButton) return;
    _common->nudges->Changed.Add(this, &TeamEventMemberItemView::RefreshNudgeView);
    RefreshNudgeView();
}

void TeamEventMemberItemView::ShowRewardButtonHandler() {
    _common->rewardBubble->ShowHideRewardButtonPressed(_member.RewardDictionary, _ribbonImage->Owner().Position());
}

// Whether the button is seen and whether it works are separate questions. A member nudged less
// than a day ago keeps a visible button in its inactive look.
void TeamEventMemberItemView::RefreshNudgeView() {
    const bool canBeNudged = _common->nudges->CanBeNudged(_common->eventUid, _member.PlayerId);
    _nudgeButton->Owner().SetActive(_common->nudges->ShouldShowNudge(_common->eventUid, _member));
    _canBeNudgedHolder->SetActive(canBeNudged);
    _canNotBeNudgedHolder->SetActive(!canBeNudged);
}

void TeamEventMemberItemView::NudgeButtonHandler() {
    // Asked again at the click, because time passes without a Changed event and the look of the
    // button may be out of date.
    if (_common->nudges->CanBeNudged(_common->eventUid, _member.PlayerId)) {
        _common->nudges->Nudge(_common->eventUid, _member.PlayerId);
    } else {
        _common->speechBubble->ShowSpeechBubble("ALREADY_NUDGED_SPEECHBUBBLE_TEXT", _nudgeButton->Owner());
    }
}

// --- A team ---

void TeamEventTeamItemView::OnInit(int index, const std::any& model) {
    LoopScrollListItem::OnInit(index, model);
    const auto& row = std::any_cast<const TeamEventLeaderboardRow&>(model);
    const auto& team = std::get<TeamVsTeamLeaderboardEntryData>(row.entry);
    Setup(row, team.TeamName, team.TeamScore, team.TeamRank);
    _teamLogoView->Setup(team.TeamIcon);
    // The answer is ignored, as a team's row has no box to fall back on.
    ShowSinglePrize(team.RewardDictionary);
}

void TeamEventTeamItemView::ShowRewardButtonHandler() {
    _common->speechBubble->ShowSpeechBubble("TEAMVSTEAM_REWARD_FOR_EACH_MEMBER", _showRewardButton->Owner());
}

}  // namespace Zelk

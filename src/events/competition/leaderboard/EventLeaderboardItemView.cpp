/*
 * Draws the rows of an event leaderboard: one view for players and one for the borders between
 * zones. A row's model carries the item and a shared pointer to what the whole list has in common,
 * such as the league, the number of prizes and the art. Setup takes both over first, since the
 * helpers for colours, reward and counting read them from the members. The animations run on top
 * of a finished Setup and are stopped before the view gets another player.
 */
#include "events/competition/leaderboard/EventLeaderboardItemView.h"

#include "core/text/TextUtility.h"
#include "events/competition/LeagueExtensions.h"

namespace Zelk {

DESCRIBE(EventLeaderboardColorStruct, FIELD(BgColor), FIELD(NameColor), FIELD(EdgeColor), FIELD(StripeColor));
DESCRIBE(EventLeaderboardItemSettings, FIELD(Leagues), FIELD(OwnSubmitted), FIELD(OwnUnsubmitted),
         FIELD(ReadyToSubmit));
DESCRIBE(EventLeaderboardItemView, BASE(LoopScrollListItem), FIELD(_itemSettings), FIELD(_backgroundImage),
         FIELD(_edgeImage), FIELD(_stripes), FIELD(_scoreIconImage), FIELD(_boxImage), FIELD(_ribbonImage),
         FIELD(_friendMark), FIELD(_arrowUpGo), FIELD(_arrowDownGo), FIELD(_ranksAnimationFx), FIELD(_asyncAvatar),
         FIELD(_nameText), FIELD(_scoreText), FIELD(_additionalText), FIELD(_rankBadgePosition),
         FIELD(_showHideRewardInfoButton), FIELD(_yShift), FIELD(_submittableRewardAlpha));
DESCRIBE(EventLeaderboardBorderItemView, BASE(LoopScrollListItem), FIELD(_localizedText));

void EventLeaderboardItemView::OnCreate() {
    // The ribbon's position goes along as the place for the bubble. Without a common model or a
    // listener the click does nothing.
    _showHideRewardInfoButton->Clicked.Add(this, [this] {
        if (_common && _common->RewardButtonPressed)
            _common->RewardButtonPressed(_item.RewardDictionary, _ribbonImage->Owner().Position());
    });
}

void EventLeaderboardItemView::OnDisable() {
    StopMoving();
    if (_asyncAvatar) _asyncAvatar->ManualStop();
}

// Running counts write into the score and rank, so they have to end before the view is hidden or
// given to another row.
void EventLeaderboardItemView::StopMoving() {
    _throb.Kill(true);
    _scoreTween.Kill();
    _rankTween.Kill();
    SetPlayRankProgressFx(false);
}

void EventLeaderboardItemView::OnInit(int index, const std::any& model) {
    LoopScrollListItem::OnInit(index, model);
    const auto& row = std::any_cast<const EventLeaderboardRow&>(model);
    // The variant must hold a player here: std::get throws for a border or for dots, just as the
    // cast above throws for another model type.
    Setup(std::get<PlayerEventLeaderboardItem>(row.Item), row.Common);
}

void EventLeaderboardItemView::Setup(const PlayerEventLeaderboardItem& item,
                                     std::shared_ptr<const EventLeaderboardCommonViewData> common) {
    StopMoving();
    _item = item;
    _common = std::move(common);
    const EventLeaderboardViewModel& event = _common->Event;
    const bool isRun = item.Type == PlayerItemType::OwnUnsubmitted;

    _asyncAvatar->Setup({item.AvatarUrl, item.Country});
    _nameText->SetLiteral(item.Name);
    _rankBadgePosition->Init(event.PrizeCount);
    // A row without a place hides the badge, so that -1 is never passed on as a rank.
    item.Place == item.NoPlace ? _rankBadgePosition->HideAll() : _rankBadgePosition->SetPosition(item.Place);
    _scoreIconImage->sprite = event.Art.Sprite("score_icon_outline");
    SetScore(item.Score);

    // Where scores are submitted by themselves there is only one own row, which needs no explanation.
    const bool isExplained = isRun || (!event.IsEnded && !event.SubmitsByItself);
    // The unsubmitted row keeps its line even after the end, while the submitted one loses it
    // then, or when scores are submitted by themselves. For other people GetAdditionalText is
    // empty anyway.
    ShowAdditionalText(isExplained ? GetAdditionalText(item.Type) : "");
    if (item.IsOwn()) {
        ApplyColors(isRun ? _itemSettings.OwnUnsubmitted : _itemSettings.OwnSubmitted);
    } else {
        // Throws if the settings hold fewer colours than the league's number asks for.
        ApplyColors(_itemSettings.Leagues.at(size_t(event.League)));
    }
    ShowReward(1);
    if (_stripes) _stripes->Owner().SetActive(isRun);
    if (_friendMark) _friendMark->SetActive(item.Type == PlayerItemType::Friend);
    if (_arrowUpGo) _arrowUpGo->SetActive(item.ChangeAttribute == PlayerItemChangeAttribute::Up);
    if (_arrowDownGo) _arrowDownGo->SetActive(item.ChangeAttribute == PlayerItemChangeAttribute::Down);
    // Comes last because it replaces the colours, the reward's alpha, the extra line and perhaps
    // the score that were set above.
    if (isRun && _common->IsReadyToSubmit) ChangeToReadyToSubmitState();
}

void EventLeaderboardItemView::ChangeToReadyToSubmitState() {
    ApplyColors(_itemSettings.ReadyToSubmit);
    ShowReward(_submittableRewardAlpha);
    ShowAdditionalText("READY_TO_SUBMIT_LOC");
    // Without an override the number from Setup stays.
    if (_item.ScoreOverride) _scoreText->SetLiteral(*_item.ScoreOverride);
}

void EventLeaderboardItemView::ApplyColors(const EventLeaderboardColorStruct& colors) {
    _backgroundImage->color = colors.BgColor;
    _nameText->color = colors.NameColor;
    _edgeImage->color = colors.EdgeColor;
    if (_stripes) _stripes->color = colors.StripeColor;
    // The extra line has no colour of its own and follows the name.
    if (_additionalText) _additionalText->GetComponent<engine::Label>()->color = colors.NameColor;
}

void EventLeaderboardItemView::ShowAdditionalText(const std::string& textId) {
    if (!_additionalText) return;
    _additionalText->Owner().SetActive(!textId.empty());
    if (!textId.empty()) _additionalText->SetTextId(textId);
    engine::RectTransform& name = *_nameText->Owner().Rect();
    // Only the height changes: the name sits at 0 when alone and moves by the shift when a line
    // stands below it. The x from the layout is kept.
    name.SetAnchoredPosition({name.AnchoredPosition().x, textId.empty() ? 0 : _yShift});
}

const char* EventLeaderboardItemView::PlaceToRibbonSpriteName(int place) {
    constexpr std::array names{"ribbon_1st", "ribbon_2nd", "ribbon_3rd", "ribbon_normal"};
    // Places from 4 on share the last ribbon: 2 gives index 1, while 4 and 50 both give 3.
    // Anything below 1 is raised to 1 and gets the first ribbon, so callers check the place
    // beforehand.
    return names[size_t(std::clamp(place, 1, int(names.size())) - 1)];
}

void EventLeaderboardItemView::ShowReward(float alpha) {
    const EventLeaderboardViewModel& event = _common->Event;
    // With three prizes, places 1 to 3 have a box and place 4 has none. NoPlace is -1 and fails
    // the first test.
    const bool isRewarded = _item.Place >= 1 && _item.Place <= event.PrizeCount;
    _showHideRewardInfoButton->Owner().SetActive(isRewarded);
    if (!isRewarded) return;
    _boxImage->sprite = event.Art.Sprite(ToBoxSpriteName(event.League));
    _ribbonImage->sprite = event.Art.Sprite(PlaceToRibbonSpriteName(_item.Place));
    _boxImage->color.a = _ribbonImage->color.a = alpha;
}

void EventLeaderboardItemView::SetScore(int score) { _scoreText->text = ToCurrency(score); }

void EventLeaderboardItemView::CountScoreFrom(int score, float duration) {
    _scoreTween.Kill();
    // A negative start is raised to 0, so counting from -1 to a score of 40 runs from 0 to 40.
    // Each step goes through the virtual SetScore, so a derived row can show it in its own way.
    _scoreTween =
        engine::Tween::Value(this, std::max(0, score), _item.Score, duration, [this](int shown) { SetScore(shown); });
}

void EventLeaderboardItemView::CountRankFrom(int rank, float duration) {
    _rankTween.Kill();
    _rankTween = engine::Tween::Value(this, rank, _item.Place, duration, [this](int shown) { SetRank(shown); });
}

void EventLeaderboardItemView::Throb(float scale, float duration, int loops) {
    _throb.Kill(true);
    // One throb is a way out and a way back, hence half the duration and twice the loops: 0.4
    // seconds and 3 loops make six legs of 0.2 seconds. The even number of legs brings the scale
    // back to where it began.
    _throb = engine::Tween::Scale(ScalingRoot(), scale, duration / 2).SetLoops(2 * loops, engine::Tween::Loop::Yoyo);
}

void EventLeaderboardItemView::SetPlayRankProgressFx(bool active) {
    if (_ranksAnimationFx) _ranksAnimationFx->SetActive(active);
}

void EventLeaderboardBorderItemView::OnInit(int index, const std::any& model) {
    LoopScrollListItem::OnInit(index, model);
    const auto& [item, common] = std::any_cast<const EventLeaderboardRow&>(model);
    const EventLeaderboardViewModel& event = common->Event;
    const auto show = [this](const char* textId, const ZoneBorderItem& border) {
        // The size of the zone goes in as the argument of the text.
        _localizedText->SetTextId(textId, {int64_t(border.NumberOfPlayers)});
    };
    constexpr const char* achieved = "EVENT_ENDED_PROMOTION_LOC";
    if (const auto* top = std::get_if<FireLeagueTopBorderItem>(&item)) {
        show(event.IsEnded ? achieved : "N_PLACE_TO_BEAT_FIRE_LOC", *top);
    } else if (const auto* promotion = std::get_if<PromotionZoneBorderItem>(&item)) {
        // After the end, the text of success appears here only if the player is in the promotion
        // zone. The top border above shows it to everybody.
        show(event.IsEnded && event.AmIinPromotionZone ? achieved : "N_PLACE_TO_PROMOTE_LOC", *promotion);
    } else if (const auto* demotion = std::get_if<DemotionZoneBorderItem>(&item)) {
        // Once the event has ended this border keeps its row but loses its text.
        event.IsEnded ? _localizedText->ClearText() : show("N_PLACE_TO_DEMOTE_LOC", *demotion);
    }
}

}  // namespace Zelk

#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "events/competition/leaderboard/EventLeaderboardViewModel.h"
#include "hud/widgets/RankBadgePosition.h"
#include "ui/images/AsyncAvatar.h"
#include "ui/widgets/lists/LoopScrollListItem.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// What all rows of one list share.
struct EventLeaderboardCommonViewData {
    EventLeaderboardViewModel Event;
    base::Delegate<const RewardDict&, engine::Vec3> RewardButtonPressed = {};  // with the place for a bubble
    bool IsReadyToSubmit = false;  // the run would improve the player's standing
};

// The model of a row in a LoopScroll.
struct EventLeaderboardRow {
    EventLeaderboardItem Item;
    std::shared_ptr<const EventLeaderboardCommonViewData> Common;
};

struct EventLeaderboardColorStruct {
    DESCRIBED;
    engine::Color BgColor, NameColor, EdgeColor, StripeColor;
};

// The colours of a player's row.
struct EventLeaderboardItemSettings {
    DESCRIBED;
    std::vector<EventLeaderboardColorStruct> Leagues;  // for other people, by the league
    EventLeaderboardColorStruct OwnSubmitted, OwnUnsubmitted, ReadyToSubmit;
};

// One player: place, picture, name, prize box and score.
class EventLeaderboardItemView : public LoopScrollListItem {
public:
    DESCRIBED;
    void OnInit(int index, const std::any& model) override;
    void Setup(const PlayerEventLeaderboardItem& item, std::shared_ptr<const EventLeaderboardCommonViewData> common);
    static const char* PlaceToRibbonSpriteName(int place);

    virtual void SetScore(int score);
    void SetRank(int rank) { _rankBadgePosition->SetPosition(rank); }
    // Both count from there to what the row has.
    void CountScoreFrom(int score, float duration);
    void CountRankFrom(int rank, float duration);
    void Throb(float scale, float duration, int loops);
    void SetPlayRankProgressFx(bool active);
    void ChangeToReadyToSubmitState();

protected:
    void OnCreate() override;
    void OnDisable() override;

private:
    void ApplyColors(const EventLeaderboardColorStruct& colors);
    void ShowAdditionalText(const std::string& textId);
    void ShowReward(float alpha);
    void StopMoving();

    EventLeaderboardItemSettings _itemSettings;
    base::Ref<engine::Image> _backgroundImage, _edgeImage, _stripes, _scoreIconImage, _boxImage, _ribbonImage;
    base::Ref<engine::SceneObject> _friendMark, _arrowUpGo, _arrowDownGo, _ranksAnimationFx;
    base::Ref<AsyncAvatar> _asyncAvatar;
    base::Ref<engine::Label> _nameText, _scoreText;
    base::Ref<LocalizedText> _additionalText;
    base::Ref<RankBadgePosition> _rankBadgePosition;
    base::Ref<engine::Button> _showHideRewardInfoButton;
    float _yShift = 15;  // of the name, when a line stands below it
    float _submittableRewardAlpha = 0.5f;

    PlayerEventLeaderboardItem _item;
    std::shared_ptr<const EventLeaderboardCommonViewData> _common;
    engine::Tween _throb, _scoreTween, _rankTween;
};

// The line between two zones, which says how many players rise or fall.
class EventLeaderboardBorderItemView : public LoopScrollListItem {
public:
    DESCRIBED;
    void OnInit(int index, const std::any& model) override;

private:
    base::Ref<LocalizedText> _localizedText;
};

}  // namespace Zelk

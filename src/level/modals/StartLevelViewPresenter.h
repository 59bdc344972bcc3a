#pragma once

#include "level/hud/BoostButton.h"
#include "level/panels/GoalItemWithStatusComponent.h"
#include "level/panels/StartLevelModalTierView.h"
#include "player/Location.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

// The window before a level, and between two tries: what it asks for and brings, and what may be taken along.
class StartLevelViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    struct LevelData {
        std::string Name, Difficulty;  // the second is empty for an ordinary level
        Stage PaletteStage = Stage::Good;
        bool IsRetry = false;
        std::vector<ItemListPanelViewData> Rewards;
        int RewardPercent = 0;                       // what a hard level pays more
        std::optional<ItemListPanelViewData> Token;  // its star or medal
    };
    void SetupLevelData(const LevelData& level);
    void SetupGoals(const std::vector<GoalViewData>& goals, bool isRetry);
    void SetupBoosters(const std::vector<BoosterViewData>& boosters);
    // The guide advises that one; none for an empty uid.
    void HighlightBooster(const std::string& boosterUid);
    void ExplainLock(const std::string& boosterUid, const std::string& text);
    BoostButton* ButtonOf(const std::string& boosterUid) const;
    void ShowVideoButton(bool isShown) { _video->Owner().SetActive(isShown); }

    // Where other features put their things.
    engine::SceneObject& EventPanel() const { return *_eventPanel; }
    engine::SceneObject& OtherRewards() const { return *_otherRewards; }
    engine::SceneObject& Badges() const { return *_badges; }
    void MakeRoom(bool hasEventPanel, bool hasOtherRewards);

    base::Event<> PlayButtonClicked, BoosterAdButtonClicked;
    base::Event<const BoosterViewData&> BoosterClicked;

protected:
    void OnCreate() override;

private:
    base::Ref<engine::Label> _title, _difficulty, _playText, _message, _boostersTitle, _rewardsTitle;
    base::Ref<engine::SceneObject> _panel, _guide, _eventPanel, _otherRewards, _badges;
    float _heightWithBoosters = 1080, _heightWithout = 800;
    base::Ref<engine::SceneObject> _goals, _boosters, _boostersPart;
    base::Ref<GoalResourceItem> _goalTemplate;
    base::Ref<GoalItemWithStatusComponent> _retryGoalTemplate;
    base::Ref<StartLevelModalTierView> _rewards;
    base::Ref<BoostButton> _boosterTemplate;
    base::Ref<GenericSpeechBubble> _lockedStateSpeechBubble;
    base::Ref<engine::Button> _play, _video;
    std::vector<base::Ref<BoostButton>> _boosterButtons;
};

}  // namespace Zelk

#pragma once

#include "events/competition/leaderboard/EventLeaderboardViewPresenter.h"

namespace Zelk {

class UIRewardComponent;

// A leaderboard without leagues, under the event's own picture. After the end that shows the place and its prize.
class SideMapLeaderboardViewPresenter : public EventLeaderboardViewPresenter {
public:
    DESCRIBED;

protected:
    void OnContextInitialized(IContext& context) override;
    void RefreshHeader() override;
    const char* WonFinalTextLoc() const override { return "GE_NEW_POPUP_CITY_WON"; }
    const char* LostFinalTextLoc() const override { return _lostText.c_str(); }

private:
    void ShowResult();
    void ShowCurrentReward();

    base::Ref<engine::Image> _bgImage, _rewardImage;
    base::Ref<engine::Label> _subtitleText;
    base::Ref<GameEventReplaceableGo> _figure;
    base::Ref<engine::Button> _rewardBoxButton;
    std::vector<base::Ref<LocalizedText>> _rankTexts;
    base::Ref<engine::SceneObject> _wonHolder, _loseHolder;
    base::Ref<UIRewardComponent> _rewardComponent;
    std::string _lostText = "GE_NEW_POPUP_CITY_FAILURE";
};

}  // namespace Zelk

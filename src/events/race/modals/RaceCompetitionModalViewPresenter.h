#pragma once

#include "events/core/views/EventPictureRenderer.h"
#include "events/race/modals/RaceLeaderboardView.h"
#include "hud/widgets/InfoBubble.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/widgets/clocks/ClockCountdownText.h"

namespace Zelk {

class RaceEvent;

// The standings of any kind of race. What only some kinds have is simply missing in the views of the others.
class RaceCompetitionModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<> InfoButtonEvent, ClaimButtonEvent, ContinueButtonEvent, StartAgainButtonEvent, TimerExpired;

    void RefreshRemoteDataIndependent(const RaceEvent& race);
    void RefreshRemoteDataDependent(const RaceEvent& race, const RaceCompetitionViewModel& standings);
    void StartTransitionToActualState(const RaceCompetitionViewModel& standings);
    void ShowResult(const RaceEvent& race);  // the main text, the banner and the one button
    void SetLoadingStateActive(bool isLoading);

protected:
    void OnContextInitialized(IContext& context) override;
    void OnHide() override { HideBubbles(); }

private:
    void ShowReward(int placeIndex, engine::Vec3 position);
    void ShowStageInfo();
    void HideBubbles();

    base::Ref<engine::Label> _raceEventNameText, _mainText;
    base::Ref<ClockCountdownText> _clockCountdownText;
    base::Ref<engine::SceneObject> _loadingState, _loadedState;
    base::Ref<RaceLeaderboardView> _leaderboardView;
    base::Ref<EventPictureRenderer> _eventPictureRenderer;
    std::string _pictureName;
    base::Ref<engine::Button> _infoButton, _continueButton, _claimButton, _hideSpeechBubbleButton;
    base::Ref<InfoBubble> _rewardInfo;

    // --- Races to a goal ---
    base::Ref<engine::Button> _startAgainButton;
    base::Ref<engine::SceneObject> _flagGo;
    // --- Races with stages ---
    base::Ref<engine::Button> _stageInfoButton;
    base::Ref<engine::Label> _stageNumber;
    base::Ref<InfoBubble> _stageInfo;
    base::Ref<engine::SceneObject> _stageInfoTarget;
    // --- The rush ---
    base::Ref<engine::SceneObject> _regularBannerHolder, _winBannerHolder, _looseBannerHolder;
    std::vector<base::Ref<LocalizedText>> _rankNumberText;

    base::Ref<IContext> _services;
    std::string _raceUid;
};

}  // namespace Zelk

#pragma once

#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "hud/widgets/RewardItem.h"
#include "level/hud/AnimatableNumberText.h"
#include "player/Location.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// The level is won: its star, what it has brought, and on.
class LevelSuccessViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    struct Result {
        std::string Title, Difficulty;  // the second is empty for an ordinary level
        Stage PaletteStage = Stage::Good;
        bool HasStar = true;  // it was won for the first time
        int Score = 0;
        std::vector<ItemListPanelViewData> Rewards;
        std::string LocationName, LocationFlag;        // the second names a sprite, which need not exist
        std::string NextText, NextSprite;              // the sprite is that of a score on the button
        std::string AdText;                            // empty: no video is offered
        engine::Asset<engine::Template> ErrandFigure;  // instead of the guide
        bool CanDecline = false;
    };
    // Other features fill these two first. Ranks that are there take the place of star and score after a while.
    engine::SceneObject& Ranks() const { return *_ranks; }
    engine::SceneObject& Badges() const { return *_badges; }
    void Setup(const Result& result);
    void SetupButtons(const Result& result);  // alone, when the video is no longer offered
    bool WasReplayRequested = false;          // the level had been won before

    base::Event<> OnExitButtonClicked, OnAdClicked, OnNoThanksClicked;

protected:
    void OnCreate() override;

private:
    void Celebrate(const Result& result);

    base::Ref<engine::Label> _title, _subtitle, _locationName, _nextText, _adText;
    base::Ref<AnimatableNumberText> _score;
    base::Ref<engine::SceneObject> _rewards, _joy, _triumph, _ranks, _badges, _guide, _figure, _buttons;
    base::Ref<engine::Image> _star, _locationFlag, _nextIcon;
    base::Ref<RewardItem> _rewardTemplate;
    base::Ref<engine::Button> _next, _skip;  // the second lies over everything until the first is there
    base::Ref<engine::Button> _ad, _noThanks;
    engine::Tween _celebration;
};

}  // namespace Zelk

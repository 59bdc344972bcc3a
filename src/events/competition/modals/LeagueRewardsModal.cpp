// Two small windows beside a competition's main ones: what the leagues pay, and the rules.
#include "events/competition/LeagueExtensions.h"
#include "events/competition/modals/CompetitionModalController.h"
#include "events/competition/modals/CompetitionModals.h"
#include "events/competition/modals/CompetitionPalette.h"
#include "events/competition/modals/LeagueTopRewardItem.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/amounts/UIRewardComponent.h"

namespace Zelk {

// Shows what first place pays in each of the three leagues and, below, the physical prizes of the
// Fire league's top places. The panel's height depends on whether there are any of these.
class CompetitionEventLeagueRewardsViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void Setup(const CompetitionRewardsContainer& prizes, const CompetitionArt& art);

private:
    std::vector<base::Ref<engine::Image>> _leagueIcons;  // Silver, Golden, Fire
    // In the same order as the icons, for both lists are indexed by the league's number.
    std::vector<base::Ref<UIRewardComponent>> _leagueTopRewards;
    std::vector<base::Ref<LeagueTopRewardItem>> _top3Places;
    base::Ref<engine::SceneObject> _topPlacesHolder;
    base::Ref<engine::RectTransform> _panel;
    // Heights of the panel, set in the layout; its width is never changed here.
    float _heightWithTopPlaces = 0, _heightWithout = 0;
};
DESCRIBE(CompetitionEventLeagueRewardsViewPresenter, BASE(ModalsViewPresenter), FIELD(_leagueIcons),
         FIELD(_leagueTopRewards), FIELD(_top3Places), FIELD(_topPlacesHolder), FIELD(_panel),
         FIELD(_heightWithTopPlaces), FIELD(_heightWithout));

void CompetitionEventLeagueRewardsViewPresenter::Setup(const CompetitionRewardsContainer& prizes,
                                                       const CompetitionArt& art) {
    // The palette component has to sit on the same object as this presenter.
    GetComponent<CompetitionPalette>()->Apply(art);
    for (const League league : {League::Silver, League::Golden, League::Fire}) {
        const RewardDict reward = prizes.GetRewardForPlace(league, 0);
        // Both lists need an entry for all three leagues, since at() throws on a shorter one.
        _leagueIcons.at(size_t(league))->sprite = art.Sprite(ToBadgeSpriteName(league));
        // Fire's physical prizes are left out of this row because the top places below show them.
        _leagueTopRewards.at(size_t(league))
            ->SetupReward(league == League::Fire ? WithoutPhysicalPrizes(reward) : reward);
    }
    bool hasTopPlaces = false;
    // The |= makes every item run its Setup even after one has found a prize; a short-circuiting
    // || would leave the later ones unfilled. The prize table counts from 0 and the items from 1,
    // so index 0 is asked for and shown as place 1.
    for (int place = 0; place < std::ssize(_top3Places); place++)
        hasTopPlaces |= _top3Places[size_t(place)]->Setup(art, place + 1, prizes.GetEndReward(League::Fire, place));
    _topPlacesHolder->SetActive(hasTopPlaces);
    _panel->SetSize({_panel->Size().x, hasTopPlaces ? _heightWithTopPlaces : _heightWithout});
}

class CompetitionEventLeagueRewardsModalController
    : public CompetitionModalController<CompetitionEventLeagueRewardsViewPresenter> {
protected:
    void PlayOpeningSound() override { AudioProxy::PlaySound("OpenWallet"); }
    void OnShow() override {
        ModalsController::OnShow();
        // The prizes are read from the live event. If the uid no longer finds one, the view stays
        // unfilled and the window closes in a posted step, not in the middle of its opening.
        Event() ? View().Setup(Event()->Prizes(), Art()) : HideSoon();
    }
};
MODAL(LeagueRewards, CompetitionEventLeagueRewardsModalController);

base::Async<ModalEnd> ShowLeagueRewards(IContext& context, std::string eventUid) {
    // The uid has to be set before OnShow looks the event up.
    return context.Resolve<IModalsBuilder>()->Open<CompetitionEventLeagueRewardsModalController>(
        [eventUid](auto& modal) { modal.SetEventUid(eventUid); });
}

// Explains the scoring with the event's own pictures. Both presenters in this file take their
// colours from a CompetitionPalette beside them.
class CompetitionEventRulesViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void Setup(const CompetitionGameEvent& event, const CompetitionArt& art) {
        GetComponent<CompetitionPalette>()->Apply(art);
        _scoreIcon->sprite = art.Sprite("score_icon_outline");
        _background->sprite = art.Sprite("mainbackground");
        // The composition is shown for Silver whatever the player's league, so it looks the same
        // to everyone.
        art.Show(*_composition, "animated_composition", League::Silver);
        // With automatic submitting the rule speaks of the total, otherwise of a single run.
        _submitting->SetTextId(event.ShouldAutoSubmit() ? "COMPETITION_RULE_TOTAL" : "COMPETITION_RULE_RUN");
    }

protected:
    void OnCreate() override {
        ModalsViewPresenter::OnCreate();
        // A tap on the backdrop takes the same way out as the close button.
        _backgroundCloseButton->Clicked.Add(this, &CompetitionEventRulesViewPresenter::HideFromCloseButton);
    }
    void OnHide() override {
        // Empties the holder that Setup filled, before the base class goes on with hiding.
        _composition->Clear();
        ModalsViewPresenter::OnHide();
    }

private:
    base::Ref<engine::Button> _backgroundCloseButton;
    base::Ref<engine::Image> _scoreIcon, _background;
    base::Ref<GameEventReplaceableGo> _composition;
    base::Ref<LocalizedText> _submitting;
};
DESCRIBE(CompetitionEventRulesViewPresenter, BASE(ModalsViewPresenter), FIELD(_backgroundCloseButton),
         FIELD(_scoreIcon), FIELD(_background), FIELD(_composition), FIELD(_submitting));

class CompetitionEventRulesModalController : public CompetitionModalController<CompetitionEventRulesViewPresenter> {
protected:
    void OnShow() override {
        ModalsController::OnShow();
        // As with the league rewards, an event that is gone closes the window instead of filling
        // it.
        Event() ? View().Setup(*Event(), Art()) : HideSoon();
    }
};
MODAL(CompetitionEventRules, CompetitionEventRulesModalController);

base::Async<ModalEnd> ShowCompetitionRules(IContext& context, std::string eventUid) {
    return context.Resolve<IModalsBuilder>()->Open<CompetitionEventRulesModalController>(
        [eventUid](auto& modal) { modal.SetEventUid(eventUid); });
}

}  // namespace Zelk

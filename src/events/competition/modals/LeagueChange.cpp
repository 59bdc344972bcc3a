/*
 * Turns the end of a competition period into a LeagueChange value and shows that value in a
 * window. LeagueChange::Of reads the event once; ShowLeagueChange then hands a copy to the
 * controller, which keeps it and passes it to the view in OnShow, with art looked up by the
 * event's uid. The view picks its badge, texts and the host's animation from the change's type and
 * from ShownLeague, so it needs no live event for them.
 */
#include "events/competition/modals/LeagueChange.h"

#include "engine/motion/Skeleton.h"
#include "engine/ui/Image.h"
#include "events/competition/LeagueExtensions.h"
#include "events/competition/modals/CompetitionModalController.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The order of the tests is the precedence: a player in the restart zone gets Restart even if the
// promotion test would also hold. Side maps return early with None, but with uid, league and place
// already filled in.
LeagueChange LeagueChange::Of(const CompetitionGameEvent& event) {
    LeagueChange change{event.Uid(), LeagueChangeMessageType::None, event.CachedLeague(),
                        event.EventLeaderboard().GetOwnSubmittedPlace()};
    if (event.SpecialType() == SpecialCompetitionEventType::SideMap) return change;
    if (event.MeInRestartZone()) {
        change.type = LeagueChangeMessageType::Restart;
    } else if (event.MeInPromotionZone()) {
        change.type = LeagueChangeMessageType::Promotion;
    } else if (event.MeInDemotionZone()) {
        change.type = LeagueChangeMessageType::Demotion;
    }
    return change;
}

// The league whose badge and header the window shows. With the leagues in the order Silver,
// Golden, Fire, a promotion from Golden shows Fire and a demotion from Golden shows Silver.
// Restart shows Fire, the league just won, and not the Silver one in which the player begins
// again.
League LeagueChange::ShownLeague() const {
    if (type == LeagueChangeMessageType::Promotion) return GetNextLeague(playedLeague);
    return type == LeagueChangeMessageType::Demotion ? GetPreviousLeague(playedLeague) : League::Fire;
}

// Beside the animator of the window's contents, whose clip calls it.
class LeagueChangeSounds : public engine::Component {
public:
    DESCRIBED;
    void PlayShieldSound() { AudioProxy::PlaySound("QuestHud_Settle"); }
    void PlaySpeechbubbleSound() { AudioProxy::PlaySound("SpeechBubbleWithCharacterShow"); }
};
// The clip reaches the two methods through this registration, so their names must stay in step
// with the clip.
DESCRIBE(LeagueChangeSounds, BASE(engine::Component), METHOD(PlayShieldSound), METHOD(PlaySpeechbubbleSound));

// The new league's badge, and what the event's host has to say to it.
class CompetitionEventPromotionDemotionViewPresenter : public ModalsWithIntroAnimViewPresenter {
public:
    DESCRIBED;
    void Setup(const LeagueChange& change, const CompetitionArt& art);

protected:
    // Takes away the figure that ShowCharacter has put there.
    void OnHide() override { _characterHolder->Clear(); }

private:
    void ShowCharacter(const LeagueChange& change, const CompetitionArt& art);

    base::Ref<LocalizedText> _leagueText, _titleText, _subTitleText, _messageText, _characterNameText;
    base::Ref<engine::Image> _headerImage, _shieldIcon;
    // Exactly one of the two is active after Setup; Restart uses the promotion one.
    base::Ref<engine::SceneObject> _promotionState, _demotionState;
    base::Ref<GameEventReplaceableGo> _characterHolder;
};
DESCRIBE(CompetitionEventPromotionDemotionViewPresenter, BASE(ModalsWithIntroAnimViewPresenter), FIELD(_leagueText),
         FIELD(_titleText), FIELD(_subTitleText), FIELD(_messageText), FIELD(_characterNameText), FIELD(_headerImage),
         FIELD(_shieldIcon), FIELD(_promotionState), FIELD(_demotionState), FIELD(_characterHolder));

void CompetitionEventPromotionDemotionViewPresenter::Setup(const LeagueChange& change, const CompetitionArt& art) {
    const League league = change.ShownLeague();
    const bool isDemoted = change.type == LeagueChangeMessageType::Demotion;
    _leagueText->SetTextId(ToNameLoc(league));
    _shieldIcon->sprite = art.Sprite(ToBadgeSpriteName(league));
    _headerImage->sprite = art.Sprite(ToHeaderSpriteName(league));
    _promotionState->SetActive(!isDemoted);
    _demotionState->SetActive(isDemoted);

    // Sets the three texts together, so that no branch can leave one of them over from an earlier
    // change.
    const auto say = [this](const char* title, const char* subtitle, const char* message) {
        _titleText->SetTextId(title);
        _subTitleText->SetTextId(subtitle);
        _messageText->SetTextId(message);
    };
    if (isDemoted) {
        say("GE_DEMOTED_MODAL_TITLE", "GE_DEMOTED_MODAL_SUBTITLE", "GE_DEMOTED_MODAL_MESSAGE");
    } else if (change.type == LeagueChangeMessageType::Restart) {
        // Only the winner reads the first message; others who restart get one of their own.
        say("GE_RESTART_MODAL_TITLE", "GE_RESTART_MODAL_SUBTITLE",
            change.place == 1 ? "GE_RESTARTED_MODAL_MESSAGE" : "GE_RESTARTED_MODAL_MESSAGE_OTHERS");
    } else {
        say("GE_PROMOTED_MODAL_TITLE", "GE_PROMOTED_MODAL_SUBTITLE", "GE_PROMOTED_MODAL_MESSAGE");
    }
    ShowCharacter(change, art);
}

void CompetitionEventPromotionDemotionViewPresenter::ShowCharacter(const LeagueChange& change,
                                                                   const CompetitionArt& art) {
    const auto settings = art.Settings();
    // Without a name the whole label is hidden, so that it can't show a placeholder or the last
    // host's name.
    const bool isNamed = settings && !settings->MainCharacterNameLocalizationUid.empty();
    _characterNameText->Owner().SetActive(isNamed);
    if (isNamed) _characterNameText->SetTextId(settings->MainCharacterNameLocalizationUid);

    engine::SceneObject* character = art.Show(*_characterHolder, "success", change.ShownLeague());
    auto* figure = character ? character->GetComponentInChildren<engine::Skeleton>(true) : nullptr;
    // A host without a skeleton, or an event without settings, is still shown, just without a
    // chosen animation.
    if (!figure || !settings) return;
    const bool isDemoted = change.type == LeagueChangeMessageType::Demotion;
    figure->Set(isDemoted ? settings->DemotionAnimationName : settings->PromotionAnimationName);
}

class CompetitionEventPromotionDemotionModalController
    : public CompetitionModalController<CompetitionEventPromotionDemotionViewPresenter> {
public:
    // Must run before OnShow, which reads both: the uid leads Art to the event's pictures, and the
    // change holds the rest.
    void Setup(const LeagueChange& change) {
        SetEventUid(change.eventUid);
        _change = change;
    }

protected:
    // There is no check for a missing event here, since the copied change is enough to fill the
    // window.
    void OnShow() override {
        ModalsController::OnShow();
        View().Setup(_change, Art());
    }

private:
    LeagueChange _change;
};
MODAL(CompetitionPromotionDemotion, CompetitionEventPromotionDemotionModalController);

base::Async<ModalEnd> ShowLeagueChange(IContext& context, LeagueChange change, ModalOptions options) {
    // The change is captured by value, so the setup doesn't depend on this function's parameter
    // still being alive.
    return context.Resolve<IModalsBuilder>()->Open<CompetitionEventPromotionDemotionModalController>(
        [change](auto& modal) { modal.Setup(change); }, std::move(options));
}

}  // namespace Zelk

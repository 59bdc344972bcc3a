/*
 * Draws one slot of the events page and passes its three kinds of tap on as events, without
 * knowing which event it stands for. ShowEmptySlot comes first and gives the frame, the title and
 * the speech bubble; ShowStamp then replaces the frame with the picture, stars and buttons.
 */
#include "meta/passport/stamps/PassportGameEventStampView.h"

#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(PassportGameEventStampView, BASE(engine::Component), FIELD(_emptySlot), FIELD(_stamp), FIELD(_lockedCover),
         FIELD(_titleText), FIELD(_competitionEventRankText), FIELD(_background), FIELD(_mainImage),
         FIELD(_stampButton), FIELD(_completionEventPoiButton), FIELD(_competitionEventRankButton),
         FIELD(_masteryStarObjects), FIELD(_masteryBackgroundColor), FIELD(_anim), METHOD(PlayStarSpinAndSettleSound));

void PassportGameEventStampView::OnCreate() {
    _stampButton->Clicked.Add(this, [this] { StampClicked(); });
    _completionEventPoiButton->Clicked.Add(this, [this] { PoiClicked(); });
    _competitionEventRankButton->Clicked.Add(this, [this] { RankClicked(); });
}

void PassportGameEventStampView::ShowEmptySlot(const std::string& title, GenericSpeechBubble& speechBubble) {
    _titleText->text = title;
    _emptySlot->SetActive(true);
    _stamp->SetActive(false);
    // Each trigger found gets the page's shared bubble here, so ShowStamp only has to set the text
    // of the locked cover's.
    for (auto* trigger : GetComponentsInChildren<SpeechBubbleTriggerButton>(true)) trigger->Target = &speechBubble;
}

void PassportGameEventStampView::ShowStamp(engine::Asset<engine::Sprite> picture, const PassportEvent& event,
                                           PassportEventMasteryState mastery, bool leadsOn) {
    _emptySlot->SetActive(false);
    _stamp->SetActive(true);
    _mainImage->sprite = std::move(picture);
    _stampButton->interactable = mastery.Stars > 0;
    _lockedCover->SetActive(mastery.Stars == 0);
    const bool isOpen = event.OpensAfter.empty();
    _lockedCover->GetComponent<SpeechBubbleTriggerButton>()->SetText(
        isOpen ? "PASSPORT_STAMP_LOCKED_HINT" : "LOCKTYPE_MATCH3LEVEL", event.OpensAfter);
    // More stars than colours use the last one: with three colours, 2 and 3 stars look alike. The
    // list must hold at least one colour.
    _background->color = _masteryBackgroundColor[std::min(size_t(mastery.Stars), _masteryBackgroundColor.size() - 1)];
    for (int i = 0; i < std::ssize(_masteryStarObjects); i++) _masteryStarObjects[i]->SetActive(i < mastery.Stars);

    const auto& competition = event.AsCompetition;
    const int place = competition ? competition->TopPlaceInFireLeague : 0;
    // Places 1 to 10 are written out; 11, or 0 for no place or no competition, gives "?".
    _competitionEventRankText->text = place >= 1 && place <= MAX_RANK_TO_DISPLAY ? std::to_string(place) : "?";
    // At most one of the two buttons shows, and a competition that isn't launched has neither.
    _competitionEventRankButton->Owner().SetActive(leadsOn && competition && competition->IsLaunched);
    _completionEventPoiButton->Owner().SetActive(leadsOn && !competition);
    _anim->Play(mastery.IsJustUnlocked ? fmt::format("Star{}Arrives", mastery.Stars) : "Idle");
}

void PassportGameEventStampView::PlayStarSpinAndSettleSound() { AudioProxy::PlaySound("Quests_CardSpin"); }

}  // namespace Zelk

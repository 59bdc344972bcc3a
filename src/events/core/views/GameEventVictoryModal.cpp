/*
 * Shows the victory picture of one event in a modal. SetupEvent only stores the uid and league, so
 * it must be called before the modal is shown; OnShow then hands both to the presenter. The
 * presenter fills its holder with the event's "victory_prefab", and empties it again when
 * disabled.
 */
#include "events/core/views/GameEventVictoryModal.h"

#include "engine/motion/Animator.h"
#include "engine/motion/Skeleton.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(GameEventVictoryViewPresenter, BASE(ModalsViewPresenter), FIELD(_victoryViewHolder), FIELD(_nameText));
MODAL(GameEventVictory, GameEventVictoryModalController);

void GameEventVictoryViewPresenter::Refresh(const std::string& eventUid, std::optional<League> league) {
    const GameEventBase* event = _services->Resolve<GameEventManager>()->FindGameEventByUid(eventUid);
    // An event that is no longer found leaves the name blank, and the rest still goes on.
    _nameText->text = event ? event->NameText() : "";
    _victoryViewHolder->Init(_services->Resolve<IEventDecorations>());
    _victoryViewHolder->Clear();
    _victoryViewHolder->Refresh(eventUid, "victory_prefab");
    if (!league) return;
    // The figures are sought below the holder, so this has to follow its Refresh. Without a league
    // they keep the skin they came with.
    for (auto* figure : _victoryViewHolder->Owner().GetComponentsInChildren<engine::Skeleton>()) {
        figure->SetSkin(ToSkinName(*league));
    }
}

void GameEventVictoryViewPresenter::Hide() {
    // A victory without an animator on its top object is passed over, and the modal hides all the
    // same.
    _victoryViewHolder->InvokeOnGo([](engine::SceneObject& victory) {
        if (auto* animator = victory.GetComponent<engine::Animator>()) animator->SetTrigger("Hide");
    });
    ModalsViewPresenter::Hide();
}

// The event's pictures must be free to go with its pack.
void GameEventVictoryViewPresenter::OnDisable() {
    ModalsViewPresenter::OnDisable();
    _victoryViewHolder->Clear();
}

void GameEventVictoryModalController::SetupEvent(std::string eventUid, std::optional<League> league) {
    _eventUid = std::move(eventUid);
    _league = league;
}

void GameEventVictoryModalController::OnShow() {
    ModalsController::OnShow();
    View().Refresh(_eventUid, _league);
}

void GameEventVictoryModalController::PlayOpeningSound() { AudioProxy::PlaySound("GameEventAllJigsawsRevealed"); }

}  // namespace Zelk

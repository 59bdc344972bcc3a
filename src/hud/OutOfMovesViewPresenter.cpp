/*
 * Fills the window that lists the goals still open and can offer more moves for a price.
 * UpdateContent sets the title and goals and hides the offer, so SetupOffer has to be called after
 * it to bring the offer back. The purchase itself is left to whoever listens to TriedToPurchase.
 */
#include "hud/OutOfMovesViewPresenter.h"

#include "core/TextUtility.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Template.h"

#include <fmt/format.h>

namespace Zelk {

DESCRIBE(OutOfMovesViewPresenter, BASE(ModalsViewPresenter), FIELD(_title), FIELD(_description), FIELD(_price),
         FIELD(_balance), FIELD(_movesCount), FIELD(_priceIcon), FIELD(_offer), FIELD(_goals), FIELD(_extras),
         FIELD(_goalTemplate), FIELD(_extraTemplate), FIELD(_buy), FIELD(_giveUp));

void OutOfMovesViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _buy->Clicked.Add(this, [this] { TriedToPurchase(); });
    // Giving up clicks the close button, so both ways out run the same handlers.
    _giveUp->Clicked.Add(this, [this] { CloseButton->Click(); });
}

void OutOfMovesViewPresenter::UpdateContent(LevelOutcome outcome, const std::vector<GoalViewData>& goalsLeft) {
    // A failed shuffle has its own title; the other outcomes share the common one.
    _title->text = Localization->getLocalizedText(
        outcome == LevelOutcome::ShuffleFailed ? "OOM_SPECIAL_RESHUFFLE_STATE_HEADER" : "OUT_OF_MOVES_TITLE");
    _offer->SetActive(false);
    _goals->DestroyChildren();
    for (const auto& goal : goalsLeft) engine::Clone(*_goalTemplate, _goals.Get()).Init(goal);
}

void OutOfMovesViewPresenter::SetupOffer(const Offer& offer) {
    _offer->SetActive(true);
    _description->text = Localization->getLocalizedTextWithArgs("OOM_PLUS5_ESCALATING_AND_KEEP_PLAYING", {offer.Moves});
    _movesCount->text = fmt::format("+{}", offer.Moves);
    _price->text = ToCurrency(offer.Price);
    _priceIcon->sprite = engine::Asset<engine::Sprite>(offer.PriceSprite);
    _balance->text = ToCurrency(offer.Balance);
    // Clears the boosters of an earlier offer, so that calling this again does not pile them up.
    _extras->DestroyChildren();
    for (const auto& sprite : offer.ExtraBoosters) {
        engine::Clone(*_extraTemplate, _extras.Get()).sprite = engine::Asset<engine::Sprite>(sprite);
    }
}

void OutOfMovesViewPresenter::ShakePrice() { engine::Tween::Play(_buy->Owner(), "shake"); }

}  // namespace Zelk

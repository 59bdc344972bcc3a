/*
 * Fills in the window that offers more lives: the price, a row of hearts, the countdown and the
 * offers that are open. Setup comes first, since it builds the hearts whose images ShowLives then
 * fills by index through _places. ShowLives, ShowOffers and RefreshAd just repaint from their
 * arguments, so they can be called again whenever those change.
 */
#include "hud/modals/NoMoreLivesViewPresenter.h"

#include "core/time/TimeText.h"
#include "hud/widgets/ShrinkToRoom.h"
#include "hud/widgets/StagePaletteApplier.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(NoMoreLivesViewPresenter, BASE(ModalsViewPresenter), FIELD(_buyButton), FIELD(_adButton),
         FIELD(_getGiftsButton), FIELD(_bannerContainer), FIELD(_title), FIELD(_time), FIELD(_livesToFillText),
         FIELD(_askText), FIELD(_hearts), FIELD(_heart), FIELD(_mainPanelRoot), FIELD(_liftForBanners));

void NoMoreLivesViewPresenter::Setup(const PriceDict& livesPrice, int places, int difficulty) {
    _buyButton->SetupPrice(livesPrice);
    _livesToFillText->text = fmt::format("+{}", places);
    // The old hearts go together with the references to them, so a second Setup builds a new row
    // instead of adding to the last one.
    _hearts->DestroyChildren();
    _places.clear();
    for (int i = 0; i < places; i++)
        _places.emplace_back(_heart->Instantiate(_hearts.Get()).Find("Full")->GetComponent<engine::Image>());
    ShrinkToRoom(*_hearts, _places.size(), _heart->Model().Rect()->Size().x);
    StagePaletteApplier::ApplyDifficulty(Owner(), difficulty);
}

void NoMoreLivesViewPresenter::ShowLives(int lives, int64_t secondsToNext, int64_t secondsForOne) {
    _title->SetTextId(lives > 0 ? "MORE_LIVES_TITLE" : "NO_LIVES_TITLE");
    _time->text =
        Localization->getLocalizedTextWithArgs("NO_LIVES_NEXT", {SecondsToMS(std::max<int64_t>(secondsToNext, 0))});
    // With 600 of 1800 seconds left this is about 0.67, which fills the growing heart to 0.28 +
    // 0.57 * 0.67, about 0.66. A length of zero gives 0 here instead of a division by it.
    const float grown = secondsForOne > 0 ? 1 - float(secondsToNext) / float(secondsForOne) : 0;
    for (int i = 0; i < std::ssize(_places); i++) {
        _places[size_t(i)]->fillAmount = i < lives    ? 1
                                         : i == lives ? engine::Lerp(0.28f, 0.85f, std::clamp(grown, 0.0f, 1.0f))
                                                      : 0;
    }
}

void NoMoreLivesViewPresenter::ShowOffers(bool canAskFriends, bool hasBanners, const char* askTextId) {
    _getGiftsButton->Owner().SetActive(canAskFriends);
    _askText->SetTextId(askTextId);
    _mainPanelRoot->SetAnchoredPosition({0, hasBanners ? _liftForBanners : 0});
}

void NoMoreLivesViewPresenter::RefreshAd(bool isAvailable) { _adButton->interactable = isAvailable; }

}  // namespace Zelk

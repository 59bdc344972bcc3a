/*
 * Draws the inside of a reward window: texts, the gift or a custom picture, and the list of
 * amounts. Init connects the close button and comes first. SetupReward may be called again to
 * redraw, as after a doubling, and StartOutroAnimation ends the showing by handing the amounts to
 * the wallet.
 */
#include "hud/rewards/GenericRewardScreen.h"

#include "ui/audio/AudioProxy.h"
#include "ui/images/AsyncLoadableImage.h"
#include "ui/images/AsyncLoadablePrefab.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(GenericRewardScreen, BASE(engine::Component), FIELD(_closeButton), FIELD(_giftAnimation), FIELD(_customGift),
         FIELD(_customImage), FIELD(_customPrefab), FIELD(_headerText), FIELD(_titleText), FIELD(_goalRewardsWidget));

void GenericRewardScreen::Init(IContext& context) {
    _goalRewardsWidget->Setup(context);
    // Cleared first, so that a repeated Init does not make one tap count twice.
    _closeButton->Clicked.Clear();
    _closeButton->Clicked.Add(this, [this] { CloseButtonClicked(); });
}

void GenericRewardScreen::SetupHeader(const std::string& textId, const std::vector<std::string>& args) {
    _headerText->SetTextId(textId, {args.begin(), args.end()});
}

void GenericRewardScreen::SetupSubtitle(const std::string& textId, const std::vector<std::string>& args) {
    // An empty id hides the line, so the text of an earlier reward does not stay visible.
    _titleText->Owner().SetActive(!textId.empty());
    if (!textId.empty()) _titleText->SetTextId(textId, {args.begin(), args.end()});
}

void GenericRewardScreen::SetupReward(CurrencyDictionary reward,
                                      const std::optional<RewardViewOverride>& viewOverride) {
    // Undoes what an earlier showing may have left behind: a screen switched off for the card
    // packs and a close button disabled by the outro.
    Owner().SetActive(true);
    _closeButton->interactable = true;
    // Switched off first, so that their motions start anew.
    _giftAnimation->SetActive(false);
    _customGift->Owner().SetActive(false);
    if (!viewOverride) {
        AudioProxy::PlaySound("GiftboxFallingAndOpenning");
        _giftAnimation->SetActive(true);
    } else if (!viewOverride->Icon.empty() || !viewOverride->IconPrefab.empty()) {
        ShowCustomGift(*viewOverride);
    }
    // The amounts wait for the standard gift, or for a custom one that is shown with its
    // animation. An override with neither icon nor prefab shows no gift, so there is nothing to
    // wait for.
    const bool waitsForGift = !viewOverride || (_customGift->Owner().Active() && !viewOverride->IgnoreAnimation);
    _goalRewardsWidget->SetReward(std::move(reward), waitsForGift);
}

void GenericRewardScreen::ShowCustomGift(const RewardViewOverride& look) {
    _customGift->SetEnabled(!look.IgnoreAnimation);
    _customGift->Owner().SetActive(true);
    _customImage->Hide();
    _customPrefab->Hide();
    // If both are given, the icon wins over the prefab.
    look.Icon.empty() ? _customPrefab->Show(look.IconPrefab) : _customImage->Show(look.Icon);
    AudioProxy::PlaySound("CollectReward");
}

// Whoever collects passes it up.
void GenericRewardScreen::SetHasOffer(bool hasOffer) { _closeButton->decides = hasOffer; }

void GenericRewardScreen::StartOutroAnimation(const CurrencyDictionary& granted) {
    // Disabled first, so that no further tap arrives while the amounts are on their way out.
    _closeButton->interactable = false;
    _goalRewardsWidget->Hide();
    _goalRewardsWidget->HandOverToWallet(granted);
}

}  // namespace Zelk

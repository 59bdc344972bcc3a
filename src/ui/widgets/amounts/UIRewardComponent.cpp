/*
 * Lays out prizes as clones of a template, with a plus sign between them if there is one, and lets
 * them pop up in turn. Both ways of SetupReward clear the old row and feed AddReward, which can
 * also be called alone to extend the row. Signs and prizes share one list that sets the delays and
 * is used for cleaning up, while a second list finds prizes by currency.
 */
#include "ui/widgets/amounts/UIRewardComponent.h"

#include "engine/scene/Template.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(UIRewardComponent, BASE(ContextedUiBehaviour), FIELD(delay), FIELD(stepDelay), FIELD(appears),
         FIELD(_uiCurrencyComponent), FIELD(_plusSign));

void UIRewardComponent::SetupReward(const base::OrderedMap<std::string, int>& reward) {
    Clear();
    for (const auto& [currency, amount] : reward) {
        if (amount != 0) AddReward(currency, amount);
    }
}

void UIRewardComponent::SetupReward(const base::OrderedMap<std::string, int>& reward,
                                    const std::vector<std::string>& ordering) {
    Clear();
    for (const auto& currency : ordering) {
        // A currency that the reward lacks gives null and is skipped, as is an amount of 0.
        if (const int* amount = reward.Find(currency); amount && *amount != 0) AddReward(currency, *amount);
    }
}

void UIRewardComponent::AddReward(const std::string& currencyUid, int64_t number) {
    LazyInit();
    if (_plusSign && !_contentList.empty()) Appear(_plusSign->Clone(&Owner()));
    auto& prize = engine::Clone(*_uiCurrencyComponent, &Owner());
    prize.Setup(CurrencyIcon(currencyUid), number);
    // Comes after the plain number, so that the player's own wording for the reward replaces it.
    if (_player) prize.Setup(_player->RewardText(currencyUid, number));
    _prizes.emplace_back(currencyUid, &prize);
    Appear(prize.Owner());
}

void UIRewardComponent::Appear(engine::SceneObject& object) {
    // Taken before the object joins the list, so the first waits just the delay. With the defaults
    // a prize, a plus sign and a prize wait 0, 0.05 and 0.1 seconds.
    const float wait = delay + stepDelay * float(_contentList.size());
    _contentList.emplace_back(&object);
    object.SetActive(true);
    if (!appears) return;
    // Starts from nothing at once, or it would stand there in full size until its turn.
    object.SetLocalScale({0, 0, 1});
    engine::Tween::Scale(object, 1, 0.35f).SetEase(engine::Ease::OutBack).SetDelay(wait);
}

void UIRewardComponent::Clear() {
    _prizes.clear();
    for (const auto& object : std::exchange(_contentList, {})) {
        if (object) object->DestroyNow();
    }
}

UICurrencyBaseComponent* UIRewardComponent::Find(const std::string& currencyUid) const {
    for (const auto& [currency, prize] : _prizes) {
        // If a currency was added twice, the first one is found.
        if (currency == currencyUid) return prize.Get();
    }
    return nullptr;
}

}  // namespace Zelk

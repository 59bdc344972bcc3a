/*
 * Sorts a reward into slots and lets an item for each leap from a common origin to its place, one
 * after the other. SetReward clears what is out and starts the coroutine ShowRewards, which takes
 * the layout from Arrange, waits, creates an item and sets it in motion. Items that are out are
 * kept by uid in _rewardObjects. HandOverToWallet looks them up there, so it has to come before
 * Clear, which empties that map.
 */
#include "hud/rewards/GoalRewardsWidget.h"

#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "hud/frame/IHudEvents.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/RewardsAmountStringFormatDefinitions.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(GoalRewardsWidget, BASE(engine::Component), FIELD(_rewardsHolder), FIELD(_origin), FIELD(_itemTemplate),
         FIELD(_postcardTemplate), FIELD(_delayOfFirstRewardAppearing), FIELD(_delayBetweenRewards),
         FIELD(_delayMultiplier), FIELD(_flightDuration), FIELD(_settleSound));

namespace {

// Must equal the length of the list in RewardRankOf: a uid that is not found there gets the index
// just past its end.
constexpr int OrdinaryRewardRank = 3;

// The lower rank comes first: -1 for a postcard, 0 to 2 by the place in the list, 3 for anything
// else.
int RewardRankOf(std::string_view uid) {
    if (uid.starts_with(GoalRewardsWidget::PostcardRewardPrefix)) return -1;
    constexpr std::string_view highlighted[] = {"vip", "regular", "life_inf"};
    return int(std::ranges::find(highlighted, uid) - std::begin(highlighted));
}

// One item alone, or a postcard in front, stands out at any count. A listed uid does so only among
// three to seven: "vip" with four others is highlighted, "vip" with one other is not.
bool ShouldUseHighlight(size_t count, int bestRank) {
    if (count == 1 || bestRank < 0) return true;
    return count != 2 && count <= 7 && bestRank < OrdinaryRewardRank;
}

}  // namespace

std::vector<GoalRewardsWidget::Slot> GoalRewardsWidget::Arrange(const CurrencyDictionary& reward) {
    std::vector<Slot> slots;
    for (const auto& [uid, amount] : reward) slots.push_back({uid, {}});
    if (slots.empty()) return slots;
    // Stable, so parts of equal rank keep the order of the dictionary.
    std::ranges::stable_sort(slots, {}, [](const Slot& slot) { return RewardRankOf(slot.uid); });

    constexpr float cell = 240, highlightHeight = 360, room = 780;
    constexpr int perRow = 4;
    const int first = ShouldUseHighlight(slots.size(), RewardRankOf(slots.front().uid)) ? 1 : 0;
    const int others = int(slots.size()) - first;
    // Rounded up: 5 others need (5 + 3) / 4 = 2 rows. Without others there are no rows, and the
    // loop below, which divides by their number, is not entered.
    const int rows = (others + perRow - 1) / perRow;
    // Height before scaling. A highlight with 5 others takes 360 + 2 * 240 = 840, more than the
    // room, so all shrinks by 780 / 840, about 0.93.
    const float height = float(first) * highlightHeight + float(rows) * cell;
    // A few are shown larger, and very many smaller.
    const float scale = std::min(slots.size() <= 2 ? 1.4f : first == 0 && others == 3 ? 1.25f : 1, room / height);

    // The block is centred on zero, and top moves down from its upper edge as parts are placed.
    float top = height / 2;
    if (first == 1) {
        slots.front().position = {0, (top - highlightHeight / 2) * scale};
        slots.front().scale = 1.5f * scale;
        top -= highlightHeight;
    }
    auto slot = slots.begin() + first;
    for (int row = 0; row < rows; row++) {
        // Spreads the others evenly, with the longer rows on top: 5 in two rows stand as 3 and 2,
        // not as 4 and 1.
        const int count = others / rows + (row < others % rows ? 1 : 0);
        for (int column = 0; column < count; column++, ++slot) {
            // Centres each row on x = 0: three columns stand at -240, 0 and 240 before scaling.
            slot->position =
                engine::Vec2{(float(column) - float(count - 1) / 2) * cell, top - (float(row) + 0.5f) * cell} * scale;
            slot->scale = scale;
        }
    }
    return slots;
}

void GoalRewardsWidget::SetReward(CurrencyDictionary reward, bool waitsForGift) {
    Clear();
    _showing = ShowRewards(std::move(reward), waitsForGift ? _delayOfFirstRewardAppearing : 0.3f);
}

void GoalRewardsWidget::Clear() {
    // Stopped first, so that a running ShowRewards adds nothing more to the emptied holder.
    Hide();
    _rewardObjects.clear();
    _rewardsHolder->DestroyChildren();
}

// Takes the reward by value, since the coroutine still reads the amounts after its caller has gone
// on.
base::Async<> GoalRewardsWidget::ShowRewards(CurrencyDictionary reward, float delay) {
    float gap = _delayBetweenRewards;
    const std::vector<Slot> slots = Arrange(reward);
    for (const Slot& slot : slots) {
        co_await base::Seconds(delay);
        // Shortened before its first use: with the defaults the second item comes 0.25 s after the
        // first, and the third 0.125 s after that.
        gap *= _delayMultiplier;
        delay = gap;
        if (auto* item = AddReward(slot.uid, reward.Amount(slot.uid))) {
            _rewardObjects[slot.uid] = &item->Owner();
            Leap(item->Owner(), slot);
        } else {
            BDebug::LogError(LogCat::Reward, "Couldn't create object for {}", slot.uid);
        }
    }
}

engine::Asset<engine::Sprite> GoalRewardsWidget::IconOf(const std::string& uid, int64_t amount) const {
    if (uid.starts_with(PostcardRewardPrefix)) {
        const std::string picture = uid.substr(PostcardRewardPrefix.size());
        return engine::Asset<engine::Sprite>(engine::Assets::Has<engine::Sprite>(picture) ? picture : "icon_map");
    }
    if (uid == NextLevelRangeReward) return engine::Asset<engine::Sprite>("icon_map");
    if (uid == "regular" && amount >= 50) return engine::Asset<engine::Sprite>("coins_heap");
    // The HUD events may be absent or have no sprite for this uid; the general icon of the
    // currency then serves.
    const auto events = _context->Find<IHudEvents>();
    const auto score = events ? events->GetScoreSprite(uid, "") : engine::Asset<engine::Sprite>();
    return score ? score : CurrencyIcon(uid);
}

// Null if there is no icon. The caller logs that and goes on with the next slot, so the place
// stays empty.
UICurrencyBaseComponent* GoalRewardsWidget::AddReward(const std::string& uid, int64_t amount) {
    const auto icon = IconOf(uid, amount);
    if (!icon) return nullptr;
    const bool isPostcard = uid.starts_with(PostcardRewardPrefix);
    auto& item = engine::Clone(isPostcard ? *_postcardTemplate : *_itemTemplate, _rewardsHolder.Get());
    item.Owner().SetName(uid);
    if (isPostcard || uid == NextLevelRangeReward) {
        item.Setup(icon, std::string());
    } else if (uid == "regular") {
        // Coins start at zero and reach their amount after half the flight, thus before the item
        // settles.
        item.Setup(icon, int64_t(0));
        item.CountTo(amount, _flightDuration / 2);
    } else {
        item.Setup(icon, RewardsAmountStringFormatDefinitions::LocalizeCurrencyCount(
                             uid, std::to_string(amount), *_context->Resolve<ILocalizationManager>(), true, true));
    }
    return &item;
}

void GoalRewardsWidget::Leap(engine::SceneObject& item, const Slot& slot) {
    item.SetPosition(_origin->Position());
    item.SetLocalScale({0.2f, 0.2f, 1});
    engine::Tween::MoveAnchored(item, slot.position, _flightDuration).SetEase(engine::Ease::OutBack, 1.2f);
    engine::Tween::Scale(item, slot.scale, _flightDuration).SetEase(engine::Ease::OutBack).OnComplete(this, [this] {
        AudioProxy::PlaySound(_settleSound);
    });
}

void GoalRewardsWidget::HandOverToWallet(const CurrencyDictionary& granted) {
    const auto wallet = _context->Resolve<IUIWalletManager>();
    wallet->ResetCurrencyInstances();
    for (const auto& [uid, amount] : granted) {
        const auto* item = _rewardObjects.Find(uid);
        // A currency that has no item out, for instance because the row was stopped early, flies
        // from the origin of the gift instead.
        wallet->OverrideFlyingCurrencySourceTransform(uid, item ? **item : *_origin);
        if (item) wallet->SetCurrencyInstance(uid, **item);
    }
}

}  // namespace Zelk

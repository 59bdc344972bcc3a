/*
 * Sorts the contents of a pack into endless boosters, tools and the rest, and lays them out in one
 * row. Show fills the three groups, moves a group whose amounts differ into the rest, and then
 * hands each group to its own widget. AggregatedCurrencySlot writes a single amount under several
 * icons, so it depends on that check having been made. Sizes are set as the groups are shown, and
 * OnLateUpdate then scales the row to the width there is.
 */
#include "store/widgets/PackContents.h"

#include "core/text/ILocalizationManager.h"
#include "engine/ui/RectTransform.h"
#include "player/InventoryIds.h"
#include "ui/components/Instances.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(AggregatedCurrencySlot, BASE(engine::Component), FIELD(_iconTemplate), FIELD(_iconsRoot), FIELD(_amountText));
DESCRIBE(PackContents, BASE(ContextedUiBehaviour), FIELD(_regularCurrencyText), FIELD(_boostersSlot),
         FIELD(_powerUpsSlot), FIELD(_others));

void AggregatedCurrencySlot::Setup(const CurrencyDictionary& things, bool isCompact,
                                   ILocalizationManager& localization) {
    constexpr float step = 100, margin = 24, heapScale = 0.8f, heapRise = 28;
    Owner().SetActive(!things.empty());
    if (things.empty()) return;
    const int count = int(things.size());
    SetListItemInstancesExactCount(_icons, count, *_iconTemplate, *_iconsRoot);

    // In a heap every second one stands higher, between its neighbours.
    const float distance = isCompact ? step / 2 : step;
    int place = 0;
    for (const auto& [uid, amount] : things) {
        engine::Image& icon = *_icons[size_t(place)];
        // Centres the icons about zero: three of them stand at -100, 0 and 100 side by side, or at
        // -50, 0 and 50 in a heap.
        const float x = distance * (float(place) - float(count - 1) / 2);
        const float y = !isCompact ? 0 : place % 2 == 1 ? heapRise : -heapRise / 2;
        const float scale = isCompact ? heapScale : 1;
        icon.sprite = CurrencyIcon(uid);
        icon.Owner().Rect()->SetAnchoredPosition({x, y});
        icon.Owner().SetLocalScale({scale, scale, 1});
        place++;
    }
    // The gaps between centres, one whole icon and the margin: three icons need 324 side by side
    // and 224 in a heap.
    Owner().Rect()->SetSize({distance * float(count - 1) + step + margin, Owner().Rect()->Size().y});

    const auto& [uid, amount] = *things.begin();
    _amountText->text = AmountText(uid, amount, localization);
}

void PackContents::InitWithContextInternal(IContext& context) {
    _localization = context.Resolve<ILocalizationManager>();
}

// Things share an amount only if each comes in that amount.
static void KeepApartUnlessAlike(CurrencyDictionary& things, CurrencyDictionary& others) {
    const auto differs = [&](const auto& thing) { return thing.second != things.begin()->second; };
    if (std::ranges::none_of(things, differs)) return;
    // The group is emptied before its things are added to the others, so its slot later gets
    // nothing and hides.
    for (const auto& [uid, count] : std::exchange(things, {})) others[uid] = count;
}

void PackContents::Show(const CurrencyDictionary& goods) {
    constexpr std::string_view tools[] = {"shovel", "vertical", "horizontal"};
    LazyInit();
    CurrencyDictionary endless, powerUps, others;
    for (const auto& [uid, count] : goods) {
        // Endless life is left out of the grouping and added to the others below, so its amount
        // cannot break up the endless boosters.
        if (uid == InventoryItems::InfLife || (uid == "regular" && _regularCurrencyText)) continue;
        const bool isTool = std::ranges::count(tools, uid) > 0;
        (InventoryItems::IsInfinite(uid) ? endless : isTool ? powerUps : others)[uid] = count;
    }
    KeepApartUnlessAlike(powerUps, others);
    KeepApartUnlessAlike(endless, others);
    if (const int64_t minutes = goods.Amount(InventoryItems::InfLife)) others[InventoryItems::InfLife] = minutes;

    if (_regularCurrencyText) {
        const int64_t coins = goods.Amount("regular");
        _regularCurrencyText->text = coins > 0 ? AmountText("regular", coins, *_localization) : "";
    }
    _others->Owner().SetActive(!others.empty());
    _others->Show(others);
    // A heap needs three boosters and at least two things elsewhere: three boosters beside one
    // tool still stand side by side.
    _boostersSlot->Setup(endless, endless.size() >= 3 && others.size() + powerUps.size() > 1, *_localization);
    _powerUpsSlot->Setup(powerUps, powerUps.size() >= 3 && !others.empty() && endless.size() > 1, *_localization);
    const bool boostersLead = powerUps.size() == 1 && !endless.empty();
    (boostersLead ? _boostersSlot : _powerUpsSlot)->Owner().MoveToBack();
}

void PackContents::OnLateUpdate() {
    engine::SceneObject& row = *_others->Owner().Parent();
    const float room = Owner().Rect()->Size().x, needed = row.Rect()->Size().x;
    // A row of 400 in a room of 320 gets 0.8. A room of zero width leaves the scale at 1, not 0.
    const float scale = needed > room && room > 0 ? room / needed : 1;
    if (row.LocalScale().x != scale) row.SetLocalScale({scale, scale, 1});
}

}  // namespace Zelk

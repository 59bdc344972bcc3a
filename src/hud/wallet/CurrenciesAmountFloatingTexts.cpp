/*
 * Shows a block of currencies that scales and moves as a whole. StartFloatingAnimation clones one
 * item for each entry, pairs the items in dictionary order with the places from Layout, and lets a
 * single tween drive the owner, not the items. The items are destroyed when that tween completes.
 */
#include "hud/wallet/CurrenciesAmountFloatingTexts.h"

#include "core/text/TextUtility.h"
#include "engine/scene/Template.h"
#include "player/wallet/WalletCurrencies.h"
#include "ui/widgets/amounts/CurrencyIcon.h"

namespace Zelk {

DESCRIBE(CurrenciesAmountFloatingTexts, BASE(engine::Component), FIELD(FlyingCoinsAnimationDelay), FIELD(_itemTemplate),
         FIELD(_floatingAnimationDuration), FIELD(_itemsPerLine), FIELD(_itemsDistance), FIELD(_scaleCurve),
         FIELD(_positionYCurve));

std::vector<engine::Vec2> CurrenciesAmountFloatingTexts::Layout(int count, int itemsPerLine, engine::Vec2 distance) {
    const int perLine = std::max(itemsPerLine, 1);
    std::vector<int> rows(size_t(count / perLine), perLine);
    if (count % perLine > 0) rows.push_back(count % perLine);
    // A last row with one item borrows from the row above: with 3 per line, 4 items become 2 and 2
    // instead of 3 and 1, and 7 become 3, 2 and 2. With one per line the row above would be
    // emptied, so that case is left out.
    if (rows.size() > 1 && perLine > 1 && rows.back() == 1) {
        rows.back()++;
        rows[rows.size() - 2]--;
    }
    std::vector<engine::Vec2> places;
    for (size_t row = 0; row < rows.size(); row++) {
        for (int column = 0; column < rows[row]; column++) {
            // Centred on the origin: at a distance of 100, three columns stand at -100, 0 and 100,
            // and two rows at 50 and -50.
            places.push_back({distance.x * (float(column) - float(rows[row] - 1) / 2),
                              distance.y * (float(rows.size() - 1) / 2 - float(row))});
        }
    }
    return places;
}

void CurrenciesAmountFloatingTexts::StartFloatingAnimation(const CurrencyDictionary& amounts) {
    // Must come before the cloning: the completion of an earlier rise destroys all children, and
    // would take the new items with it.
    _rise.Kill(true);
    const auto places = Layout(int(amounts.size()), _itemsPerLine, _itemsDistance);
    auto place = places.begin();
    for (const auto& [uid, amount] : amounts) {
        auto& item = engine::Clone(*_itemTemplate, &Owner());
        item.Setup(CurrencyIcon(uid), uid == WalletCurrencies::LifeCurrency ? ToCurrency(amount) : std::string());
        item.Owner().Rect()->SetAnchoredPosition(*place++);
    }
    _rise = engine::Tween::Value(this, 0.0f, 1.0f, _floatingAnimationDuration, [this](float share) {
        const float scale = _scaleCurve.AtShare(share);
        Owner().SetLocalScale({scale, scale, 1});
        Owner().Rect()->SetAnchoredPosition({0, _positionYCurve.AtShare(share)});
    });
    _rise.SetEase(engine::Ease::Linear).OnComplete(this, [this] { Owner().DestroyChildren(); });
}

}  // namespace Zelk

/*
 * Shows a city's flag inside one of three progress rings, and passes the button's clicks on
 * through its own event.
 */
#include "meta/passport/city/PassportCityProgressItem.h"

namespace Zelk {

DESCRIBE(PassportCityProgressItem, BASE(engine::Component), FIELD(_flag), FIELD(_greyed), FIELD(_button),
         FIELD(_unlockedObject), FIELD(_goodProgress), FIELD(_betterProgress), FIELD(_bestProgress));

void PassportCityProgressItem::OnCreate() {
    _button->Clicked.Add(this, [this] { Clicked(); });
}

void PassportCityProgressItem::Setup(const std::string& flagSprite, bool unlocked,
                                     std::array<int, 3> progressionByStages) {
    const auto [good, better, best] = progressionByStages;
    const auto show = [](engine::Image& ring, int percent, bool isVisible) {
        ring.fillAmount = float(percent) / 100;
        ring.Owner().SetActive(isVisible);
    };
    // The ring on view moves on once a stage is full and the next has begun. With 100, 40, 0 the
    // good ring hides, the better one shows 0.4 full and the best one stays hidden; with 100, 0, 0
    // the full good ring stays.
    show(*_goodProgress, good, better == 0 || good < 100);
    show(*_betterProgress, better, good >= 100 && better > 0 && (better < 100 || best == 0));
    show(*_bestProgress, best, better >= 100 && best > 0);
    engine::Assets::Has<engine::Sprite>(flagSprite) ? _flag->Show(flagSprite) : _flag->Hide();
    _unlockedObject->SetActive(unlocked);
    _greyed->grey = unlocked ? 0 : 1;
}

}  // namespace Zelk

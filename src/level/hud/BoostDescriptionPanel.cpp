/*
 * Fills one card with a picture, a name and a text and switches its body on; the body's own active
 * state is the only record of being shown.
 */
#include "level/hud/BoostDescriptionPanel.h"

namespace Zelk {

DESCRIBE(BoostDescriptionPanel, BASE(engine::Component), FIELD(_body), FIELD(_icon), FIELD(_name), FIELD(_description));

void BoostDescriptionPanel::Show(const std::string& sprite, const std::string& name, const std::string& description) {
    _icon->sprite = engine::Asset<engine::Sprite>(sprite);
    _name->text = name;
    _description->text = description;
    _body->SetActive(true);
}

void BoostDescriptionPanel::Hide() { _body->SetActive(false); }

}  // namespace Zelk

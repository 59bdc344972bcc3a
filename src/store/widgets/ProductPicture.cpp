/*
 * Shows a product by its prefab if one is named, else by its sprite; without either name both are
 * hidden.
 */
#include "store/widgets/ProductPicture.h"

namespace Zelk {

DESCRIBE(ProductPicture, BASE(engine::Component), FIELD(_icon), FIELD(_iconPrefab));

void ProductPicture::Show(const std::string& icon, const std::string& iconPrefab) {
    iconPrefab.empty() ? _iconPrefab->Hide() : _iconPrefab->Show(iconPrefab);
    icon.empty() || !iconPrefab.empty() ? _icon->Hide() : _icon->Show(icon);
}

}  // namespace Zelk

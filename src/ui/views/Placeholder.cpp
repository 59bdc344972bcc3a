/*
 * Fills the label with the name, parted into words at its capitals.
 */
#include "ui/views/Placeholder.h"

#include <cctype>

namespace Zelk {

DESCRIBE(Placeholder, BASE(engine::Component), FIELD(_name));

void Placeholder::OnStart() {
    if (!_name) return;
    _name->text.clear();
    for (char letter : Name()) {  // "CityScreen" as "City Screen"
        bool starts = std::isupper(static_cast<unsigned char>(letter)) && !_name->text.empty();
        // No space between two capitals: "IAPStore" stays as it is.
        if (starts && !std::isupper(static_cast<unsigned char>(_name->text.back()))) _name->text += ' ';
        _name->text += letter;
    }
}

}  // namespace Zelk

/*
 * Puts typed flags over the plain int state of the base switcher. The base still stores the state,
 * compares it and switches the objects.
 */
#pragma once

#include "base/Enum.h"
#include "ui/components/StateSwitcher.h"

// Switchers for the buttons and captions of a status window. Each takes only its own flags.
namespace Zelk {

// Each value is one bit, so that several can be joined. Masks in the described data hold these
// numbers, so a changed value needs changed masks.
enum class GenericStatusButtonTypes { ButtonTypeOk = 2, ButtonTypeClose = 4 };
FLAGS(GenericStatusButtonTypes);

// Bit 4 means POI here but Close in GenericStatusButtonTypes: a mask fits only its own
// enumeration.
enum class EntityStatusButtonTypes {
    ButtonTypeLocked = 1,
    ButtonTypeOk = 2,
    ButtonTypePOI = 4,
    ButtonTypeNext = 8,
    ButtonTypeBuild = 16
};
FLAGS(EntityStatusButtonTypes);

enum class EntityStatusObjectTypes {
    ShowBluePrintCaption = 2,
    ShowBluePrintIcon = 4,
    ShowLockedText = 8,
    ShowUnlockedText = 16,
    ShowDescription = 32,
    ShowTopSFX = 64,
    ShowTitle = 128,
    ShowBluePrintCheckMark = 256
};
FLAGS(EntityStatusObjectTypes);

template <class TEnum>
class SwitcherOf : public GameObjectSetActiveSwitcher {
public:
    // Hides the base's method, which is not virtual.
    TEnum CurrentState() const { return TEnum(GameObjectSetActiveSwitcher::CurrentState()); }
    void SetCurrentState(TEnum state) { GameObjectSetActiveSwitcher::SetCurrentState(state); }
};

struct GenericStatusButtonSwitcher : SwitcherOf<GenericStatusButtonTypes> {
    DESCRIBED;
};
struct EntityStatusButtonSwitcher : SwitcherOf<EntityStatusButtonTypes> {
    DESCRIBED;
};
struct EntityStatusObjectSwitcher : SwitcherOf<EntityStatusObjectTypes> {
    DESCRIBED;
};

}  // namespace Zelk

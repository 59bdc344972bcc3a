/*
 * Describes, by numbered fields, the records for stories, notifications, game links and news, with
 * no logic of its own.
 */
#include "config/tables/Dialogs.h"

namespace Zelk::PBConfig {

// The numbers jump from 6 to 17 and from 17 to 19. Closing the gaps would change the number by
// which HideCharacterAtPosition or SpecialFX is described.
DESCRIBE(Phrase, FIELD(1, Order), FIELD(2, Text), FIELD(3, NameTag), FIELD(4, CharacterPrefab), FIELD(5, AnimationName),
         FIELD(6, Position), FIELD(17, HideCharacterAtPosition), FIELD(19, SpecialFX));
}  // namespace Zelk::PBConfig

namespace Zelk {

DESCRIBE(NarrativeDialogConfig, BASE(PBConfig::Row, 178), FIELD(1, Uid), FIELD(11, Dialog));
// Has no BASE, because the struct does not derive from PBConfig::Row; it cannot be passed where a
// Row is wanted.
DESCRIBE(DialogsConfig, FIELD(1, Uid), FIELD(2, Category), FIELD(3, Text), FIELD(4, Priority), FIELD(5, Type));
DESCRIBE(LocalNotificationsConfig, BASE(PBConfig::Row, 162), FIELD(1, Uid), FIELD(2, Title), FIELD(3, Message),
         FIELD(4, Subtitle), FIELD(5, Category), FIELD(6, Image), FIELD(7, Sound), FIELD(8, Priority), FIELD(9, Action),
         FIELD(10, ActionParams));
DESCRIBE(NotificationsMetaConfig, BASE(PBConfig::Row, 190), FIELD(1, Uid), FIELD(2, PermissionMode),
         FIELD(3, SessionNumber));
DESCRIBE(OurGamesConfig, BASE(PBConfig::Row, 137), FIELD(1, Uid), FIELD(2, Name), FIELD(3, GameImage),
         FIELD(4, GameLink), FIELD(5, Order));
DESCRIBE(OurNewsConfig, BASE(PBConfig::Row, 138), FIELD(1, Uid), FIELD(2, Title), FIELD(3, Description),
         FIELD(4, NewsLink));

}  // namespace Zelk

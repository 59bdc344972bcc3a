/*
 * Numbers the stored fields of tutorial progress and of the furry pals.
 */
#include "player/schema/TutorialRecords.h"

namespace Zelk::PBGame {

// Number 5 has no member, so the numbers run to 8 with only seven fields; a new one takes 9.
DESCRIBE(PBTutorialPersistentData, FIELD(1, DailyEventPopupVisited), FIELD(2, ShowSpecialDialogsForQuests),
         FIELD(3, IsQuestHudUnlockedByTutorial), FIELD(4, VisitedModals), FIELD(6, SpecialPromoPackStarted),
         FIELD(7, SpecialPromoPackCreationTime), FIELD(8, StepsCompletedDict));

DESCRIBE(FurryPalsState, FIELD(1, Uid), FIELD(2, Opened), FIELD(3, Dirty));

DESCRIBE(PBFurryPalsPersistentData, FIELD(1, FurryPalsStates), FIELD(2, AnimalDeliveryStartTimeUtc),
         FIELD(3, WaitingAnimalUid), FIELD(4, LastReminderUtcTime));

}  // namespace Zelk::PBGame

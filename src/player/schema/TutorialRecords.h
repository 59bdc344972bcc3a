#pragma once

#include "base/Describe.h"
#include "base/Text.h"

namespace Zelk::PBGame {

struct PBTutorialPersistentData {
    DESCRIBED;
    bool DailyEventPopupVisited = false;
    std::vector<std::string> ShowSpecialDialogsForQuests;
    bool IsQuestHudUnlockedByTutorial = false;
    std::vector<std::string> VisitedModals;  // names of ModalsType and marker texts, each once
    bool SpecialPromoPackStarted = false;
    double SpecialPromoPackCreationTime = 0;
    base::OrderedMap<std::string, int> StepsCompletedDict;  // a step is completed when its name is here
};

struct FurryPalsState {
    DESCRIBED;
    base::Text Uid;
    bool Opened = false;
    bool Dirty = false;
};

struct PBFurryPalsPersistentData {
    DESCRIBED;
    base::OrderedMap<std::string, std::optional<FurryPalsState>> FurryPalsStates;
    int AnimalDeliveryStartTimeUtc = -1;  // not started; a 0 is not stored and would read as -1
    base::Text WaitingAnimalUid;
    int LastReminderUtcTime = 0;
};

}  // namespace Zelk::PBGame

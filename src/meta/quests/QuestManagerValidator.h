#pragma once

#include "core/context/IContext.h"
#include "player/schema/PBPlayer.h"

namespace Zelk {

class PlayerObjectivesManager;
class QuestManager;

// A save outlives the table of quests that it was written against. These repairs run once for each player, in this
// order, before any quest starts.
class QuestManagerValidator {
public:
    explicit QuestManagerValidator(IContext& context);

    // Each completed quest that has left the table is traded for an unfinished wonder quest of its location, which is
    // what stands before the first "_" of its uid.
    void ValidateBackwardCampatibility() const;
    // Drops the objectives of unknown quests; those that are in progress ask for their actions again.
    void ValidateInProgressQuests() const;
    void CleanUselessQuestData() const;

private:
    void FinishWonderQuests(const std::string& locationUid, int count) const;

    IContext& _context;
    QuestManager& _quests;
    PlayerObjectivesManager& _objectives;
    PBGame::PBPlayer& _record;
};

}  // namespace Zelk

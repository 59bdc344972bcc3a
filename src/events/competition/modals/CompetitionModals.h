#pragma once

#include "ui/modals/IModalsBuilder.h"

// The windows that explain a competition. Each call is done when its window has closed.
namespace Zelk {

// Play leads only to Qualification and Information.
ENUM(CompetitionEventOpeningMode, Qualification, Intro, Promotion, Demotion, Information);

// The way to qualifying, or the player's league. True if the player has tapped Go.
base::Async<bool> ShowCompetitionEventGeneric(IContext& context, std::string eventUid, CompetitionEventOpeningMode mode,
                                              ModalOptions options);
// How it is played and what it pays, as the event's own layout tells it. Its Go closes all windows.
base::Async<ModalEnd> ShowCompetitionInfo(IContext& context, std::string eventUid, ModalOptions options = {});
base::Async<ModalEnd> ShowLeagueRewards(IContext& context, std::string eventUid);
base::Async<ModalEnd> ShowCompetitionRules(IContext& context, std::string eventUid);

}  // namespace Zelk

#pragma once

#include "events/race/RaceFlows.h"
#include "ui/modals/IModalsBuilder.h"

// The two windows of a race. Each kind has views of its own for them, which the options' type names.
namespace Zelk {

void OpenRaceStandings(IContext& context, const std::string& raceUid, ModalOptions options);
base::Async<ModalEnd> OpenRaceInfo(IContext& context, const std::string& raceUid, const RaceOpening& opening,
                                   ModalOptions options);

}  // namespace Zelk

#pragma once

#include "ui/modals/IModalsBuilder.h"

// The two windows with the event's picture. Each call is done when its window has closed.
namespace Zelk {

// True if the player has tapped Play.
base::Async<bool> ShowEventIntro(IContext& context, std::string eventUid, ModalOptions options);
// EventCompleteModal when the period is over, EventCompleteLocationModal when the city's last level is won.
base::Async<ModalEnd> ShowEventComplete(IContext& context, std::string eventUid, ModalOptions options);

// Under which the player's record has the time at which he saw the second.
inline std::string CityCompleteKey(const std::string& eventUid) { return eventUid + "_EventCompleteLocationModal"; }

}  // namespace Zelk

#pragma once

#include "protocol/backend/TeamEvents.h"
#include "server/teamevents/TeamEpisode.h"

// Members call each other to a battle, by a message in their chat.
namespace Zelk::server::TeamNudges {

// False if the receiver has had one within a day, or the sender has sent three.
bool TrySend(Call& call, const std::string& teamId, const std::string& senderId, const std::string& receiverId);
double LastReceivedBy(Call& call, const std::string& profileId);  // Unix seconds; 0 for never
// A made-up player answers each with a won level, some minutes later.
int AnsweredBy(Call& call, const std::string& profileId, const Occurrence& span);
// On some days the best made-up mate nudges the sender, if they lag behind.
void LetMateNudge(Call& call, const TeamEpisode& episode, const std::string& teamId, const BCTeamEventData& board);

}  // namespace Zelk::server::TeamNudges

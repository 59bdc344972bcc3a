#pragma once

#include "server/Call.h"

// Players who sign in with a name and a password; their user ids are made of both (protocol/backend/NamedUser.h). A
// name belongs to those who have the password. Whoever guesses at one is refused for a while, whatever he says then;
// the devices that are signed in go on.
namespace Zelk::server::Passwords {

// To be asked before a sign-in. Throws if the password is another one, or has been for too often. Somebody who has had
// this name at another server `staysHere` with it all the same.
void Check(Call& call, const std::string& userId, bool staysHere);

// Whether the request comes from that player, who may be a guest. Without a session anybody could try passwords here.
bool IsFrom(Call& call, const std::string& userId, const std::string& profileId);

}  // namespace Zelk::server::Passwords

#pragma once

#include "server/Call.h"

// Players who sign in with a name and a password; their user ids are made of both (protocol/backend/NamedUser.h). A
// name belongs to those who have the password. Whoever guesses at one is refused for a while, whatever he says then;
// the devices that are signed in go on.
namespace Zelk::server::Passwords {

// To be asked before anything else of a sign-in is looked at. Throws if the password is another one, or has been for
// too often. Somebody who has had this name at another server `staysHere` with it all the same.
void Check(Call& call, const std::string& userId, bool staysHere);

}  // namespace Zelk::server::Passwords

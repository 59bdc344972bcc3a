#pragma once

#include "server/Call.h"
#include "server/accounts/Person.h"

// The real players. Tables of other features refer to one as
//     profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE
// A user id opens its account, so the server keeps only a hash of it and never gives one out.
namespace Zelk::server::Accounts {

std::optional<Person> Find(Call& call, std::string_view profileId);
// Somebody with a password only if the request has one of their sessions, or anybody could try passwords here.
std::optional<Person> FindByUserId(Call& call, std::string_view userId);
// Those with most trophies first; of one country, if one is named. A guest who has signed in stands there once.
std::vector<Person> Best(Call& call, int count, std::string_view country = {});

// The profile ids of those whom an operator means: "everybody", "last" (to sign in), a profile id or a name. Throws
// BadData if that is nobody, or a name that several have.
std::vector<std::string> MeantBy(Call& call, const std::string& word);

// Takes what the device tells of its player, as JSON, and keeps what others may see of it.
void TakeProfile(Call& call, const std::string& profileId, std::string_view profile);

void Delete(Call& call, const std::string& profileId);

}  // namespace Zelk::server::Accounts

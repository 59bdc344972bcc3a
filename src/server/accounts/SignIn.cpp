#include "base/Hash.h"
#include "base/Json.h"
#include "protocol/backend/Accounts.h"
#include "protocol/backend/NamedUser.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Passwords.h"
#include "server/accounts/Saves.h"
#include "server/accounts/Sessions.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace Zelk::server {

SERVER_TABLES("account numbers", "CREATE TABLE account_numbers (last INTEGER); INSERT INTO account_numbers VALUES (0)");

// A copy of the file has the same id: it is this server at an earlier time. What a game keeps about a server, it keeps
// under that. An older file has none yet, so it takes what each of its copies makes the same of.
SERVER_TABLES("server id", R"(
    CREATE TABLE server_id (id TEXT NOT NULL);
    INSERT INTO server_id VALUES (
        coalesce((SELECT substr(salt, 1, 16) FROM accounts ORDER BY rowid LIMIT 1), lower(hex(randomblob(8)))));
)");

// Guests who have signed in to an account that has not been heard of since, so perhaps the answer was lost.
SERVER_TABLES("successions", R"(
    CREATE TABLE successions (guest TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
        account TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, is_new INTEGER NOT NULL);
)");
STAYS_BEHIND(successions, guest);
STAYS_BEHIND(successions, account);

struct ProfileOwner {
    DESCRIBED;
    std::string uid;
};
DESCRIBE(ProfileOwner, FIELD(uid));

namespace {

// Profile ids are public and open nothing. They are counted rather than drawn, so that a simulated run repeats.
std::string NextProfileId(Call& call) {
    const int64_t number = call.db.Number("UPDATE account_numbers SET last = last + 1 RETURNING last");
    return base::Hash(fmt::format("player {}", number)).substr(0, 16);
}

// Empty if the device does not know where it is.
std::string CountryOf(const BCAuthInput& input) { return input.countryCode.size() == 2 ? input.countryCode : ""; }

// True if the account is new.
bool CreateIfUnknown(Call& call, const BCAuthInput& input) {
    const std::string user = base::Hash(input.externalId);
    if (!input.forceCreate || call.db.First("SELECT 1 FROM accounts WHERE user_hash = ?", user)) return false;
    const std::string salt = Sessions::NewSecret();
    call.db.Run(R"(INSERT INTO accounts (profile_id, user_hash, salt, password_hash, created_at, last_active, country)
                   VALUES (?1, ?2, ?3, ?4, ?5, ?5, ?6))",
                NextProfileId(call), user, salt, base::Hash(salt + input.authenticationToken), call.Milliseconds(),
                CountryOf(input).empty() ? "US" : CountryOf(input));
    return true;
}

// Brings the sender these kinds of rows of that player.
void Bring(Call& call, const std::string& player, std::initializer_list<int> kinds) {
    for (const auto& [column, order, rows] : base::Registry<PlayersRows>::All()) {
        if (std::ranges::count(kinds, int(rows.into)) > 0) call.db.Run(rows.bring, call.Sender(), player);
    }
}

void BringAll(Call& call, const std::string& player) {
    Bring(call, player, {PlayersRows::NewAccount, PlayersRows::AccountOfSave, PlayersRows::AnyAccount});
    RunHooks(PlayerMoment::GuestSucceeded, call, player);
}

// The guest is there himself, so no answer has told him of that account, and all is as it was.
void TakeBackSuccession(Call& call, const std::string& guest) {
    const auto succession = call.db.First("DELETE FROM successions WHERE guest = ? RETURNING account, is_new", guest);
    if (!succession || !succession->Int(1)) return;
    const std::string account = succession->Text(0);
    if (Saves::MaxLevelOf(call, account) >= 0) return;
    call.SetSender(guest);
    BringAll(call, account);
    Accounts::Delete(call, account);
}

// After a sign-in the game starts anew with the account. What guests leave behind is decided only then.
void ConfirmSuccessions(Call& call) {
    const auto guests =
        call.db.Rows("DELETE FROM successions WHERE account = ? RETURNING guest, is_new", call.Sender());
    for (const Row& guest : guests) {
        if (guest.Int(1)) continue;
        Bring(call, guest.Text(0), {PlayersRows::AnyAccount});
        RunHooks(PlayerMoment::GuestLeft, call, guest.Text(0));
    }
}

// A guest who signs in sends the profile under the user id that the device had so far.
std::optional<Person> GuestOf(Call& call, const std::string& profile) {
    const auto owner = JsonConvertExtensions::DeserializeObject<ProfileOwner>(profile);
    auto guest = Accounts::FindByUserId(call, owner.uid);
    const bool isAnother = guest && guest->profileId != call.Sender();
    return isAnother ? std::move(guest) : std::nullopt;
}

void SucceedGuest(Call& call, const std::optional<Person>& guest, int levelOfGuest, bool isNewAccount) {
    if (!guest) return ConfirmSuccessions(call);
    const std::string account = call.Sender();
    call.db.Run("UPDATE accounts SET is_succeeded = 1 WHERE profile_id = ?", guest->profileId);
    const bool isRepeated =
        call.db.First("SELECT 1 FROM successions WHERE guest = ? AND account = ?", guest->profileId, account)
            .has_value();
    if (!isRepeated) {
        TakeBackSuccession(call, guest->profileId);
        call.SetSender(account);
        call.db.Run("INSERT INTO successions (guest, account, is_new) VALUES (?, ?, ?)", guest->profileId, account,
                    int(isNewAccount));
    }
    if (isNewAccount) return BringAll(call, guest->profileId);
    const bool isBehind = levelOfGuest > std::max(Saves::MaxLevelOf(call, account), 0);
    if (isBehind) Bring(call, guest->profileId, {PlayersRows::AccountOfSave});  // they are copies
}

// An account that there was keeps the name and the picture that were chosen for it.
std::string WithoutLook(const std::string& profile) {
    base::Json fields = base::ParseJson(profile);
    fields.erase("name");
    fields.erase("avatar");
    return fields.dump();
}

void TakeProfile(Call& call, const BCAuthExtraData& extra, bool isNewAccount) {
    const std::string& profile = extra.Profile.text;
    if (profile.empty()) return;
    const std::optional<Person> guest = GuestOf(call, profile);
    SucceedGuest(call, guest, extra.PlayerProgress.MaxLevel, isNewAccount);
    // A device that is behind must not overwrite name and trophies of one that is ahead.
    if (Saves::AreAheadOf(call, extra.PlayerProgress.MaxLevel)) return;
    Accounts::TakeProfile(call, call.Sender(), guest && !isNewAccount ? WithoutLook(profile) : profile);
}

BCAuthData Authenticate(Call& call, const BCAuthInput& input) {
    if (input.appId != call.Settings().brainCloudAppId || input.secretKey != call.Settings().secretKey) {
        throw BackendError(403, BrainCloudError::ClientDisabled, "this is another game's server");
    }
    constexpr size_t longestUserId = 128;
    const bool isNamed = !input.externalId.empty() && input.externalId.size() <= longestUserId;
    if (!isNamed || input.authenticationToken.empty()) throw base::BadData("the sign-in names nobody");

    BCAuthData reply;
    reply.ServerId = call.db.First("SELECT id FROM server_id")->Text(0);
    if (!input.serverId.empty() && input.serverId != reply.ServerId) return reply;
    Passwords::Check(call, input.externalId, input.forceCreate);
    reply.newUser = CreateIfUnknown(call, input) ? "true" : "false";
    const auto account =
        call.db.First("SELECT profile_id, salt, password_hash, created_at FROM accounts WHERE user_hash = ?",
                      base::Hash(input.externalId));
    if (!account || base::Hash(account->Text(1) + input.authenticationToken) != account->Text(2)) {
        throw BackendError(403, BrainCloudError::WrongPassword, "user or password is wrong");
    }
    call.SetSender(account->Text(0));
    reply.profileId = call.Sender();
    reply.sessionId = Sessions::Begin(call, reply.profileId);
    reply.createdAt = account->Long(3);
    reply.server_time = call.Milliseconds();
    call.db.Run(R"(UPDATE accounts SET last_active = ?, language = lower(substr(?, 1, 16)), is_succeeded = 0,
                       country = coalesce(nullif(?, ''), country), name_in_user_id = ? WHERE profile_id = ?)",
                call.Milliseconds(), input.languageCode.empty() ? "en" : input.languageCode, CountryOf(input),
                NameInUserId(input.externalId), reply.profileId);
    reply.StoredMaxLevel = std::max(Saves::MaxLevelOf(call, reply.profileId), 0);
    if (!input.extraJson) return reply;

    TakeBackSuccession(call, reply.profileId);
    TakeProfile(call, *input.extraJson, reply.newUser == "true");
    RunHooks(PlayerMoment::SignedIn, call, reply.profileId);
    const Person person = Accounts::Find(call, reply.profileId).value();
    reply.countryCode = person.country;
    reply.playerName = person.name;
    reply.pictureUrl = person.picture;
    reply.LookNumber = int(call.db.Number("SELECT look_number FROM accounts WHERE profile_id = ?", reply.profileId));
    reply.summaryFriendData = person.Summary();
    // For the players themselves also what a save will tell that is still on its way.
    reply.summaryFriendData->Trophies =
        int(call.db.Number("SELECT trophies FROM accounts WHERE profile_id = ?", reply.profileId));
    Saves::TellWhatServerKnows(call, input.extraJson->PlayerProgress.MaxLevel, reply);
    for (const auto& addition : base::Registry<SignInAddition>::All()) addition.entry.add(call, reply);
    return reply;
}

BCTimeData ReadServerTime(Call& call, const BCNothing&) { return {call.Milliseconds()}; }

}  // namespace

SERVER_CALL(Backend::Authenticate, Authenticate);
SERVER_CALL(Backend::ReadServerTime, ReadServerTime);

}  // namespace Zelk::server

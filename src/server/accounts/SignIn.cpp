#include "base/Hash.h"
#include "protocol/backend/Accounts.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Saves.h"
#include "server/accounts/Sessions.h"

#include <fmt/format.h>

namespace Zelk::server {

SERVER_TABLES("account numbers", "CREATE TABLE account_numbers (last INTEGER); INSERT INTO account_numbers VALUES (0)");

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
    if (!input.forceCreate || Accounts::FindByUserId(call, input.externalId)) return false;
    const std::string salt = Sessions::NewSecret();
    call.db.Run(R"(INSERT INTO accounts (profile_id, user_hash, salt, password_hash, created_at, last_active, country)
                   VALUES (?1, ?2, ?3, ?4, ?5, ?5, ?6))",
                NextProfileId(call), base::Hash(input.externalId), salt, base::Hash(salt + input.authenticationToken),
                call.Milliseconds(), CountryOf(input).empty() ? "US" : CountryOf(input));
    return true;
}

// A device that is behind must not overwrite name and trophies of one that is ahead.
void TakeProfileUnlessBehind(Call& call, const BCAuthExtraData& extra) {
    if (extra.Profile.text.empty() || Saves::AreAheadOf(call, extra.PlayerProgress.MaxLevel)) return;
    Accounts::TakeProfile(call, call.Sender(), extra.Profile.text);
}

// A guest who signs in sends the profile under the user id that the device had so far.
void SucceedGuest(Call& call, const BCAuthExtraData& extra, bool isNewAccount) {
    if (extra.Profile.text.empty()) return;
    const auto owner = JsonConvertExtensions::DeserializeObject<ProfileOwner>(extra.Profile.text);
    const auto guest = Accounts::FindByUserId(call, owner.uid);
    if (!guest || guest->profileId == call.Sender()) return;
    call.db.Run("UPDATE accounts SET is_succeeded = 1 WHERE profile_id = ?", guest->profileId);
    const int levelOfAccount = std::max(Saves::MaxLevelOf(call, call.Sender()), 0);
    const auto from = isNewAccount                                     ? PlayersRows::NewAccount
                      : extra.PlayerProgress.MaxLevel > levelOfAccount ? PlayersRows::AccountOfSave
                                                                       : PlayersRows::AnyAccount;
    for (const auto& [column, order, rows] : base::Registry<PlayersRows>::All()) {
        if (rows.into >= from) call.db.Run(rows.bring, call.Sender(), guest->profileId);
    }
    RunHooks(isNewAccount ? PlayerMoment::GuestSucceeded : PlayerMoment::GuestLeft, call, guest->profileId);
}

BCAuthData Authenticate(Call& call, const BCAuthInput& input) {
    if (input.appId != call.Settings().brainCloudAppId || input.secretKey != call.Settings().secretKey) {
        throw BackendError(403, BrainCloudError::ClientDisabled, "this is another game's server");
    }
    if (input.externalId.empty() || input.authenticationToken.empty()) throw base::BadData("the sign-in names nobody");

    BCAuthData reply;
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
                       country = coalesce(nullif(?, ''), country) WHERE profile_id = ?)",
                call.Milliseconds(), input.languageCode.empty() ? "en" : input.languageCode, CountryOf(input),
                reply.profileId);
    if (!input.extraJson) return reply;

    SucceedGuest(call, *input.extraJson, reply.newUser == "true");
    TakeProfileUnlessBehind(call, *input.extraJson);
    RunHooks(PlayerMoment::SignedIn, call, reply.profileId);
    const Person person = Accounts::Find(call, reply.profileId).value();
    reply.countryCode = person.country;
    reply.playerName = person.name;
    reply.pictureUrl = person.picture;
    reply.summaryFriendData = person.Summary();
    // For the players themselves also what a save will tell that is still on its way.
    reply.summaryFriendData->Trophies =
        int(call.db.Number("SELECT trophies FROM accounts WHERE profile_id = ?", reply.profileId));
    reply.StoredMaxLevel = std::max(Saves::MaxLevelOf(call, reply.profileId), 0);
    Saves::TellWhatServerKnows(call, input.extraJson->PlayerProgress.MaxLevel, reply);
    for (const auto& addition : base::Registry<SignInAddition>::All()) addition.entry.add(call, reply);
    return reply;
}

BCTimeData ReadServerTime(Call& call, const BCNothing&) { return {call.Milliseconds()}; }

}  // namespace

SERVER_CALL(Backend::Authenticate, Authenticate);
SERVER_CALL(Backend::ReadServerTime, ReadServerTime);

}  // namespace Zelk::server

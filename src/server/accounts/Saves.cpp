#include "server/accounts/Saves.h"

#include "base/Hash.h"
#include "base/Record.h"
#include "config/IConfig.h"
#include "config/ProtobufSerializer.h"
#include "config/tables/Boosters.h"
#include "config/tables/Shop.h"
#include "config/tables/System.h"
#include "core/formats/Base64.h"
#include "player/InventoryIds.h"
#include "player/Ownership.h"
#include "player/schema/PBPlayer.h"
#include "protocol/backend/SaveHeader.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Sessions.h"
#include "server/tables/GameTables.h"
#include "server/vip/VipLedger.h"

#include <climits>

namespace Zelk::server {

SERVER_TABLES("saves", R"(
    CREATE TABLE saves (profile_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
        max_level INTEGER NOT NULL, data TEXT NOT NULL);
    CREATE TABLE admin_gifts (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        name TEXT NOT NULL, total INTEGER NOT NULL, PRIMARY KEY (profile_id, name));
)");
STAYS_BEHIND(saves, profile_id);  // the device sends its own

// The latest saves that were stored, so that a device is known which was left with one. Whatever the player does makes
// a new version, and time alone does not.
SERVER_TABLES("saves 2", R"(
    CREATE TABLE save_versions (number INTEGER PRIMARY KEY,
        profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, hash TEXT NOT NULL, version INTEGER NOT NULL,
        UNIQUE (profile_id, hash));
)");
STAYS_BEHIND(save_versions, profile_id);

// Each gift by an id of its own, so that a save which has had it is never given it again, whatever became of the file
// or the account since. Earlier releases know the totals alone.
SERVER_TABLES("saves 3", R"(
    CREATE TABLE operator_gifts (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        id TEXT NOT NULL, name TEXT NOT NULL, amount INTEGER NOT NULL, PRIMARY KEY (profile_id, id));
    INSERT INTO operator_gifts SELECT profile_id, profile_id || ' ' || name, name, total FROM admin_gifts;
    DROP TABLE admin_gifts;
    CREATE VIEW admin_gifts AS
        SELECT profile_id, name, sum(amount) AS total FROM operator_gifts GROUP BY profile_id, name;
    CREATE TRIGGER admin_gift_given INSTEAD OF INSERT ON admin_gifts BEGIN
        INSERT INTO operator_gifts VALUES (NEW.profile_id, lower(hex(randomblob(8))), NEW.name, NEW.total);
    END;
    CREATE TRIGGER admin_gift_forgotten INSTEAD OF DELETE ON admin_gifts BEGIN
        DELETE FROM operator_gifts WHERE profile_id = OLD.profile_id AND name = OLD.name;
    END;
)");
IS_COPIED(operator_gifts, profile_id, "id, name, amount");

namespace {

// False if it cannot be read.
bool Unpack(const std::string& data, PBGame::PBPlayer& player) {
    const auto packed = FromBase64(data);
    if (!packed) return false;
    try {
        base::Decode(ProtobufSerializer::Decompress(*packed), player);
        return true;
    } catch (const base::BadData&) {
        return false;
    }
}

bool IsTooLarge(const std::string& data) {
    try {
        ProtobufSerializer::Decompress(FromBase64(data).value_or(""));
    } catch (const ProtobufSerializer::TooLarge&) {
        return true;
    } catch (const base::BadData&) {  // it is kept as it came
    }
    return false;
}

// False also if there is none.
bool ReadSave(Call& call, const std::string& profileId, PBGame::PBPlayer& player) {
    const auto row = call.db.First("SELECT data FROM saves WHERE profile_id = ?", profileId);
    return row && Unpack(row->Text(0), player);
}

// Not one that is ahead. But a damaged copy protects nothing.
bool MayReplaceStored(Call& call, const BCPlayerProgressEntity& save) {
    if (!Saves::AreAheadOf(call, save.PlayerProgress.MaxLevel)) return true;
    PBGame::PBPlayer player;
    return !ReadSave(call, call.Sender(), player) && Unpack(save.GameData, player);
}

// There is one for each level of the road.
void BoundTrophies(Call& call, const std::string& profileId) {
    const auto won = Saves::LevelsWonBy(call, profileId);
    int most = won ? won->onRoad : 0;
    const int lastLevel = GameTables::Of(call).GetDefault<SystemConfig>()->MaxProgressionLevel;
    if (lastLevel > 0) most = std::min(most, lastLevel);
    call.db.Run("UPDATE accounts SET most_trophies = ? WHERE profile_id = ?", most, profileId);
}

// Of the new player, and once of all who were here before such a bound was kept.
void BoundNewTrophies(Call& call, const std::string&) {
    for (const Row& account : call.db.Rows("SELECT profile_id FROM accounts WHERE most_trophies IS NULL"))
        BoundTrophies(call, account.Text(0));
}

// The player has done nothing in between.
bool HoldsWhatIsStored(Call& call, const std::string& gameData) {
    PBGame::PBPlayer stored, sent;
    if (!ReadSave(call, call.Sender(), stored) || !Unpack(gameData, sent)) return false;
    if (DeedsOf(stored) != DeedsOf(sent)) return false;
    // Earlier releases do not count his deeds. There, more or less of anything is one, also what is back from a board.
    for (auto* player : {&stored, &sent}) player->GameEventPersistentState.reset();
    const Belongings before = BelongingsOf(stored), now = BelongingsOf(sent);
    return !HasMore(before, now) && !HasMore(now, before);
}

struct SaveVersions {
    int64_t newest, ofDevice;  // 0: none
};

SaveVersions VersionsOf(Call& call) {
    const auto row = call.db.First("SELECT coalesce(max(version), 0), coalesce(max(version * (hash = ?)), 0) FROM "
                                   "save_versions WHERE profile_id = ?",
                                   call.request.Header(BrainCloudConstants::UntouchedSaveHeader), call.Sender());
    return {row->Long(0), row->Long(1)};
}

// Before it is stored. Whoever has only spent something still tells his other devices.
void NoteVersion(Call& call, const std::string& gameData) {
    constexpr int mostVersions = 1000;
    const auto [newest, ofDevice] = VersionsOf(call);
    const std::string hash = base::Hash(gameData);
    const bool isRepeated = call.db
                                .First("SELECT 1 FROM save_versions WHERE profile_id = ? AND hash = ? AND version = ?",
                                       call.Sender(), hash, newest)
                                .has_value();
    if (isRepeated) return;
    const bool isSameState = newest > 0 && ofDevice == newest && HoldsWhatIsStored(call, gameData);
    call.db.Run("INSERT OR REPLACE INTO save_versions (profile_id, hash, version) VALUES (?, ?, ?)", call.Sender(),
                hash, isSameState ? newest : newest + 1);
    call.db.Run(R"(DELETE FROM save_versions WHERE number IN
                   (SELECT number FROM save_versions WHERE profile_id = ? ORDER BY number DESC LIMIT -1 OFFSET ?))",
                call.Sender(), mostVersions);
}

BCSaveGameDataResponse SaveGameProgress(Call& call, const BCPlayerProgressEntity& save) {
    const int maxLevel = save.PlayerProgress.MaxLevel;
    if (save.GameData.empty() || maxLevel < 0 || IsTooLarge(save.GameData))
        throw BackendError(400, BrainCloudError::NoReason, "this is no save");
    const bool isStored = MayReplaceStored(call, save);
    if (isStored) {
        NoteVersion(call, save.GameData);
        call.db.Run("INSERT OR REPLACE INTO saves (profile_id, max_level, data) VALUES (?, ?, ?)", call.Sender(),
                    maxLevel, save.GameData);
        BoundTrophies(call, call.Sender());
        RunHooks(PlayerMoment::SaveStored, call, call.Sender());
    }
    call.db.Run("UPDATE accounts SET last_active = ? WHERE profile_id = ?", call.Milliseconds(), call.Sender());
    BCSaveGameDataResponse reply;
    Saves::TellWhatServerKnows(call, maxLevel, reply);
    if (isStored) reply.GameData = {};  // it may be newer than what the device has told of, but it is this one
    return reply;
}

// A new player has not had any gift yet, so the totals would all be paid again.
void ForgetSave(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM saves WHERE profile_id = ?", profileId);
    call.db.Run("DELETE FROM save_versions WHERE profile_id = ?", profileId);
    call.db.Run("DELETE FROM operator_gifts WHERE profile_id = ?", profileId);
    BoundTrophies(call, profileId);
}

// Only the copy of the save: for a device that goes back to an earlier one.
std::string ForgetSaves(Call& call, const Words& words) {
    for (const std::string& profileId : Accounts::MeantBy(call, words[0])) {
        call.db.Run("DELETE FROM saves WHERE profile_id = ?", profileId);
    }
    return {};
}

// Anything else would lie in the save as a thing that nobody knows.
bool CanBeGiven(Call& call, const std::string& name) {
    using Items = InventoryItems;
    constexpr std::string_view others[] = {Items::PlusOne,          Items::ExtraMoves, Items::ExtraMoveBooster,
                                           Items::WeeklyTournament, "cardpack",        "wildcardtoken"};
    const IConfig& tables = GameTables::Of(call);
    return tables.Get<ResourcesConfig>(name) || tables.Get<BoosterConfig>(name) || Items::IsInfinite(name) ||
           Items::IsGameEventScore(name) || std::ranges::count(Items::OrderOfPhysicalRewards, name) > 0 ||
           std::ranges::count(others, name) > 0;
}

std::string GiveGift(Call& call, const Words& words) {
    Saves::CheckGift(call, words[1]);
    const int amount = WholeNumber(words[2]);
    if (amount < 1) throw base::BadData("a gift must be more than nothing");
    const std::string id = Sessions::NewSecret();
    for (const std::string& profileId : Accounts::MeantBy(call, words[0]))
        call.db.Run("INSERT INTO operator_gifts (profile_id, id, name, amount) VALUES (?, ?, ?, ?)", profileId, id,
                    words[1], amount);
    return {};
}

}  // namespace

SERVER_CALL(Backend::SaveGame, SaveGameProgress);
SERVER_HOOK(SignedIn, BoundNewTrophies);
SERVER_HOOK(ProgressReset, ForgetSave);
OPERATOR_COMMAND("forget", "PLAYER", "forgets how far a player is, so that an earlier save counts", ForgetSaves);
OPERATOR_COMMAND("gift", "PLAYER ITEM AMOUNT", "gives a gift, which comes with the next save or sign-in", GiveGift);

void Saves::CheckGift(Call& call, const std::string& itemUid) {
    if (CanBeGiven(call, itemUid)) return;
    throw base::BadData("there is no '" + itemUid + "' to give; coins are 'regular', tools as in BoosterConfig");
}

int Saves::MaxLevelOf(Call& call, const std::string& profileId) {
    const auto row = call.db.First("SELECT max_level FROM saves WHERE profile_id = ?", profileId);
    return row ? row->Int(0) : -1;
}

int Saves::ItemsHeldBy(Call& call, const std::string& profileId, std::string_view itemUid) {
    PBGame::PBPlayer player;
    if (!ReadSave(call, profileId, player)) return 0;
    const int* count = player.Inventory ? player.Inventory->PlayerItems.Find(itemUid) : nullptr;
    return count ? std::max(*count, 0) : 0;
}

std::optional<Saves::WonLevels> Saves::LevelsWonBy(Call& call, const std::string& profileId) {
    PBGame::PBPlayer player;
    if (!ReadSave(call, profileId, player)) return std::nullopt;
    // A forged save may hold any number, or none.
    const auto add = [](int& sum, int wins) {
        constexpr int most = 1'000'000;
        sum = std::min(sum + std::clamp(wins, 0, most), most);
    };
    const double installed = player.InstallDate > 0 ? std::min(player.InstallDate, double(call.Seconds())) : 0;
    WonLevels won{.since = base::Moment(std::chrono::seconds(int64_t(installed)))};
    won.onRoad = int(player.RemovedLevelStatesIdsList.size());
    for (const auto& level : player.LevelStates) won.onRoad += level && level->Stage > 0;
    for (const auto& [uid, location] : player.Locations) {
        if (location) add(won.count, location->TotalWins);
    }
    for (const auto& [uid, event] : player.GameEventStates) {
        if (!event) continue;
        add(won.onEventMaps, event->CurrentRound);
        const auto& city = event->CompetitiveState ? event->CompetitiveState->Location : nullptr;
        if (city) add(won.onEventMaps, city->TotalWins);
    }
    return won;
}

bool Saves::AreAheadOf(Call& call, int maxLevelOfDevice) {
    const int maxLevel = MaxLevelOf(call, call.Sender());
    const auto [newest, ofDevice] = VersionsOf(call);
    return maxLevel > maxLevelOfDevice || (maxLevel >= 0 && ofDevice > 0 && ofDevice < newest);
}

void Saves::TellWhatServerKnows(Call& call, int maxLevelOfDevice, BCSaveGameDataResponse& reply) {
    const std::string& player = call.Sender();
    if (AreAheadOf(call, maxLevelOfDevice))
        reply.GameData = call.db.First("SELECT data FROM saves WHERE profile_id = ?", player)->Text(0);
    for (const Row& gift :
         call.db.Rows("SELECT id, name, amount FROM operator_gifts WHERE profile_id = ? ORDER BY rowid", player)) {
        reply.AdminGiftList.push_back({gift.Text(0), gift.Text(1), gift.Int(2)});
        int& total = reply.AdminGifts[gift.Text(1)];
        total = int(std::min<int64_t>(int64_t(total) + gift.Int(2), INT_MAX));
    }
    reply.VipCoins = VipLedger::BalanceOf(call, player);
    reply.VipClaimedLocations = VipLedger::ClaimedLocationsOf(call, player);
    reply.VantorBucketId = player.substr(0, 1);  // sixteen groups, for experiments
}

}  // namespace Zelk::server

/*
 * Keeps gifts and thefts for a player as rows of JSON until the game deletes them. Both forms of
 * Leave end in LeaveEntity, which gives each entity a later time than the player's last one; Of
 * reads them back in the order of their ids. The last time is kept with the account and not taken
 * from the entities, so it outlasts their deletion.
 */
#include "server/entities/Entities.h"

#include "server/Handlers.h"

namespace Zelk::server {

// AUTOINCREMENT gives no id out twice, not even that of a deleted row. Otherwise a repeated
// DeleteEntity could hit a newer entity.
SERVER_TABLES("entities", R"(
    CREATE TABLE entities (id INTEGER PRIMARY KEY AUTOINCREMENT,
        profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        type TEXT NOT NULL, created_at INTEGER NOT NULL, data TEXT NOT NULL);
    CREATE INDEX entities_by_player ON entities (profile_id, type);
    ALTER TABLE accounts ADD COLUMN last_entity_at INTEGER NOT NULL DEFAULT 0;
)");
GOES_ALONG(entities, profile_id);
// The game goes by their order, which holds whatever the clock has said.
MAY_LIE_AHEAD(entities, created_at);
MAY_LIE_AHEAD(accounts, last_entity_at);

namespace {

// The game counts a gift only if it is newer than the last one, so no two may have the same time.
void LeaveEntity(Call& call, const std::string& profileId, BCEntityTypes type, const std::string& data,
                 int64_t happenedAt) {
    // If the last time is 1000, an entity from 900 gets 1001 and one from 5000 keeps 5000. No row
    // comes back for a player without an account, and then nothing is stored.
    const auto time = call.db.First(
        "UPDATE accounts SET last_entity_at = max(last_entity_at + 1, ?) WHERE profile_id = ? RETURNING last_entity_at",
        happenedAt, profileId);
    if (!time) return;
    call.db.Run("INSERT INTO entities (profile_id, type, created_at, data) VALUES (?, ?, ?, ?)", profileId,
                base::NameOf(type), time->Long(0), data);
}

std::vector<BCEntity> GetEntitiesByType(Call& call, const BCEntitiesInput& input) {
    return Entities::Of(call, call.Sender(), input.entityType);
}

// One that is gone already is no failure, since the reply to its deletion may have been lost.
void DeleteEntity(Call& call, const BCDeleteEntityInput& input) {
    const auto owner = call.db.First("DELETE FROM entities WHERE id = ? RETURNING profile_id", input.entityId);
    if (owner && owner->Text(0) != call.Sender())
        throw BackendError(403, BrainCloudError::NoReason, "it is somebody else's");
}

// Leaves last_entity_at as it is, so what comes after the reset is still newer than what came
// before.
void ForgetEntities(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM entities WHERE profile_id = ?", profileId);
}

// The guest's value replaces the sender's own. The guest's account must still exist at this point,
// for without it the inner SELECT gives NULL, which the column does not allow.
void TakeTimeOfLastEntityAlong(Call& call, const std::string& guestId) {
    call.db.Run("UPDATE accounts SET last_entity_at = (SELECT last_entity_at FROM accounts WHERE profile_id = ?) "
                "WHERE profile_id = ?",
                guestId, call.Sender());
}

}  // namespace

SERVER_CALL(Backend::GetEntities, GetEntitiesByType);
SERVER_CALL(Backend::DeleteEntity, DeleteEntity);
SERVER_HOOK(ProgressReset, ForgetEntities);
SERVER_HOOK(GuestSucceeded, TakeTimeOfLastEntityAlong);

std::vector<BCEntity> Entities::Of(Call& call, const std::string& profileId, BCEntityTypes type) {
    std::vector<BCEntity> entities;
    for (const Row& row :
         call.db.Rows("SELECT id, type, created_at, data FROM entities WHERE profile_id = ? AND type = ? ORDER BY id",
                      profileId, base::NameOf(type))) {
        entities.push_back({row.Text(0), row.Text(1), 1, row.Long(2), row.Long(2), {row.Text(3)}});
    }
    return entities;
}

void Entities::Leave(Call& call, const std::string& profileId, const BCGiftEntityData& gift) {
    LeaveEntity(call, profileId, BCEntityTypes::Gift, JsonConvertExtensions::SerializeObject(gift),
                call.Milliseconds());
}

void Entities::Leave(Call& call, const std::string& profileId, const BCStealEntityData& steal,
                     std::optional<int64_t> happenedAt) {
    // An earlier moment is only a wish: LeaveEntity moves it up if the player has had a later
    // entity.
    LeaveEntity(call, profileId, BCEntityTypes::Steal, JsonConvertExtensions::SerializeObject(steal),
                happenedAt.value_or(call.Milliseconds()));
}

}  // namespace Zelk::server

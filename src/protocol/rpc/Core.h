/*
 * Holds one record per command, with the members to send first and the members of the answer after
 * them, so a single object serves the whole exchange. The numbers for these members are set in
 * Core.cpp, and a member added here has to be added there too. Members start from defaults such as
 * 0, false or an empty optional, which look the same as an answer that carried those values.
 * VIPCoinsValidation and NotificationData are plain values that travel inside a command.
 */
#pragma once

#include "config/ConfigVersionInfo.h"
#include "player/database/TeamData.h"
#include "player/schema/PBPlayer.h"
#include "protocol/rpc/CommandBase.h"
#include "protocol/rpc/Races.h"

// The commands of the session, the tables and the save.
namespace Zelk::RPC {

// The no-error value comes first and so equals 0, which is what the empty braces in Resume give.
// Error therefore reads as no error even before an answer has arrived.
ENUM(ResumeError, ResumeErrorNoError, ResumeErrorUserDoesNotExist)

struct VIPCoinsValidation {
    DESCRIBED;
    int VIPCoins = 0;
    std::vector<std::string> ClaimedLocations;
    base::OrderedMap<std::string, std::string> PhysicalInventoryItems;
};

// The id that is sent and the one that comes back are separate members, Uid and CurrentUid, so the
// answer does not overwrite what was asked.
struct Login : CommandBase {
    DESCRIBED;
    base::Text Uid;
    base::Text FbId;
    base::Text NotificationId;
    base::Text AppleId;
    base::Text AppleIdToken;
    base::Text LineId;
    base::Text LineToken;
    base::Text GoogleId;
    base::Text GoogleToken;
    // The reply.
    base::Text CurrentUid;
    // Null until a player is set, so check before use. Copying the record copies only the pointer,
    // and both copies then share one player.
    std::shared_ptr<PBGame::PBPlayer> SavedGame;
    bool DisableLocalSave = false;
    double InstallDate = 0;
    base::OrderedMap<std::string, std::string> Wallet;
    int64_t SleptTime = 0;
    base::Text SessionId;
    base::Text CurrentTrivia;
    bool ResetTrivia = false;
    base::OrderedMap<std::string, std::string> ProfileData;
    int SaveGameCreationTimeStamp = 0;
    // The type is written with RPC:: because the member has the same name; without it the name
    // would change its meaning inside the struct.
    std::optional<RPC::VIPCoinsValidation> VIPCoinsValidation{};
    bool ShouldForceSyncUp = false;
    std::vector<RaceRemoteDataDto> JoinedRaceEventsData;
    std::optional<RPC::TeamData> TeamData{};
};

// ConfigsResponse has optional values, so a table that is listed with no value differs from a
// table that is not listed at all.
struct Configs : CommandBase {
    DESCRIBED;
    base::OrderedMap<std::string, std::string>
        ClientConfigs;  // the hash of each table that the device holds, or an empty text
    bool OnlyRequested = false;
    // The reply.
    base::OrderedMap<std::string, std::optional<ConfigVersionInfo>> ConfigsResponse;
    bool UserExists = false;
};

struct SaveGame : CommandBase {
    DESCRIBED;
    // An absent optional and an empty list of bytes are two different states. The save goes up as
    // raw bytes but comes back in ServerData as a player object.
    std::optional<std::vector<uint8_t>> Data;
    int SaveNumber = 0;
    int ClientSaveGameCreationTimeStamp = 0;
    bool IntentionalForceSave = false;
    // The reply.
    std::shared_ptr<PBGame::PBPlayer> ServerData;
    base::OrderedMap<std::string, std::string> UserProfile;
    // The answer has its own creation time and number, so the values sent with the save stay
    // readable beside the updated ones.
    int UpdatedSaveCreationTimestamp = 0;
    int UpdatedSaveNumber = 0;
};

struct Resume : CommandBase {
    DESCRIBED;
    base::Text NotificationId;
    // The reply.
    base::Text SessionId;
    ResumeError Error{};
    base::Text CurrentTrivia;
    bool ResetTrivia = false;
};

struct Logout : CommandBase {
    DESCRIBED;
    base::Text SessionId;
};

// Not in the command table, so FindCommand gives null for this record; the same holds for
// SyncSaveGame.
struct SyncRemote : CommandBase {
    DESCRIBED;
    base::Text UserId;
    base::Text FacebookId;
    base::Text AppleId;
    base::Text LineId;
    base::Text GoogleId;
    // The reply.
    base::OrderedMap<std::string, std::string> UserProfile;
    std::shared_ptr<PBGame::PBPlayer> SavedGame;
    base::Text RemoteUserId;
    int SaveCreationTimestamp = 0;
    bool ShouldForceSyncUp = false;
};

struct SyncSaveGame : CommandBase {
    DESCRIBED;
    std::optional<std::vector<uint8_t>> Data;
    base::Text UserId;
    base::Text FacebookId;
    base::Text OldUserId;
};

struct NotificationData {
    DESCRIBED;
    base::Text Id;
    // A span and not a date: 3600 means one hour on, counted afresh whenever it is read, so a
    // value kept for a while before sending points to a later moment.
    int64_t Time = 0;                // seconds from now
    bool ParamsConfigBased = false;  // the texts are those of the row with this id, not the custom ones
    base::Text CustomTitle;
    base::Text CustomSubtitle;
    base::Text CustomMessage;
    base::Text CustomIcon;
    base::Text CustomAction;
    base::Text CustomActionParams;
};

struct ScheduleNotifications : CommandBase {
    DESCRIBED;
    std::vector<NotificationData> Notifications;
};

// Asks with the id alone and gets back the same four members that SaveAppleData sends beside that
// id.
struct LoadAppleData : CommandBase {
    DESCRIBED;
    base::Text AppleId;
    // The reply.
    base::Text AppleIdToken;
    base::Text AppleGivenName;
    base::Text AppleFamilyName;
    base::Text AppleEmail;
};

struct SaveAppleData : CommandBase {
    DESCRIBED;
    base::Text AppleId;
    base::Text AppleIdToken;
    base::Text AppleGivenName;
    base::Text AppleFamilyName;
    base::Text AppleEmail;
};

struct ClientIssue : CommandBase {
    DESCRIBED;
    base::Text Message;
};

struct CheckForRestart : CommandBase {
    DESCRIBED;
    // The reply.
    bool ForceRestart = false;
};

struct FetchAdminGifts : CommandBase {
    DESCRIBED;
    // The reply.
    base::OrderedMap<std::string, int> AdminGifts;
};

struct ChatLoginChallenge : CommandBase {
    DESCRIBED;
    base::Text Uuid;
};

// Carries no members of its own, so the class alone is the message.
struct LeavingApp : CommandBase {
    DESCRIBED;
};

}  // namespace Zelk::RPC

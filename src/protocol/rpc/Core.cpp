/*
 * Gives the records of Core.h their descriptions: a number for the class under CommandBase and a
 * number for each member. What is sent counts from 1 and what comes back from 100, so either side
 * can grow without running into the other. Commands.cpp reaches these descriptions through
 * base::ClassOf and tells records apart by them. Across the command records of this directory the
 * class numbers run from 101 to 148, each used once, so a new command must not take one of those.
 */
#include "protocol/rpc/Core.h"

namespace Zelk::RPC {

// No BASE here, as this is not a command but a value held inside Login's reply.
DESCRIBE(VIPCoinsValidation, FIELD(1, VIPCoins), FIELD(2, ClaimedLocations), FIELD(3, PhysicalInventoryItems));

// The request takes 1 to 9 and the reply 100 to 114, so the next sent member would be 10 and the
// next returned one 115.
DESCRIBE(Login, BASE(CommandBase, 101), FIELD(1, Uid), FIELD(2, FbId), FIELD(3, NotificationId), FIELD(4, AppleId),
         FIELD(5, AppleIdToken), FIELD(6, LineId), FIELD(7, LineToken), FIELD(8, GoogleId), FIELD(9, GoogleToken),
         FIELD(100, CurrentUid), FIELD(101, SavedGame), FIELD(102, DisableLocalSave), FIELD(103, InstallDate),
         FIELD(104, Wallet), FIELD(105, SleptTime), FIELD(106, SessionId), FIELD(107, CurrentTrivia),
         FIELD(108, ResetTrivia), FIELD(109, ProfileData), FIELD(110, SaveGameCreationTimeStamp),
         FIELD(111, VIPCoinsValidation), FIELD(112, ShouldForceSyncUp), FIELD(113, JoinedRaceEventsData),
         FIELD(114, TeamData));

DESCRIBE(Configs, BASE(CommandBase, 102), FIELD(1, ClientConfigs), FIELD(2, OnlyRequested), FIELD(100, ConfigsResponse),
         FIELD(101, UserExists));

DESCRIBE(SaveGame, BASE(CommandBase, 103), FIELD(1, Data), FIELD(2, SaveNumber),
         FIELD(3, ClientSaveGameCreationTimeStamp), FIELD(4, IntentionalForceSave), FIELD(100, ServerData),
         FIELD(101, UserProfile), FIELD(102, UpdatedSaveCreationTimestamp), FIELD(103, UpdatedSaveNumber));

DESCRIBE(Resume, BASE(CommandBase, 104), FIELD(1, NotificationId), FIELD(100, SessionId), FIELD(101, Error),
         FIELD(102, CurrentTrivia), FIELD(103, ResetTrivia));

DESCRIBE(Logout, BASE(CommandBase, 105), FIELD(1, SessionId));

DESCRIBE(SyncRemote, BASE(CommandBase, 106), FIELD(1, UserId), FIELD(2, FacebookId), FIELD(3, AppleId),
         FIELD(4, LineId), FIELD(5, GoogleId), FIELD(100, UserProfile), FIELD(101, SavedGame), FIELD(102, RemoteUserId),
         FIELD(103, SaveCreationTimestamp), FIELD(104, ShouldForceSyncUp));

DESCRIBE(SyncSaveGame, BASE(CommandBase, 107), FIELD(1, Data), FIELD(2, UserId), FIELD(3, FacebookId),
         FIELD(4, OldUserId));

DESCRIBE(NotificationData, FIELD(1, Id), FIELD(2, Time), FIELD(3, ParamsConfigBased), FIELD(4, CustomTitle),
         FIELD(5, CustomSubtitle), FIELD(6, CustomMessage), FIELD(7, CustomIcon), FIELD(8, CustomAction),
         FIELD(9, CustomActionParams));

DESCRIBE(ScheduleNotifications, BASE(CommandBase, 113), FIELD(1, Notifications));

// The same member name has another number according to its direction: AppleIdToken is 100 here,
// where it comes back, and 2 in SaveAppleData, where it is sent.
DESCRIBE(LoadAppleData, BASE(CommandBase, 118), FIELD(1, AppleId), FIELD(100, AppleIdToken), FIELD(101, AppleGivenName),
         FIELD(102, AppleFamilyName), FIELD(103, AppleEmail));

DESCRIBE(SaveAppleData, BASE(CommandBase, 119), FIELD(1, AppleId), FIELD(2, AppleIdToken), FIELD(3, AppleGivenName),
         FIELD(4, AppleFamilyName), FIELD(5, AppleEmail));

DESCRIBE(ClientIssue, BASE(CommandBase, 123), FIELD(1, Message));

DESCRIBE(CheckForRestart, BASE(CommandBase, 127), FIELD(100, ForceRestart));

DESCRIBE(FetchAdminGifts, BASE(CommandBase, 128), FIELD(100, AdminGifts));

DESCRIBE(ChatLoginChallenge, BASE(CommandBase, 146), FIELD(1, Uuid));

// There are no fields to list, but the class still needs its number and its description, or the
// command table could not refer to it.
DESCRIBE(LeavingApp, BASE(CommandBase, 147));

}  // namespace Zelk::RPC

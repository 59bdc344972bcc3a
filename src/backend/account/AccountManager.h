#pragma once

#include "backend/account/SaveUploader.h"
#include "config/IConfig.h"
#include "core/device/MultiDevice.h"
#include "player/IAccountManager.h"
#include "player/ISaveArrival.h"

namespace Zelk {

class RaveController;

// Of a guest and of the account that he wants to sign in to. Only one of them can go on: the backend will decide so.
struct TwoJourneys {
    int levelsOfDevice = 0, levelsOfAccount = 0;
    bool GoesOnHere() const { return levelsOfDevice >= levelsOfAccount; }
};

// The account of this run of the game. It loads the player of this device, who stays until the backend sends a save
// that is further ahead. The backend alone decides that.
class AccountManager : public base::Service, public IAccountManager, public ISaveArrival, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // --- For the start and the end of the game ---
    // The player's services are about to be made in this context.
    void LoginQuillon(IContext& playerContext);
    void ReportLogin() const;
    // The backend has answered to the latest save, or nobody can ask it now.
    base::Async<> UntilSaveSent() { return _uploader->UntilIdle(); }
    // Nothing more is taken from the backend or sent to it.
    void Logout();
    // What the answer to the login brings is known.
    bool IsSignedIn() const { return _login.IsDone() && !_hasLoginFailed && _backend->IsAuthenticated(); }
    // Newer tables, and a new login.
    void Synchronize();
    // After a short time in the background.
    base::Async<> Resume();
    void SetTrivia(std::string currentTrivia, bool resetTrivia);
    // The player may have gone on on another device.
    void LookForNewerPlayer();
    // Whether he has, once the answer to that is there; at most a moment later.
    base::Async<bool> HasNewerPlayer();
    // The one who waits counts more than what he has done since he was asked for: a tap or two in a window that was
    // left open, which can be done again.
    void PreferNewerPlayer() { _prefersServer = true; }
    // He does something on this one. What is saved next may follow from it, and so is news for the others.
    void NoteDeed();
    // Puts the server's newest save in the player's place, if one waits. Only behind a curtain.
    base::Async<> TryUpdatePlayer();
    // That has cost the player what he had won on this device alone, and he has not been told yet.
    bool HasLostDeeds() const { return Memory().HasLostDeeds(); }
    void ForgetLostDeeds() { Memory().ForgetLostDeeds(); }
    // For a player who has changed to another account.
    void LoginPlatformAndRestart();

    base::Event<> LocalPlayerKept;        // the backend has answered, and has nothing better
    base::Event<> NewerPlayerWaits;       // for a curtain, in a game that is being played
    base::Event<> FailedForWantOfServer;  // a change of accounts, which has changed nothing
    base::Event<const TwoJourneys&, const base::Promise<bool>&> JourneysMeet;  // does the player want that?

    // --- IAccountManager ---
    std::shared_ptr<Player> LocalPlayer() const override { return _player; }
    std::string UserId() const override { return _device->GetUserId(); }
    void ValidatePlayerState(Player& player) override;
    void LocalGameSaved(PlayerSavedGame savedGame) override;
    base::Async<bool> UntilSaveArrived() override;

    Zelk::Profile& Profile() const override { return *_profile; }
    void ChangeNameAndAvatar(std::string newAvatar, std::string newDisplayName) override;
    void UpdateRemoteUserProfileIfNeeded() override;
    void IncrementHelpCount(int amount) override;
    void ResetHelpCount() override;
    void SetTeamData(std::optional<RPC::TeamData> teamData, bool lastSocialModalOpening) override;
    const std::string& LostTeam() const override { return _lostTeam; }
    void ForgetLostTeam() override { _lostTeam.clear(); }

    base::Async<bool> SendLoginCommand(bool applyChangesImmediately) override;
    bool IsLoggedIn() const override { return bool(_playerContext); }
    const std::vector<BCUserRaceData>& LastRaceEventData() const override { return _races; }
    const std::vector<BCUserGameEventData>& LastGameEventData() const override { return _events; }
    base::Async<bool> UpdateLastGameEventDataFor(std::string eventId) override;
    const AdminGiftTotals& LastAdminGifts() const override { return _adminGifts; }
    const std::vector<BCAdminGift>& LastAdminGiftList() const override { return _adminGiftList; }
    const std::optional<TriviaFromServer>& LastTrivia() const override { return _trivia; }
    std::string VantorBucketId() const override { return _bucketId; }
    bool RemoteProgressSelected() const override { return _serverProgress || !_nextServer.empty(); }

    void LoginToPlatforms() override;
    void LogoutFromPlatforms() override;
    void ResetProgression() override;
    bool IsAnyPlatformLoggedIn() const override;
    std::vector<std::string> GetAuthSources() const override;

private:
    void LoadAccount();
    void OnConnectivityChanged(bool isReachable);

    base::Async<bool> Authenticate(bool applyChangesImmediately, base::Async<bool> earlier);
    void RetryFailedLogin();
    base::Async<> RetryUntilAnswered();
    void UploadPlayer();
    bool IsOwnLatecomer(std::string_view gameData) const;
    void UpdateLocalPlayerWithServerData(const BCSaveGameDataResponse& data);
    SaveMemory Memory() const;
    int& SavesHere(PBGame::PBPlayer& record) const;
    base::Async<bool> HasGoneOnMeanwhile();
    base::Async<> AskForNewerPlayer();
    base::Async<> TakeUpServersSave();
    void UpdateVipCoins(const BCSaveGameDataResponse& data);
    void SetAdminGifts(const BCSaveGameDataResponse& data);
    base::Async<> PutInPlace(std::shared_ptr<Player> player);

    Preferences& Memories() const { return *_context->Resolve<Preferences>(); }
    std::string FormerUserIdAtServer() const;
    void NoteSignIn(const std::string& serverId);
    base::Async<> TurnToNextServer();

    void CheckDefaultAvatar();
    void CheckDisplayName();
    void UpdateFromBrainCloudResponse(const BCAuthData& reply);
    base::Async<> PushProfile();
    std::string ProfileToSend(const std::string& oldUserId) const;
    void NoteSharedLook() const;

    bool IsOwnUid(std::string_view uid) const;
    void SelectTeam(const std::vector<BCTeamData>& teams);
    void ReportTeamChange(const std::optional<RPC::TeamData>& previous, bool isFromPopup);

    void Process(base::Async<bool> (AccountManager::*flow)());
    base::Async<bool> Connect();
    base::Async<bool> MaySucceedGuest(std::string accountId);
    void StayWith(const ProfileDataModel& player);
    base::Async<bool> BringServerUpToDate();
    base::Async<bool> Disconnect();
    base::Async<bool> Reset();
    base::Async<bool> LoginAndRestart();
    base::Async<> LogInAgain();

    base::Ref<IContext> _context, _playerContext;
    base::Ref<IConfig> _config;
    base::Ref<MultiDevice> _device;
    base::Ref<LocalGameSave> _localGameSave;
    base::Ref<Zelk::Profile> _profile;
    base::Ref<BrainCloudManager> _backend;
    base::Ref<RaveController> _rave;
    std::optional<SaveUploader> _uploader;

    std::shared_ptr<Player> _player;
    std::optional<BCSaveGameDataResponse> _serverProgress;  // waits to be adopted
    double _serverProgressCame = 0;
    std::optional<NumberedSave> _savedMeanwhile;  // the last one since then
    std::vector<BCUserRaceData> _races;
    std::vector<BCUserGameEventData> _events;
    AdminGiftTotals _adminGifts;
    std::vector<BCAdminGift> _adminGiftList;
    std::optional<TriviaFromServer> _trivia;
    std::string _bucketId, _lostTeam;
    std::string _nextServer;  // has answered, and waits until the player has turned to it

    base::Async<bool> _login, _processing;
    base::Async<> _profilePush, _retrying, _asking;
    bool _hasLoginFailed = false, _hasLoggedOut = false, _prefersServer = false;
    double _lastDeed = -1e9, _lastSave = 0;  // no deed yet
};

}  // namespace Zelk

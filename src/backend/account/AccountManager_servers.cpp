// Changing from one server to another. What belongs to each stands in player/Ownership.h.
#include "backend/account/AccountManager.h"
#include "base/Record.h"
#include "player/IPlayerManager.h"
#include "player/Ownership.h"
#include "player/Player.h"

namespace Zelk {

static constexpr const char *userKey = "Server/User", *teamKey = "Server/Team";

// Under which this server knows the player, if that is another one than by now: he has signed in elsewhere since.
std::string AccountManager::FormerUserIdAtServer() const {
    const std::string known = Memories().GetString(userKey);
    return known == UserId() ? "" : known;
}

void AccountManager::NoteSignIn(const std::string& serverId) {
    TurnToServer(_player->PlayerDO(), serverId);  // the first that tells its id
    TurnToServer(Memories(), serverId);
    Memories().SetString(userKey, UserId());
}

// Only behind a curtain, as it puts another record in the player's place. Nothing of the former server's is left.
base::Async<> AccountManager::TurnToNextServer() {
    if (IsLoggedIn()) {
        auto saving = _context->Resolve<IPlayerManager>()->ForceSave();
        co_await saving;
    }
    const std::string serverId = std::exchange(_nextServer, {});
    if (serverId.empty()) co_return;
    _uploader->Forget();
    _serverProgress.reset();
    _savedMeanwhile.reset();
    SetAdminGifts({});
    _races.clear();
    _events.clear();

    const auto* team = _profile->CurrentTeam();
    Memories().SetString(teamKey, team ? JsonConvertExtensions::SerializeObject(*team) : "");
    TurnToServer(Memories(), serverId);
    if (!FormerUserIdAtServer().empty()) Memory().Forget();  // it is about another player
    _profile->SetCurrentTeam(JsonConvertExtensions::TryDeserializeObject<RPC::TeamData>(Memories().GetString(teamKey)));
    _lostTeam.clear();

    const auto record = std::make_shared<PBGame::PBPlayer>();
    base::Decode(base::Encode(_player->PlayerDO()), *record);
    TurnToServer(*record, serverId);
    Memory().Note(BelongingsOf(*record), SavesHere(*record));
    auto placing = PutInPlace(std::make_shared<Player>(record));
    co_await placing;
}

}  // namespace Zelk

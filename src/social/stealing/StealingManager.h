#pragma once
#include "base/Async.h"
#include "base/Event.h"
#include "core/context/IContext.h"
#include "social/stealing/PreparedStealData.h"

namespace Zelk {

class BrainCloudManager;
class IPlayerManager;
class Level;
class Preferences;
struct StealsConfig;
namespace PBGame {
struct PBStealState;
}

struct StealResultViewModel {
    int UserReceivedAmount = 0;
    int FactualStolenAmount = 0;  // what the victim loses
};

// The player's side of stealing. Vizo gathers the points of levels; once he has enough, a win lets the player send him
// to another player, and pays the level's coins a second time.
class StealingManager : public base::Service, public IContextInitializable {
public:
    static constexpr const char* MONKEY_LOCK_UID = "monkey";

    void InitializeByContext(IContext& context) override;

    bool IsEnabled() const;
    bool IsLogicallyReady() const;    // and unlocked
    bool IsEnvironmentReady() const;  // and online

    // --- Gathering ---
    base::Event<int, bool> OnAddScore;  // how many, and whether Vizo is to show his joy
    int ScoreCollected() const;
    int ScoreTarget() const { return _scoreTarget; }
    void SetupForCity(const std::string& cityUid);  // a city keeps its target until that has been reached
    void ResetCurrentVizoTarget();
    void AddScore(int score, bool shouldAnimateVizo);

    // --- The end of a level ---
    void OnLevelStart();
    // From the first move to the result the save has only what a lost level leaves, so closing the game costs the same.
    void HoldBackScoreAtStake();
    void ReleaseScoreAtStake();
    int ScoreAtStake() const;
    void OnLevelFailed();  // takes back what it has brought
    void ProcessOnLevelLose(bool isStartedLevelPlay);
    bool ProcessOnLevelWin(const Level& level, int stagePlayed);  // true if Vizo can be sent now

    // --- Sending him ---
    bool IsIntroduced() const;  // the player has read who he is
    bool IsStealingActiveAndHasNonZeroScore() const;
    bool IsOfferDue = false;  // the player has asked for it after a win, and is on the way to the map
    // Vizo's introduction the first time, then the choice of a victim and the theft. Offline the chance is lost.
    base::Async<> TryShowSendVizoModal();
    void Decline();
    base::Async<std::shared_ptr<const PreparedStealData>> FetchStealsData();  // null if that has failed
    // Pays at once, whatever the backend will say. Nothing if no coins were won.
    base::Async<std::optional<StealResultViewModel>> Steal(std::string victimUid, bool isRevenge);

private:
    PBGame::PBStealState& State() const;
    std::shared_ptr<const StealsConfig> Settings() const;
    void StartOver();
    int CalculateFactualStolenAmount(int userReceivedAmount) const;

    base::Ref<IContext> _context;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<BrainCloudManager> _backend;
    base::Ref<Preferences> _preferences;
    std::shared_ptr<const PreparedStealData> _lastFetchedData;  // until the next theft
    std::string _lastCityPrefsKey;
    int _scoreTarget = 0, _levelScoreSnapshot = 0;
    std::optional<int> _heldBack;
};

}  // namespace Zelk

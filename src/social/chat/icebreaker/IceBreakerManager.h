#pragma once

#include "core/formats/RewardsUtility.h"
#include "player/wallet/Rewards.h"

#include <chrono>

namespace Zelk {

class IConfig;
struct ConfigUpdate;

struct IceBreakerQuestion {
    std::string Uid;
    std::string Title, Question;  // ids of texts, as the answers are
    std::vector<std::string> Answers;
    std::string CharacterIcon;
    RewardDict Reward;  // empty: none
    std::chrono::sys_days Day = {};
};

// The question of the day. A row of IceBreakerConfig is asked on its Date; those whose Date is "any" take turns on all
// other days, so the questions never run out. The day begins at 20:00 UTC.
class IceBreakerManager : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;

    static std::chrono::sys_days Today();
    std::optional<IceBreakerQuestion> GetTodayQuestion() const;
    bool IsAnswered(const IceBreakerQuestion& question) const;
    // Pays, marks and saves, once.
    Granted MarkAsAnswered(const IceBreakerQuestion& question);

    // Whether the player has looked at it since the game was started.
    bool IsShown(const IceBreakerQuestion& question) const { return question.Uid == _shownUid; }
    void MarkAsShown(const IceBreakerQuestion& question) { _shownUid = question.Uid; }

private:
    void UpdateConfigs(const ConfigUpdate& update);
    void InitQuestions();

    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    std::vector<std::pair<std::chrono::sys_days, IceBreakerQuestion>> _dated;
    std::vector<IceBreakerQuestion> _takingTurns;
    std::string _shownUid;
};

}  // namespace Zelk

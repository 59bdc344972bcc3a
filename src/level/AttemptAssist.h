#pragma once

#include "config/IConfig.h"
#include "level/Level.h"
#include "match3/rules/Random.h"
#include "match3/rules/assist/LevelAssist.h"

namespace Zelk {

// What the assist knows of the player. As it stands here: one who is new, and has bought nothing.
struct AssistedPlayer {
    float AimToWinSkillModifier = 0, AimToLoseSkillModifier = 0;
    // For how many more levels a purchase brings other rules, a higher win rate, the aim at a win.
    int AssistUidAfterIapLevels = 0, WinRateAfterIapLevels = 0, WinAfterIapLevels = 0;
};

// How new tiles steer one attempt at a level, in the game and in tools/playtest alike. It is a value that has read all
// tables at its start, so a copy is the AssistParamsProvider of turns on any thread.
class AttemptAssist {
public:
    AttemptAssist(const IConfig& config, const Level& level, const AssistedPlayer& player = {});

    // As many attempts aim at a win as should be won; so do those after many losses or a purchase. It draws one number,
    // also where the aim is forced.
    void DecideAim(RandomSystem& random, std::optional<bool> forced = {});
    // For the rest of the attempt, whatever was decided.
    void AimAtWinning() { _aimsAtWin = true; }

    AssistParams operator()(int remainingMoves, const AssistState& achieved, const AssistState& original) const;

    const std::string& AssistSystemUid() const { return _rulesUid; }
    int TargetWinRate() const { return _targetWinRate; }  // with what a purchase adds
    bool OriginalAimAtWinningLevel() const { return _aimedAtWinFirst; }
    bool AssistOnLossStreak() const { return _isOnLossStreak; }
    bool UsingAssistAfterIap() const { return _isAfterIap; }

private:
    AttemptAssist(const IConfig& config, const Level& level, const AssistedPlayer& player,
                  const AssistSystemConfig& rules);

    LevelAssist _standing;
    std::string _rulesUid;
    AssistedPlayer _player;
    int _targetWinRate = 0;
    bool _isOnLossStreak = false, _isAfterIap = false;
    bool _aimedAtWinFirst = true, _aimsAtWin = true;
};

}  // namespace Zelk

#pragma once

#include "base/Clock.h"
#include "match3/rules/PlayerInput.h"
#include "match3/rules/Random.h"

#include <map>
#include <optional>

namespace Zelk {

// Their numbers are part of the replay text.
ENUM_OF(uint8_t, PlayerAction, SingleTap, DoubleTap, Swap, Booster, SuperBoost, AddedMoves, VerticalBooster,
        HorizontalBooster, SuperDiscoBall)
ENUM_OF(uint8_t, AutoBoosterType, LineBreaker, ColumnBreaker, Bomb, ColorBomb, Propeller, PropellerButler, BombButler,
        ColorBombButler, LineBreakerButler, ColumnBreakerButler)

// One attempt at a level: what it takes to play it again, and all that the player did. As a text it travels with
// analytics and error reports, and developers paste it back.
struct ReplayLevelSystem {
    struct Record {
        Zelk::PlayerAction PlayerAction = Zelk::PlayerAction::SingleTap;
        NetRandomGenerationValues RandomState;  // before the action
        std::vector<Coords> Positions = {};
        int AddedMoves = 0;
        float SuperDiscoBall = 0;
    };
    struct AutoBooster {
        AutoBoosterType Type;
        Coords Pos;
    };

    uint8_t Version = 0;  // these two are only read
    bool HasDebugInfo = false;
    uint32_t RandomSeed = 0;
    std::string LevelUId;
    int LevelStage = 0;
    std::string ConfigHash, LevelHash;  // 40 and 32 hexadecimal digits; what is missing of them is written as zeros
    base::Moment StartLevelUtc;
    std::string GameEvent;
    std::map<int, std::vector<AutoBooster>> AutoBoosters;  // by the last record before them; 0 also before the first
    std::vector<Record> Records;
    float GetOnAimToWinSkillModifier = 0, GetOnAimToLoseSkillModifier = 0;
    bool AimAtWinningLevel = false;
    float InitialSuperDiscoBall = 0;

    // An input that the format has no action for is logged.
    void RegisterPlayerMove(const NetRandomGenerationValues& random, const PlayerInput& input);
    void RegisterAppliedAutoBooster(const std::string& booster, std::optional<Coords> cell, bool isVertical);

    // LZF, then Base64. Throws BadData for values that the format cannot hold.
    std::string GetReplayDataAsString() const;
    // Throws BadData, and then nothing has changed.
    void SetFromBinaryData(std::string_view base64Data);

    std::string ToString() const;
    // "3. Swap [2,1] [2,0]; Bomb at [4,4]": a row of a list of turns.
    std::string TurnToString(size_t index) const;
};

}  // namespace Zelk

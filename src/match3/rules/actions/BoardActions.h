/*
 * Holds plain values that describe effects for the whole board, to be put into an ActionRecord by
 * way of AllActions. None of them has an Apply, so they change nothing on a grid. Of these, only
 * the shake claims cells. Members have to stay trivially copyable, since the record copies actions
 * as raw bytes.
 */
#pragma once

#include "core/device/ImpactPreset.h"
#include "match3/rules/Grid.h"

namespace Zelk {

// What concerns the board as a whole.

ENUM_OF(uint8_t, ShakeSettingsType, ClearBoard, BoltBomb, BombBomb, Bomb, BoltBolt, TukTuk, VerticalBooster,
        HorizontalBooster)
ENUM_OF(uint8_t, Match3CharacterAnim, Idle, Intro, Celebration, Celebration_BonusTime, RainIntro, RainIdle, RainOutro,
        Celebration_02, Celebration_03, Celebration_04, Celebration_05, Celebration_06, Celebration_07, Celebration_08)

struct ActionVictory {
    int RemainingMoves;
};

// The type alone is the message. An empty struct still has a size of one byte, so the record
// spends one 8-byte word on it.
struct ActionBonusTimeTitle {};

struct ActionStarWave {};

struct ActionDimBoard {
    bool DimValue;
};

struct ActionTweenShakeBoard {
    CellSet EmptyCells;
    // The type is written with its namespace because the member has the same name and would
    // otherwise change what that name means inside the struct.
    Zelk::ShakeSettingsType ShakeSettingsType;

    // Joins the cells to the set instead of assigning them, so that cells which other actions have
    // claimed are kept.
    void AddAffectedCoords(CellSet& coords) const { coords = coords | EmptyCells; }
};

struct ActionRealtimePause {
    float Pause;  // seconds
};

struct ActionPureHapticFeedback {
    ImpactPreset Type;
};

struct ActionPowerUpVoiceover {};

struct ActionCharacterAnimationPlay {
    Match3CharacterAnim Anim;
};

}  // namespace Zelk

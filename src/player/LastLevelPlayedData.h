#pragma once

#include "base/Describe.h"
#include "player/LevelOutcome.h"

namespace Zelk {

// The level that was played last, for the map: which of its markers fill, shine and drop coins when the player comes
// back. Each animation asks for its level and gets none once it was played.
struct LastLevelPlayedData {
    DESCRIBED;

    std::string AnimationsBaseLevelUid;
    std::string LastPlayedMarkerUid;
    int LevelStage = 0;  // after the play
    bool ProgressUpdate = false;
    Zelk::LevelOutcome LevelOutcome = Zelk::LevelOutcome::Lose;
    std::string Location;
    std::string LevelUid;
    float LevelNum = 0;

    bool FillingAnimationPlayed = false;
    bool NewStageAnimationPlayed = false;
    bool FireworkAnimationPlayed = false;
    bool CurrencyDropAnimationPlayed = false;
    bool NarrativeShown = false;
    bool WasUsed = false;

    bool Win() const { return LevelOutcome == Zelk::LevelOutcome::Win; }
    bool Lose() const { return !Win() && LevelOutcome != Zelk::LevelOutcome::ExitWithoutPlaying; }
    bool ShouldShowLevelsProgression() const { return Win() && ProgressUpdate; }

    std::string LevelForFillingAnimation() const {
        return !FillingAnimationPlayed && ProgressUpdate && LevelStage == 1 ? AnimationsBaseLevelUid : "";
    }
    std::string LevelForCheckingNarrative() const {
        return !WasUsed && !NarrativeShown && ProgressUpdate && LevelStage == 1 ? LastPlayedMarkerUid : "";
    }
    std::string LevelUidForCurrencyDropAnimation() const {
        return !CurrencyDropAnimationPlayed && Win() ? LastPlayedMarkerUid : "";
    }
    std::string LevelForFireworkAnimation() const {
        return !FireworkAnimationPlayed && ProgressUpdate ? AnimationsBaseLevelUid : "";
    }
    std::string LevelForNewStageAnimation() const {
        return !NewStageAnimationPlayed && ProgressUpdate ? LastPlayedMarkerUid : "";
    }
    int LevelStageForNewStageAnimation() const { return !NewStageAnimationPlayed && ProgressUpdate ? LevelStage : 0; }
};

}  // namespace Zelk

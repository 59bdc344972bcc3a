/*
 * Fixes where a tutorial belongs when it is built, its level, the neighbours and the location, and
 * afterwards answers questions about progress and screens from the live managers at each call.
 * Progress is a level's stage, and an empty uid counts as stage 0, so a neighbour beyond the ends
 * of the road reads as not won. The screen questions say no while a transition runs, so a
 * condition built on them does not come true between two screens.
 */
#include "tutorial/TutorialSetup.h"

#include "core/device/Connectivity.h"
#include "level/ILevel.h"
#include "level/LevelsOrderingManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

static std::string LocationOf(const std::string& levelUid) {
    const std::string location = levelUid.empty() ? "" : LevelsOrderingManager::GetLevelLocation(levelUid);
    return location.empty() ? LocationConstants::MainProgression : location;
}

// How a level is called that lies so far from another; empty beyond the ends, and for a tutorial without a level.
static std::string Neighbour(IContext& context, const std::string& levelUid, bool isNext) {
    if (levelUid.empty()) return {};
    const auto levels = context.Resolve<LevelsOrderingManager>();
    return isNext ? levels->GetNextLevelUid(levelUid, false) : levels->GetPreviousLevelUid(levelUid, false);
}

// The neighbours and the location are worked out from the member LevelUid, since the parameter has
// been moved from by then. This relies on LevelUid being declared before them in the class.
TutorialSetup::TutorialSetup(IContext& context, std::string name, std::string levelUid)
    : Context(context),
      Name(std::move(name)),
      LevelUid(std::move(levelUid)),
      PreviousLevelUid(Neighbour(context, LevelUid, false)),
      NextLevelUid(Neighbour(context, LevelUid, true)),
      Location(LocationOf(LevelUid)) {}

int TutorialSetup::StageOf(const std::string& levelUid) const {
    return levelUid.empty() ? 0 : Context.Resolve<ILocationManager>()->GetLevelStage(levelUid);
}

bool TutorialSetup::IsCompleted() const {
    return Context.Resolve<IPlayerManager>()->Player()->HasCompletedTutorialStep(Name);
}

// Replaying the given level does not count, and neither does being in no level at all.
bool TutorialSetup::IsPlayingAfter(const std::string& levelUid) const {
    const auto level = Context.Resolve<IPlayerManager>()->CurrentLevel();
    return level && level->LevelUid() != levelUid && StageOf(levelUid) > 0;
}

bool TutorialSetup::IsOnMap() const {
    const auto screens = Context.Resolve<IScreensManager>();
    return screens->ShownScreen() == ScreenType::EpisodeScreen && !screens->IsTransitionInProgress();
}

// Several screens may be passed as flags, and one match is enough. The level itself must agree as
// well.
bool TutorialSetup::IsInLevel(ScreenType levelScreens) const {
    const auto screens = Context.Resolve<IScreensManager>();
    if (!HasAny(levelScreens, screens->TargetScreen()) || screens->IsTransitionInProgress()) return false;
    const auto level = Context.Resolve<IPlayerManager>()->CurrentLevel();
    return level && level->LevelUid() == LevelUid;
}

bool TutorialSetup::IsOnline() { return Connectivity::Reachable; }

}  // namespace Zelk
